/*
 * Keeps the list of breakpoints and carries out the debugger's commands, over a transport that a
 * subclass supplies. A message goes from receive() through parse() to apply(), either from the
 * timed poll or from the wait at a breakpoint. Both paths change the same list, so a breakpoint
 * can be removed while the game is held at it. Outside that wait, commands are taken only while
 * connected.
 */
#include "viewer/app/debug/IDebugger.h"

#include "viewer/app/Player.h"
#include "viewer/base/GDataFormats.h"
#include "viewer/base/Json.h"
#include "viewer/base/Log.h"
#include "viewer/core/scene/Extent.h"
#include "viewer/media/GameConfig.h"
#include "viewer/media/render/IGRender.h"

#include <algorithm>
#include <json/json.h>

namespace tessarine::viewer {
namespace {

constexpr int kPollPeriodMs = 1000;
constexpr int kStoppedPollMs = 500;
constexpr int kHighlightMs = 4000;
constexpr const char* kPoll = "p";
constexpr const char* kWentOn = R"({bp:{"cont":1}})";

int idOf(const Json::Value& body) {
    // A missing or non-integer id becomes kNoId instead of making asInt() throw.
    return body["id"].isInt() ? body["id"].asInt() : kNoId;
}

std::string textOf(const Json::Value& body, const char* key) {
    return body[key].isString() ? body[key].asString() : "";
}

} // namespace

bool IDebugger::GBreakPoint::covers(const GObject& object) const {
    if (id != object.id() || (state != "*" && !object.isState(state)))
        return false;
    // Without '=' the position is npos, and substr then yields the whole name. "score = 5" reads
    // "score" and compares its value with "5", both sides of the sign being trimmed.
    const std::size_t equals = parameter.find('=');
    const std::string value = parameter.empty() ? "" : object.getParam(trimmed(parameter.substr(0, equals)));
    if (equals != std::string::npos)
        return value == trimmed(parameter.substr(equals + 1));
    // A bare name counts as set unless its value is empty or "0"; with no parameter at all, id and
    // state suffice.
    return parameter.empty() || (!value.empty() && value != "0");
}

bool IDebugger::connectFromConfig() {
    const GameConfig& config = m_player.engine.config;
    const std::string address = config.getIcfValue("Game", "DebuggerIP");
    const std::optional<int> port = config.getIcfInt("Game", "DebuggerPort");
    // A missing port counts as 0 and is refused here, so *port below does hold a value.
    if (address.empty() || port.value_or(0) <= 0)
        return false;
    connect(address, *port);
    return true;
}

// Tells bad text from an idle answer: text that is no JSON gives nullopt, while JSON without a
// usable "bp" gives a command with Action::None. Both callers pass only text that begins with '{',
// because the lookups by name need an object at the root.
std::optional<IDebugger::Command> IDebugger::parse(const std::string& text, const char* operation) {
    const Result<Json::Value> root = parseJson(text);
    if (!root) {
        logMessage("\n\n\nIDebugger::%s - ERROR parsing response from debugger (%s)\n\n\n", operation, text.c_str());
        return std::nullopt;
    }
    // "object" is looked at first, so a message that has both is not read as a breakpoint.
    if (const Json::Value& asked = (*root)["object"]; asked.isObject())
        return Command{asked["hl"].isInt() ? Action::Highlight : Action::Describe, {idOf(asked), ""}};
    const Json::Value& body = (*root)["bp"];
    if (!body.isObject() || body.empty())
        return Command{};
    // Without "act" the breakpoint is added, 1 means go on, and other values remove it. So
    // {"bp":{"id":5,"st":"play"}} adds, and the same body with "act":0 removes.
    const Json::Value& act = body["act"];
    const Action action =
        act.empty() ? Action::Add : (act.isInt() && act.asInt() == 1 ? Action::Continue : Action::Remove);
    return Command{action, {idOf(body), textOf(body, "st"), textOf(body, "par")}};
}

void IDebugger::apply(const Command& command) {
    // A breakpoint that setBreakpoint() refuses is dropped with no answer to the debugger. Removal
    // compares id, state and parameter, so it must name all three as they were added.
    if (command.action == Action::Add)
        setBreakpoint(command.breakpoint);
    else if (command.action == Action::Remove)
        std::erase(m_breakpoints, command.breakpoint);
    if (command.action != Action::Describe && command.action != Action::Highlight)
        return;
    GObject* object = m_player.engine.getObject(command.breakpoint.id);
    if (!object)
        return logMessage("\nIDebugger: there is no object %d in the game", command.breakpoint.id);
    if (command.action == Action::Describe)
        return describe(*object);
    m_highlighted = object;
    m_highlightMs = kHighlightMs;
}

void IDebugger::describe(const GObject& object) {
    // Only values that differ from the designed ones are listed, since "data" below carries the
    // designed ones in full. The fixed keys that follow are sent whether changed or not.
    Json::Value answer;
    // What scripts read may be kept elsewhere than in the parameters, as a counter's value is.
    for (const auto& [key, designed] : object.params().attrs()) {
        if (const std::string value = object.getParam(key); value != designed)
            answer[key] = value;
    }
    for (const char* key : {"x", "y", "z", "al", "ang", "sx", "sy", "vis"})
        answer[key] = object.getParam(key);
    answer["id"] = object.id();
    answer["st"] = std::string(object.getStateName());
    const std::tm time = localTime(m_player.engine.clock.now());
    answer["time"] = formatText("%02d:%02d:%02d in \"%s\"", time.tm_hour, time.tm_min, time.tm_sec,
                                std::string(object.getStateName()).c_str());
    answer["data"] = writeXml(object.params(), XmlLayout::OneLine);
    Json::StreamWriterBuilder writer;
    writer["indentation"] = "";
    // The outer key goes without quotes, as in the other reports; a transport that needs strict
    // JSON has to add them.
    send("{object:" + Json::writeString(writer, answer) + '}');
}

void IDebugger::drawHighlight(IGRender& render) {
    constexpr int kBlinkMs = 250;
    constexpr float kLeastSide = 20;
    GObject* object = m_highlighted;
    if (!object || m_highlightMs <= 0)
        return;
    GRectf box = extentOf(*object);
    // Only a box that is small both ways is replaced, by a 20 by 20 square around the object's own
    // origin; a long thin one keeps its shape.
    if (box.w < kLeastSide && box.h < kLeastSide)
        box = {-kLeastSide / 2, -kLeastSide / 2, kLeastSide, kLeastSide};
    // The colour changes every 250 ms: with 3900 ms left the quotient is 15, odd, so black; with
    // 3700 it is 14, so white.
    render.setHighlight(m_highlightMs / kBlinkMs % 2 == 0 ? kWhite : kBlack);
    const std::array<GVec2f, 4> corners = box.corners();
    for (std::size_t i = 0; i < corners.size(); ++i) {
        // Corners are converted one by one, so the frame follows a turned or scaled object. The
        // modulo joins the last corner to the first.
        const GVec2f from = object->localToScreen(corners[i]);
        const GVec2f to = object->localToScreen(corners[(i + 1) % corners.size()]);
        render.drawLine3D(from.x, from.y, 0, to.x, to.y, 0);
    }
}

void IDebugger::update(int elapsedMs) {
    m_highlightMs = std::max(m_highlightMs - elapsedMs, 0);
    // The time is capped, so after a long frame one poll is made, not several. It also fills up
    // while disconnected, which lets the first update after connecting poll at once.
    m_pollTime = std::min(m_pollTime + elapsedMs, kPollPeriodMs);
    if (m_pollTime < kPollPeriodMs || !m_connected)
        return;
    m_pollTime = 0;
    poll();
}

void IDebugger::disconnect() {
    m_connected = false;
    m_breakpoints.clear();
}

void IDebugger::poll() {
    // The request must go out before the answer is looked for. Text that does not parse becomes a
    // command without action, which apply() ignores.
    if (const auto text = send(kPoll) ? receive() : std::nullopt; text && text->starts_with('{'))
        apply(parse(*text, "timer").value_or(Command{}));
}

bool IDebugger::setBreakpoint(const GBreakPoint& breakpoint) {
    if (breakpoint.id < 0 || breakpoint.state.empty())
        return false;
    // Adding a breakpoint twice succeeds but keeps one entry.
    if (std::ranges::count(m_breakpoints, breakpoint) > 0)
        return true;
    const GObject* object = m_player.engine.getObject(breakpoint.id);
    if (!object) {
        logMessage("\n\n\nIDebugger::setBreakpoint - ERROR invalid object %d have no state \n\n\n", breakpoint.id);
        return false;
    }
    // The object and its named state must exist at this moment; the breakpoint is not held back
    // for an object that is made later.
    if (breakpoint.state != "*" && !object->findStateName(breakpoint.state)) {
        logMessage("\n\n\nIDebugger::setBreakpoint - ERROR object %d have no state (%s)\n\n\n", breakpoint.id,
                   breakpoint.state.c_str());
        return false;
    }
    m_breakpoints.push_back(breakpoint);
    return true;
}

bool IDebugger::stopsAt(const GObject& machine) const {
    return std::ranges::any_of(m_breakpoints, [&](const GBreakPoint& each) { return each.covers(machine); });
}

void IDebugger::onBreakPoint(GObject& machine) {
    if (!stopsAt(machine))
        return;
    const std::string state(machine.getStateName());
    // The state name is quoted by the JSON library, so that quotes or backslashes in it cannot
    // break the message. If the report cannot be sent, the game is not held.
    if (!send(formatText("{bp:{\"id\":%d,\"st\":%s}}", machine.id(), Json::valueToQuotedString(state.c_str()).c_str())))
        return logMessage("\n\n\nIDebugger::onBreakPoint - ERROR sending data to debugger\n\n\n");
    // When the wait ends without a Continue, the debugger is told that the game went on.
    if (!waitAt(machine))
        send(kWentOn);
    m_player.engine.navigation.shortenNextFrame = true;
}

// Looks for a message, acts on it, then sleeps, until a Continue, an unreadable command, the loss
// of the last covering breakpoint or a false from sleep().
bool IDebugger::waitAt(const GObject& machine) {
    do {
        const std::optional<std::string> text = receive();
        // In a do loop, continue jumps to the condition, so the sleep still takes place before the
        // next look.
        if (!text)
            continue;
        const std::optional<Command> command = text->starts_with('{') ? parse(*text, "onBreakPoint") : Command{};
        if (!command || command->action == Action::Continue)
            return command.has_value();
        apply(*command);
        // Another breakpoint may still cover the machine after one was removed; the game goes on
        // only when none does.
        if (!stopsAt(machine))
            break;
        send(kPoll);
    } while (sleep(kStoppedPollMs));
    return false;
}

} // namespace tessarine::viewer
