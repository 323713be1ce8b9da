/*
 * Answers requests to switch system features, by name or by code. A known name goes on to the base
 * class, an unknown one is logged and answered with -1. A wheel request sets the engine's flag,
 * and each feature request then reaches switchFeature, which does nothing unless a platform
 * overrides it.
 */
#include "viewer/widgets/basic/system/GSysObject.h"

#include "viewer/core/Engine.h"

namespace tessarine::viewer {

StateNames GSysObject::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::ShowStatusBar, "show_status_bar", "Shows the phone's status bar"},
        {State::HideStatusBar, "hide_status_bar", "Hides the phone's status bar"},
        {State::ImmersiveOn, "and_imm_mode_on", "Hides the bars of Android"},
        {State::ImmersiveOff, "and_imm_mode_off", "Shows the bars of Android"},
        {State::WheelToPage, "wheel_page", "Leaves the mouse wheel to the web page"},
        {State::WheelToScene, "wheel_duck", "Gives the mouse wheel to the game"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

int GSysObject::enterNamedState(std::string_view name, GObject* sender) {
    if (findStateName(name) || name == "init")
        return GObject::enterNamedState(name, sender);
    log("\nIGSysObject::state: no state: %s\n", nameOrNull(name).c_str());
    return -1;
}

void GSysObject::enterState(int code) {
    const auto request = static_cast<State>(code);
    if (request < State::ShowStatusBar || request > State::WheelToScene)
        return recordState(code);
    // The two wheel requests stand last in State, which this comparison and the range above rely
    // on.
    if (request >= State::WheelToPage)
        engine().wheelEnabled = request == State::WheelToScene;
    switchFeature(request);
}

} // namespace tessarine::viewer
