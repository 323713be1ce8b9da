#include "viewer/widgets/basic/system/GSysObject.h"

#include "viewer/core/Engine.h"
#include "viewer/core/StateName.h"

namespace tessarine::viewer {

StateNames GSysObject::stateNames() const {
    static constexpr std::string_view kNames[] = {
        "idle",       "show_status_bar", "hide_status_bar", "and_imm_mode_on", "and_imm_mode_off",
        "wheel_page", "wheel_duck"};
    return kNames;
}

int GSysObject::enterNamedState(std::string_view name, GObject* sender) {
    if (findStateName(name))
        return GObject::enterNamedState(name, sender);
    log("\nIGSysObject::state: no state: %s\n", nameOrNull(name).c_str());
    return -1;
}

void GSysObject::enterState(int code) {
    const auto request = static_cast<State>(code);
    if (request < State::ShowStatusBar || request > State::WheelToScene)
        return recordState(code);
    if (request >= State::WheelToPage)
        engine().wheelEnabled = request == State::WheelToScene;
    switchFeature(request);
}

} // namespace tessarine::viewer
