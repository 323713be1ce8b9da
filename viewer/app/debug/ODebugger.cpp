/*
 * Carries the debugger's talk over a channel of JSON frames, each ended by a zero byte. exchange()
 * reads the bytes, takeFrame() turns them into queued commands, and receive() hands these to the
 * base class one at a time. The queue holds commands only while connected. Pings and log entries
 * go out on timers of their own.
 */
#include "viewer/app/debug/ODebugger.h"

#include "viewer/base/Json.h"

#include <json/json.h>

namespace tessarine::viewer {

namespace {

// The link's own numbers.
constexpr int kRegister = 2;
constexpr int kPing = 27;
constexpr int kPong = 28;
constexpr int kDebuggerMessage = 29;

constexpr int kPingPeriodMs = 50;
constexpr int kLogPeriodMs = 200;
constexpr std::size_t kLongestFrame = 1 << 20;

/// Null unless `object` is one and has that member.
const Json::Value& member(const Json::Value& object, const char* name) {
    return object.isObject() ? object[name] : Json::Value::nullSingleton();
}

// Wraps one body as {"bp":{...}} on a single line, the form that IDebugger::parse() reads.
std::string clientCommand(const char* kind, const Json::Value& body) {
    Json::StreamWriterBuilder writer;
    writer["indentation"] = "";
    return std::string("{\"") + kind + "\":" + Json::writeString(writer, body) + '}';
}

} // namespace

void ODebugger::connect(const std::string& address, int port) {
    if (m_connected)
        return;
    // The rest of a frame from the former connection would spoil the first one of the new.
    // m_connected stays false until the registration is answered.
    m_unended.clear();
    m_channel->open(address, port);
    sendFrame("SR", kRegister);
}

void ODebugger::update(int elapsedMs) {
    // Must come first, since it fills the queue that the loop below empties. That loop ends only
    // because exchange() clears the queue on a lost connection: poll() takes nothing while
    // disconnected.
    exchange(elapsedMs);
    sendLog(elapsedMs);
    // A ticked breakpoint holds from the next frame on, not only from the client's next poll.
    while (!m_commands.empty())
        poll();
    IDebugger::update(elapsedMs);
}

bool ODebugger::send(const std::string& text) {
    // The client's polls are answered from the queue. Its reports lack the quotes around their one key.
    if (const auto colon = text.find(':'); m_connected && colon != text.npos)
        sendFrame("DEBUGGER", kDebuggerMessage, "{\"" + text.substr(1, colon - 1) + '"' + text.substr(colon));
    return m_connected;
}

std::optional<std::string> ODebugger::receive() {
    if (m_commands.empty())
        return std::nullopt;
    std::string command = std::move(m_commands.front());
    m_commands.pop_front();
    return command;
}

bool ODebugger::sleep(int milliseconds) {
    // A wait of 500 ms is cut into at most 10 rounds, so pings continue while the game is held. A
    // queued command ends it early with true; a lost connection gives false.
    for (; milliseconds > 0 && m_connected && m_commands.empty(); milliseconds -= kPingPeriodMs) {
        if (!m_channel->waitAtBreakpoint(kPingPeriodMs))
            return false;
        exchange(kPingPeriodMs);
    }
    return m_connected;
}

void ODebugger::sendLog(int elapsedMs) {
    // The relay puts itself before the program's log when made and steps back when destroyed, so
    // it exists only while connected.
    if (!m_connected)
        return m_log.reset();
    if (!m_log)
        m_log.emplace();
    m_sinceLogMs = std::min(m_sinceLogMs + elapsedMs, kLogPeriodMs);
    if (m_sinceLogMs < kLogPeriodMs)
        return;
    m_sinceLogMs = 0;
    if (const std::string entries = m_log->takeEntries(); !entries.empty())
        send("{log:" + entries + '}');
}

void ODebugger::exchange(int elapsedMs) {
    m_unended += m_channel->read();
    std::size_t start = 0;
    // From "A\0B\0C" this takes A and B and leaves start at 4. The views point into m_unended, so
    // nothing may be erased until the loop is done.
    for (std::size_t end = 0; (end = m_unended.find('\0', start)) != m_unended.npos; start = end + 1)
        takeFrame(std::string_view(m_unended).substr(start, end - start));
    // Keeps the unfinished tail for the next read, unless it exceeds 1 MiB; then all is dropped,
    // so the buffer cannot grow without end.
    m_unended.erase(0, m_unended.size() - start > kLongestFrame ? m_unended.size() : start);

    m_sincePingMs = std::min(m_sincePingMs + elapsedMs, kPingPeriodMs);
    if (m_connected && !m_channel->isOpen()) {
        m_commands.clear();
        disconnect();
    } else if (m_connected && m_sincePingMs == kPingPeriodMs) {
        m_sincePingMs = 0;
        sendFrame("SR", kPing);
    }
}

void ODebugger::takeFrame(std::string_view frame) {
    // An unreadable frame becomes a null value, matches no command number and is ignored.
    const Json::Value message = parseJson(frame).valueOr({});
    const Json::Value& command = member(message, "command");
    if (command == kRegister && !m_connected) {
        m_connected = m_awaitsFirstAnswer = true;
        // Makes the first ping due in this same exchange().
        m_sincePingMs = kPingPeriodMs;
    }
    // The first answer may be what the editor left for an earlier Viewer.
    if (!m_connected || (command != kPong && command != kDebuggerMessage))
        return;
    if (std::exchange(m_awaitsFirstAnswer, false)) {
        // The editor answers with the breakpoints that are ticked already.
        send("{ready:1}");
        return;
    }
    // One frame may bring several breakpoints, but the base class takes one command at a time, so
    // each gets its own entry.
    const Json::Value& params = member(message, "params");
    for (const Json::Value& breakpoint : member(params, "bp")) {
        if (breakpoint.isObject())
            m_commands.push_back(clientCommand("bp", breakpoint));
    }
    if (const Json::Value& asked = member(params, "object"); asked.isObject())
        m_commands.push_back(clientCommand("object", asked));
}

// Gives {"from":"VE","to":"SR","command":27} for a ping. `params` is inserted as it stands and
// must already be valid JSON.
void ODebugger::sendFrame(std::string_view to, int command, std::string_view params) {
    std::string frame = R"({"from":"VE","to":")" + std::string(to) + R"(","command":)" + std::to_string(command);
    if (!params.empty())
        frame.append(R"(,"params":)").append(params);
    m_channel->write(frame + '}' + '\0');
}

} // namespace tessarine::viewer
