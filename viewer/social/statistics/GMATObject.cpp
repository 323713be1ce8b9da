/*
 * Reports a script's action to the attribution tracker when the state `track_action` is entered,
 * and runs `init` again on `update`.
 */
#include "viewer/social/statistics/GMATObject.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/services/OnlineInterfaces.h"

namespace tessarine::viewer::social {

StateNames GMATObject::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Update, "update", "Reads its parameters anew"},
        {State::TrackAction, "track_action", "Reports an action"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GMATObject::start() {
    GObject::start();
    state(State::Idle);
}

// Does its work inside the call and ends in idle, with no test for a repeated state, so each entry
// into `track_action` is handled anew.
void GMATObject::enterState(int code) {
    recordState(code);
    if (is(State::Update))
        init();
    else if (is(State::TrackAction))
        trackAction();
    recordState(State::Idle);
}

void GMATObject::trackAction() const {
    const std::string action = getParamStr("aid");
    logMessage("\nGMATObject::state(ST_TRACK_ACTION): actionID[%s]", action.c_str());
    // An empty action or a missing tracker leaves just the log line.
    if (auto* tracker = engine().services.find<IAttributionTracker>(); tracker && !action.empty())
        tracker->trackAction(action, 0, {}, {});
}

} // namespace tessarine::viewer::social
