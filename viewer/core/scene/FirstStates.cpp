#include "viewer/core/scene/FirstStates.h"

#include "viewer/base/Text.h"
#include "viewer/core/script/Commands.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

using StateSet = std::set<std::string, std::less<>>;

/// Whether all answers to a question lead to one of those states. Without an answer that leads on, none does.
bool leadsThere(const GData& question, const StateSet& sure) {
    const std::string cases = question.getStr("cases"), otherwise = question.getStr("go");
    const std::vector<std::string_view> answers = strTok(cases, ",");
    return (otherwise.empty() || sure.contains(otherwise)) && std::ranges::all_of(answers, [&](std::string_view each) {
               return sure.contains(trimmed(each.substr(each.rfind(':') + 1)));
           });
}

/// Whether a machine comes from a state to such an element, or to a state that is known to lead there.
bool comesSurely(const GMachine& machine, const GData& state, const IsSuch& isSuch, const StateSet& sure) {
    if (isSuch(state))
        return true;
    for (const GDataPtr& command : state.children()) {
        if (command->tag() == "click" || command->tag() == "drag")
            continue;
        const bool goesOn = !command->getStr("go").empty();
        if (isQuestion(*command)) {
            // What stands behind it is done only if no answer leads elsewhere.
            if (!leadsThere(*command, sure))
                return false;
            if (command->tag() == "switch" && goesOn)
                return true;
            continue;
        }
        const int target = command->getInt("obj", kNoId);
        const bool isOwn = target == GMachine::kThis || target == machine.id();
        if (isSuch(*command) || sure.contains(command->getStr("go")) || (isOwn && sure.contains(command->getStr("st"))))
            return true;
    }
    return false;
}

} // namespace

std::string firstStateOf(const GObject& object) {
    const GData* first = object.params().findChild("st");
    return object.getParamStr("state", first ? first->getStr("id") : "up");
}

bool comesSurely(const GMachine& machine, const std::string& from, const IsSuch& isSuch) {
    const GDataGroup states = machine.params().findGroup("st");
    StateSet sure;
    for (std::size_t known = 1; known != sure.size() && !sure.contains(from);) {
        known = sure.size();
        for (const GDataPtr& state : states) {
            if (comesSurely(machine, *state, isSuch, sure))
                sure.insert(state->getStr("id"));
        }
    }
    return sure.contains(from);
}

bool isDoneAtFirst(const GObject& place, Way way, const IsSuch& isSuch) {
    const auto* machine = dynamic_cast<const GMachine*>(&place);
    const auto isSet = [&](const GData& each) { return each.tag() == "set" && isSuch(each); };
    const auto isDoneIn = [&](const GDataPtr& state) {
        return std::ranges::any_of(state->children(), [&](const GDataPtr& command) { return isSet(*command); }) &&
               machine->comesByItself(firstStateOf(*machine), state->getStr("id"));
    };
    const GDataGroup states = machine ? machine->params().findGroup("st") : GDataGroup();
    // One that is kept does so only after the game was closed.
    const bool isDone = way == Way::Possible
                            ? std::ranges::any_of(states, isDoneIn)
                            : machine && !machine->isFrozen() && comesSurely(*machine, firstStateOf(*machine), isSet);
    return isDone || std::ranges::any_of(place.children(),
                                         [&](const GObject* each) { return isDoneAtFirst(*each, way, isSuch); });
}

} // namespace tessarine::viewer
