/*
 * Carries out one command of a machine's state. runCommand looks up the tag in a table and calls
 * its handler, which acts on the machine, on another object or on the engine and answers with a
 * CommandResult. Handlers that act at once name the state to go to next, while those that take
 * time hand back a process for the machine to drive. Where telling.isAgain is set, exits, one-time
 * sounds and actions such as buying are left out, but the script still leads on.
 */
#include "viewer/core/script/Commands.h"

#include "viewer/core/Engine.h"
#include "viewer/core/scene/Actions.h"
#include "viewer/core/scene/OnceTold.h"
#include "viewer/core/script/GMachine.h"
#include "viewer/media/sound/ISoundManager.h"

#include <charconv>

namespace tessarine::viewer {
namespace {

CommandResult done(const GData& command) {
    return {nullptr, command.getStr("go")};
}

/// The object that a command asks about: the machine itself when the field is empty or says "no".
GObject* askedObject(GMachine& machine, const GData& command, std::string_view key) {
    // GMachine::target logs an id that it cannot find and gives null, so whoever calls this has to
    // check.
    const int id = command.getInt(key, kNoId);
    return machine.target(id == kNoId ? GMachine::kThis : id);
}

/// "val", or the parameter "par2" of "obj2". Nothing when that object is missing.
std::optional<std::string> operand(GMachine& machine, const GData& command) {
    if (!command.has("par2"))
        return command.getStr("val");
    const GObject* source = askedObject(machine, command, "obj2");
    return source ? std::optional(source->getParam(command.getStr("par2"))) : std::nullopt;
}

/// Without the last digits, in which 0.1 + 0.2 is not 0.3.
std::string resultText(double value) {
    if (value == std::trunc(value))
        return formatNumber(value);
    // Fifteen digits with sign, point and exponent take at most 22 characters, so 32 are enough.
    // The sum 0.30000000000000004 is written as 0.3, and reading that back gives the double
    // nearest to 0.3.
    std::array<char, 32> digits;
    const char* end = std::to_chars(digits.begin(), digits.end(), value, std::chars_format::general, 15).ptr;
    return formatNumber(parseNumber({digits.begin(), end}).value_or(0));
}

// Gives the new value as text, or nothing if there is none to set. With "=" the right side passes
// unread, so it may be any text; the other operations count what is no number as 0.
std::optional<std::string> calculate(GMachine& machine, const std::string& left, const std::string& op,
                                     const std::string& right) {
    if (op == "=")
        return right;
    const double a = parseNumber(left).value_or(0);
    const double b = parseNumber(right).value_or(0);
    if (op == "+")
        return resultText(a + b);
    if (op == "-")
        return resultText(a - b);
    if (op == "*")
        return resultText(a * b);
    if (op == "/" && b != 0)
        return resultText(a / b);
    machine.log("GMachine::set: %s: %s\n", op == "/" ? "division by 0" : "no operation", op.c_str());
    return std::nullopt;
}

// Values that cannot be compared are unordered, and for these only "!=" holds. An unknown
// operation counts as not met, so in runIf a "not" turns it into a yes.
bool holds(GMachine& machine, std::partial_ordering order, const std::string& op) {
    const std::pair<std::string_view, bool> outcomes[] = {{"==", order == 0}, {"=", order == 0},  {"!=", order != 0},
                                                          {"<", order < 0},   {"<=", order <= 0}, {">", order > 0},
                                                          {">=", order >= 0}};
    for (const auto& [name, outcome] : outcomes) {
        if (name == op)
            return outcome;
    }
    machine.log("GMachine::if: no operation: %s\n", op.c_str());
    return false;
}

CommandResult runInit(GMachine& machine, const GData& command) {
    if (command.has("res"))
        machine.clip.setRes(command.getInt("res"));
    for (const std::string_view key : {"x", "y", "z", "al", "ang", "sx", "sy", "vis"}) {
        if (!command.has(key))
            continue;
        machine.setField(key, command.getFloat(key));
    }
    if (command.has("scr") || command.has("back") || command.has("delay"))
        requestScreen(machine.engine(), command);
    if (!machine.engine().telling.isAgain)
        requestExitOrReload(machine.engine(), command);
    return done(command);
}

// Without "obj" nothing is set, whereas runIf and runSwitch then ask the machine itself. An empty
// "par" leaves only the change of state by "st".
CommandResult runSet(GMachine& machine, const GData& command) {
    const int id = command.getInt("obj", kNoId);
    GObject* target = id != kNoId ? machine.target(id) : nullptr;
    // The script goes on, or one lost object would stop a game.
    if (!target)
        return done(command);
    OnceTold& told = OnceTold::of(machine);
    const std::string path = command.getStr("par");
    std::optional<std::string> value = path.empty() ? std::nullopt : operand(machine, command);
    // Worked out from what the target holds now: with 10 there, op "-" and val 3, both isDue and
    // giveParam get 7, not 3.
    if (value)
        value = calculate(machine, target->getParam(path), command.getStr("op", "="), *value);
    if (value && told.isDue(machine, *target, command, *value))
        target->giveParam(path, *value);
    if (command.has("st") && told.isDue(machine, *target, command.getStr("st")))
        target->switchAfter(path, command.getStr("st"), machine);
    return done(command);
}

// A missing object, or a state other than "st", makes the answer no, and "not" turns round the
// answer as a whole, so with "not" a lost object leads to "go". Otherwise the empty result lets
// the machine run its next command.
CommandResult runIf(GMachine& machine, const GData& command) {
    const GObject* target = askedObject(machine, command, "obj");
    const std::optional<std::string> value = operand(machine, command);
    bool met = target && value && (!command.has("st") || target->isState(command.getStr("st")));
    if (met && command.has("par"))
        met =
            holds(machine, compareValues(target->getParam(command.getStr("par")), *value), command.getStr("op", "=="));
    return met != command.getBool("not") ? done(command) : CommandResult();
}

CommandResult runSwitch(GMachine& machine, const GData& command) {
    const GObject* target = askedObject(machine, command, "obj");
    if (!target)
        return done(command);
    const std::string value = target->getParam(command.getStr("par"));
    // The loop hands out views into this text, so it has to stay in a variable. With cases
    // "1:poor,2:rich" and the value 2 the answer is "rich". The first match wins, and a piece
    // without a colon is passed over.
    const std::string cases = command.getStr("cases");
    for (const std::string_view each : strTok(cases, ",")) {
        const auto colon = each.rfind(':');
        if (colon != each.npos && compareValues(value, trimmed(each.substr(0, colon))) == 0)
            return {nullptr, std::string(trimmed(each.substr(colon + 1)))};
    }
    return done(command);
}

void playSounds(GMachine& machine, ISoundManager& sound, const GData& command) {
    const bool stop = command.getBool("stop");
    const bool loop = command.getBool("loop");
    const int fade = command.getInt("fade");
    for (const auto& [key, category] : {std::pair{"snd", SoundCategory::Sound}, {"voice", SoundCategory::Voice}}) {
        const int id = command.getInt(key, kNoId);
        if (id >= 0 && stop)
            sound.stopSoundById(id, fade);
        // What is repeated has been heard.
        else if (id >= 0 && (loop || !machine.engine().telling.isAgain))
            machine.playSound(id, {category, loop, fade});
    }
    // On "stop" the id only has to be there: playMusic takes kNoId as the order to be silent.
    if (const int music = command.getInt("mus", kNoId); music >= 0)
        machine.playMusic(stop ? kNoId : music, loop, fade);
}

CommandResult runPlay(GMachine& machine, const GData& command) {
    if (ISoundManager* sound = machine.engine().sound)
        playSounds(machine, *sound, command);
    return command.has("res") ? CommandResult{startClip(machine, command)} : done(command);
}

template <void (*action)(Engine&, const GData&)>
CommandResult runAction(GMachine& machine, const GData& command) {
    if (!machine.engine().telling.isAgain) {
        OnceTold::of(machine).takeBackClick(machine);
        action(machine.engine(), command);
    }
    return done(command);
}

template <std::unique_ptr<Process> (*start)(GMachine&, const GData&)>
CommandResult runProcess(GMachine& machine, const GData& command) {
    std::unique_ptr<Process> process = start(machine, command);
    // A start function may give null; then the command counts as done and "go" is followed at
    // once.
    return process ? CommandResult{std::move(process)} : done(command);
}

// A new command needs a row here. If it waits for the player or chooses between goals, the tests
// that go by tag, such as isPlayers, isQuestion and GMachine::runAgain, must learn of it too.
constexpr std::pair<std::string_view, CommandResult (*)(GMachine&, const GData&)> kCommands[] = {
    {"init", runInit},
    {"set", runSet},
    {"if", runIf},
    {"switch", runSwitch},
    {"play", runPlay},
    {"wait", runProcess<startWait>},
    {"move", runProcess<startMove>},
    {"phys", runProcess<startPhys>},
    {"spline", runProcess<startSpline>},
    {"click", runProcess<startClick>},
    {"drag", runProcess<startDrag>},
    {"buy", runAction<buy>},
    {"download", runAction<download>},
};

} // namespace

bool isQuestion(const GData& command) {
    return command.tag() == "if" || command.tag() == "switch";
}

CommandResult runCommand(GMachine& machine, const GData& command) {
    for (const auto& [tag, run] : kCommands) {
        if (tag == command.tag())
            return run(machine, command);
    }
    // The tag "com" passes without a word in the log. The empty result lets the machine go on to
    // its next command.
    if (command.tag() != "com")
        machine.log("GMachine::state: no command: %s\n", command.tag().c_str());
    return {};
}

} // namespace tessarine::viewer
