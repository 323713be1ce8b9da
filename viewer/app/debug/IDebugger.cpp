#include "viewer/app/debug/IDebugger.h"

#include "viewer/app/Player.h"
#include "viewer/base/Json.h"
#include "viewer/base/Log.h"
#include "viewer/media/GameConfig.h"

#include <algorithm>
#include <json/json.h>

namespace tessarine::viewer {
namespace {

constexpr int kPollPeriodMs = 1000;
constexpr int kStoppedPollMs = 500;
constexpr const char* kPoll = "p";
constexpr const char* kWentOn = R"({bp:{"cont":1}})";

} // namespace

bool IDebugger::connectFromConfig() {
    const GameConfig& config = m_player.engine.config;
    const std::string address = config.getIcfValue("Game", "DebuggerIP");
    const std::optional<int> port = config.getIcfInt("Game", "DebuggerPort");
    if (address.empty() || port.value_or(0) <= 0)
        return false;
    connect(address, *port);
    return true;
}

std::optional<IDebugger::Command> IDebugger::parse(const std::string& text, const char* operation) {
    const Result<Json::Value> root = parseJson(text);
    if (!root) {
        logMessage("\n\n\nIDebugger::%s - ERROR parsing response from debugger (%s)\n\n\n", operation, text.c_str());
        return std::nullopt;
    }
    const Json::Value& body = (*root)["bp"];
    if (!body.isObject() || body.empty())
        return Command{};
    const Json::Value& act = body["act"];
    const Action action =
        act.empty() ? Action::Add : (act.isInt() && act.asInt() == 1 ? Action::Continue : Action::Remove);
    return Command{
        action, {body["id"].isInt() ? body["id"].asInt() : kNoId, body["st"].isString() ? body["st"].asString() : ""}};
}

void IDebugger::apply(const Command& command) {
    if (command.action == Action::Add)
        setBreakpoint(command.breakpoint);
    else if (command.action == Action::Remove)
        std::erase(m_breakpoints, command.breakpoint);
}

void IDebugger::update(int elapsedMs) {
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
    if (const auto text = send(kPoll) ? receive() : std::nullopt; text && text->starts_with('{'))
        apply(parse(*text, "timer").value_or(Command{}));
}

bool IDebugger::setBreakpoint(const GBreakPoint& breakpoint) {
    if (breakpoint.id < 0 || breakpoint.state.empty())
        return false;
    if (std::ranges::count(m_breakpoints, breakpoint) > 0)
        return true;
    const GObject* object = m_player.engine.getObject(breakpoint.id);
    if (!object) {
        logMessage("\n\n\nIDebugger::setBreakpoint - ERROR invalid object %d have no state \n\n\n", breakpoint.id);
        return false;
    }
    if (breakpoint.state != "*" && !object->findStateName(breakpoint.state)) {
        logMessage("\n\n\nIDebugger::setBreakpoint - ERROR object %d have no state (%s)\n\n\n", breakpoint.id,
                   breakpoint.state.c_str());
        return false;
    }
    m_breakpoints.push_back(breakpoint);
    return true;
}

bool IDebugger::stopsAt(const GBreakPoint& place) const {
    return std::ranges::any_of(m_breakpoints, [&](const GBreakPoint& each) { return each.covers(place); });
}

void IDebugger::onBreakPoint(GObject& machine) {
    const GBreakPoint here{machine.id(), std::string(machine.getStateName())};
    if (!stopsAt(here))
        return;
    if (!send(formatText("{bp:{\"id\":%d,\"st\":%s}}", here.id, Json::valueToQuotedString(here.state.c_str()).c_str())))
        return logMessage("\n\n\nIDebugger::onBreakPoint - ERROR sending data to debugger\n\n\n");
    if (!waitAt(here))
        send(kWentOn);
    m_player.engine.navigation.shortenNextFrame = true;
}

bool IDebugger::waitAt(const GBreakPoint& place) {
    do {
        const std::optional<std::string> text = receive();
        if (!text)
            continue;
        const std::optional<Command> command = text->starts_with('{') ? parse(*text, "onBreakPoint") : Command{};
        if (!command || command->action == Action::Continue)
            return command.has_value();
        apply(*command);
        if (!stopsAt(place))
            break;
        send(kPoll);
    } while (sleep(kStoppedPollMs));
    return false;
}

} // namespace tessarine::viewer
