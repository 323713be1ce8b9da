#include "viewer/core/script/Foresight.h"

#include "viewer/core/script/GMachine.h"

#include <algorithm>
#include <set>

namespace tessarine::viewer {
namespace {

const GData* findState(const GObject& object, std::string_view name) {
    const auto* machine = dynamic_cast<const GMachine*>(&object);
    return machine ? machine->findState(name) : nullptr;
}

} // namespace

bool isQuestion(const GData& command) {
    return command.tag() == "if" || command.tag() == "switch";
}

bool asks(const GObject& object, std::string_view state) {
    const GData* element = findState(object, state);
    return element && std::ranges::any_of(element->children(), [](const GDataPtr& each) { return isQuestion(*each); });
}

bool onlySaves(const GObject& object, std::string_view state) {
    const GData* element = findState(object, state);
    return element && element->findChild("set") &&
           std::ranges::all_of(element->children(), [&](const GDataPtr& command) {
               const GObject* changed = object.getObject(command->getInt("obj", kNoId));
               const GData* next = findState(object, command->getStr("go"));
               const bool isHeard = command->tag() == "play" && !command->has("res");
               const bool isSaved = command->tag() == "set" && changed && changed->getType() == TypeCode::Options;
               return (!next || next->children().empty()) && (isHeard || isSaved);
           });
}

std::vector<std::string> goalsOf(const GData& command) {
    std::vector<std::string> goals{command.getStr("go")};
    const std::string cases = command.getStr("cases");
    for (const std::string_view each : strTok(cases, ","))
        goals.emplace_back(trimmed(each.substr(each.rfind(':') + 1)));
    return goals;
}

bool leadsTo(const GObject& object, std::string_view state, const CommandTest& isSuch, const CommandTest& isFollowed) {
    std::set<const GData*> known;
    const std::function<bool(const GObject&, std::string_view)> leads = [&](const GObject& who, std::string_view name) {
        const GData* element = findState(who, name);
        return element && known.insert(element).second &&
               std::ranges::any_of(element->children(), [&](const GDataPtr& command) {
                   const GObject* next = who.getObject(command->getInt("obj", kNoId));
                   const bool isPlayers = command->tag() == "click" || command->tag() == "drag";
                   const bool isOpen = isFollowed && isQuestion(*command) && !isFollowed(who, *command);
                   const auto leadsOn = [&](const std::string& goal) { return leads(who, goal); };
                   return isSuch(who, *command) ||
                          (!isPlayers && !isOpen && std::ranges::any_of(goalsOf(*command), leadsOn)) ||
                          (command->tag() == "set" && next && leads(*next, command->getStr("st")));
               });
    };
    return leads(object, state);
}

bool asksLater(const GObject& object, std::string_view state) {
    return leadsTo(object, state, [](const GObject&, const GData& command) { return isQuestion(command); });
}

bool leadsAway(const GObject& object, std::string_view state) {
    return leadsTo(object, state,
                   [](const GObject&, const GData& command) { return command.has("scr") || command.has("back"); });
}

} // namespace tessarine::viewer
