#include "viewer/app/debug/LogRelay.h"

#include "viewer/base/GameClock.h"

#include <algorithm>
#include <json/json.h>

namespace tessarine::viewer {
namespace {

/// A flood must not hold up the game; the file has every line.
constexpr std::size_t kMostMessages = 200;

/// As the panel numbers them.
enum Level { Info = 1, Warning = 4, Error = 8 };

Level levelOf(std::string_view message) {
    const auto holds = [&](std::string_view word) { return message.find(word) != message.npos; };
    if (message.starts_with("tvm_") || holds("ERROR"))
        return Error;
    return holds("WARNING") || holds("Warning") ? Warning : Info;
}

/// The object that a message of its own begins with, as "id=5 nm=play[GButton]"; else empty.
std::string_view objectOf(std::string_view message) {
    const std::size_t end = message.find("]> ");
    return message.starts_with("id=") && end != message.npos ? message.substr(0, end + 1) : std::string_view();
}

/// "GTable::createTable" at the start of a message; else empty.
std::string_view functionOf(std::string_view message) {
    const std::size_t end = std::min(message.find_first_of(" :(>", message.find("::") + 2), message.size());
    const std::string_view word = message.substr(0, end);
    return word.find("::") != word.npos && word.find(' ') == word.npos ? word : std::string_view();
}

} // namespace

void LogRelay::write(std::string_view text) {
    if (m_log)
        m_log->write(text);
    std::string message(trimmed(text));
    std::ranges::replace(message, '\n', ' ');
    if (!message.empty() && m_messages.size() < kMostMessages)
        m_messages.push_back(std::move(message));
}

std::string LogRelay::takeEntries() {
    if (m_messages.empty())
        return {};
    const std::tm time = localTime(SystemGameClock().now());
    // The panel expects the date, the time and two more words before the message.
    const std::string stamp = formatText("%d-%02d-%02d %02d:%02d:%02d: viewer log ", time.tm_year + 1900,
                                         time.tm_mon + 1, time.tm_mday, time.tm_hour, time.tm_min, time.tm_sec);
    Json::Value entries;
    for (const std::string& message : std::exchange(m_messages, {})) {
        const std::string_view object = objectOf(message);
        const std::string_view rest = object.empty() ? message : std::string_view(message).substr(object.size() + 2);
        Json::Value entry;
        entry["level"] = levelOf(rest);
        entry["channel"] = std::string(object);
        entry["funct"] = std::string(functionOf(rest));
        entry["str"] = stamp + std::string(rest);
        entries.append(entry);
    }
    Json::StreamWriterBuilder writer;
    writer["indentation"] = "";
    return Json::writeString(writer, entries);
}

} // namespace tessarine::viewer
