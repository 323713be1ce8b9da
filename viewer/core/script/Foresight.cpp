/*
 * Reads the states of a machine to tell where they may lead, without running a command. The heart
 * is leadsTo, which walks from state to state and puts a test to the commands that it meets;
 * comesTo, remembers, isByNote and leadsAway are such tests. It follows every goal of a question,
 * so a yes means that something may happen, not that it will. By contrast, asks and onlySaves
 * start no walk.
 */
#include "viewer/core/script/Foresight.h"

#include "viewer/core/scene/Keeper.h"
#include "viewer/core/script/GMachine.h"

#include <algorithm>
#include <set>
#include <utility>

namespace tessarine::viewer {
namespace {

// Null for an object that is no machine as well as for an unknown name, so a walk does not begin
// there.
const GData* findState(const GObject& object, std::string_view name) {
    const auto* machine = dynamic_cast<const GMachine*>(&object);
    return machine ? machine->findState(name) : nullptr;
}

} // namespace

bool isQuestion(const GData& command) {
    return command.tag() == "if" || command.tag() == "switch";
}

bool isPlayers(const GData& command) {
    return command.tag() == "click" || command.tag() == "drag";
}

bool asks(const GObject& object, std::string_view state) {
    const GData* element = findState(object, state);
    return element && std::ranges::any_of(element->children(), [](const GDataPtr& each) { return isQuestion(*each); });
}

// GMachine::start chooses in the same order, "state" before the first "st", so the two have to
// change together.
std::string firstStateOf(const GObject& machine) {
    const GData* first = machine.params().findChild("st");
    return machine.params().getStr("state", first ? first->getStr("id") : "");
}

bool comesTo(const GObject& machine, std::string_view state) {
    const std::string first = firstStateOf(machine);
    return first == state || leadsTo(machine, first, [&](const GObject& who, const GData& command) {
               return &who == &machine && !isPlayers(command) && std::ranges::count(goalsOf(command), state) > 0;
           });
}

// First gathers the constants that the machine's states set in parameters that are kept, then
// looks for a question about one of them. Setting val 1 in par "got" of obj 7 is noted as
// "7.got=1", which an "if" on the same three matches. Keys are compared as text, so "1" and "1.0"
// differ.
bool remembers(const GObject& object, std::string_view state) {
    const auto* machine = dynamic_cast<const GMachine*>(&object);
    if (!machine)
        return false;
    std::set<std::string> notes;
    const auto keyOf = [](const GData& command, std::string_view value) {
        return formatText("%s.%s=%s", command.getStr("obj").c_str(), command.getStr("par").c_str(),
                          std::string(value).c_str());
    };
    for (const GDataPtr& each : machine->params().findGroup("st")) {
        for (const GDataPtr& command : each->findGroup("set")) {
            const GObject* target = object.getObject(command->getInt("obj", kNoId));
            // With another operation, such as "+", the resulting value is not known beforehand.
            if (target && keeps(*target, command->getStr("par")) && command->has("val") &&
                command->getStr("op", "=") == "=")
                notes.insert(keyOf(*command, command->getStr("val")));
        }
    }
    return leadsTo(object, state, [&](const GObject& who, const GData& command) {
        if (&who != &object || !isQuestion(command))
            return false;
        bool isNoted = command.getStr("op", "==") == "==" && notes.contains(keyOf(command, command.getStr("val")));
        const std::string cases = command.getStr("cases");
        for (const std::string_view each : strTok(cases, ","))
            isNoted = isNoted || notes.contains(keyOf(command, trimmed(each.substr(0, each.rfind(':')))));
        return isNoted;
    });
}

// True if the first state remembers and no chain of plain commands leads from it to the present
// one. If "a" waits and goes to "b", but its question goes to "taken", the answer can be yes in
// "taken" and is no in "b".
bool isByNote(const GObject& machine) {
    const std::string first = firstStateOf(machine);
    const std::string_view present = machine.getStateName();
    const auto isPlain = [](const GObject&, const GData& command) {
        return !isQuestion(command) && !isPlayers(command);
    };
    const auto leadsThere = [&](const GObject& who, const GData& command) {
        return &who == &machine && isPlain(who, command) && command.getStr("go") == present;
    };
    return present != first && remembers(machine, first) && !leadsTo(machine, first, leadsThere, isPlain);
}

bool onlySaves(const GObject& object, std::string_view state) {
    const GData* element = findState(object, state);
    // Without asking for one "set", a state with no commands or with sounds alone would pass too.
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
    // The case "1:poor" gives "poor". A piece without a colon is taken whole, as npos + 1 is 0.
    for (const std::string_view each : strTok(cases, ","))
        goals.emplace_back(trimmed(each.substr(each.rfind(':') + 1)));
    return goals;
}

// The list is both the queue and the record of what was seen. A state of an object is added only
// once, so scripts that go in circles come to an end.
bool leadsTo(const GObject& object, std::string_view state, const CommandTest& isSuch, const CommandTest& isFollowed) {
    std::vector<std::pair<const GObject*, const GData*>> states;
    const auto add = [&](const GObject* who, const std::string& name) {
        const std::pair next(who, who ? findState(*who, name) : nullptr);
        if (next.second && std::ranges::count(states, next) == 0)
            states.push_back(next);
    };
    add(&object, std::string(state));
    // What a state leads to comes after its own commands.
    for (std::size_t i = 0; i < states.size(); ++i) {
        // Copied, since add may move the list in memory while these commands are read.
        const auto [who, element] = states[i];
        for (const GDataPtr& command : element->children()) {
            if (isSuch(*who, *command))
                return true;
            if (isFollowed ? isFollowed(*who, *command) : !isPlayers(*command)) {
                for (const std::string& goal : goalsOf(*command))
                    add(who, goal);
            }
            // Followed whatever the second test says, and it may carry the walk into another
            // machine. A null object is dropped by add.
            if (command->tag() == "set")
                add(who->getObject(command->getInt("obj", kNoId)), command->getStr("st"));
        }
    }
    return false;
}

bool leadsAway(const GObject& object, std::string_view state) {
    return leadsTo(object, state,
                   [](const GObject&, const GData& command) { return command.has("scr") || command.has("back"); });
}

} // namespace tessarine::viewer
