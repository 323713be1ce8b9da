/*
 * Shows the hint's picture at the target for a set time, and puts one of two other objects into a
 * state, depending on whether there is a target.
 */
#include "viewer/games/hiddenobject/hint/actions/FlareAction.h"

#include "viewer/base/Log.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"

namespace tessarine::viewer::hidden {

FlareAction::FlareAction(GHiddenHint& hint, const GData& element)
    : GAction(hint), m_time(element.getFloat("time", kUsualShowTimeMs)),
      m_failure{objectOf(element, "fail_obj"), element.getStr("fail_st")}, m_success{objectOf(element, "succ_obj"),
                                                                                     element.getStr("succ_st")} {}

void FlareAction::Cue::give() const {
    // An element that leaves out the object or the state simply has no cue.
    if (object && !state.empty())
        object->state(state);
}

GAction::Progress FlareAction::begin(const HintContext& context) {
    if (!context.target) {
        m_failure.give();
        return Progress::Failed;
    }
    m_display = context.display;
    // A missing picture is no failure: the success cue is still given, and the first call of
    // `timer` then ends the hint.
    if (m_display) {
        m_display->isMarker = true;
        m_display->setScreenPos(*context.target, {});
    } else {
        logMessage("Hint Object = NULL");
    }
    m_watch.restart();
    m_success.give();
    return Progress::Running;
}

} // namespace tessarine::viewer::hidden
