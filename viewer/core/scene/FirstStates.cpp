#include "viewer/core/scene/FirstStates.h"

#include <algorithm>

namespace tessarine::viewer {

std::string firstStateOf(const GObject& object) {
    const GData* first = object.params().findChild("st");
    return object.getParamStr("state", first ? first->getStr("id") : "up");
}

bool isDoneAtFirst(const GObject& place, GMachine::Way way, const std::function<bool(const GData& command)>& isSuch) {
    const auto* machine = dynamic_cast<const GMachine*>(&place);
    const auto isDoneIn = [&](const GDataPtr& state) {
        const GDataGroup commands = state->findGroup("set");
        return std::ranges::any_of(commands, [&](const GDataPtr& command) { return isSuch(*command); }) &&
               machine->comesByItself(firstStateOf(*machine), state->getStr("id"), way);
    };
    // One that is kept does so only after the game was closed.
    const bool isBeginning = machine && (way == GMachine::Way::Possible || !machine->isFrozen());
    return (isBeginning && std::ranges::any_of(machine->params().findGroup("st"), isDoneIn)) ||
           std::ranges::any_of(place.children(),
                               [&](const GObject* each) { return isDoneAtFirst(*each, way, isSuch); });
}

} // namespace tessarine::viewer
