/*
 * Takes the engine's log from construction to destruction and passes each text to the file, the
 * debugger and a listener. A listener that comes late gets the earlier lines through replay(),
 * which reads them back from the file.
 */
#include "viewer/platform/system/ViewerLog.h"

#include "common/desktop/Console.h"
#include "common/files/Files.h"
#include "common/files/LinkGuard.h"
#include "common/files/ResolvedPath.h"
#include "viewer/base/GameClock.h"

#include <chrono>
#include <iostream>

namespace tessarine::viewer {
namespace {

std::string timeStamp() {
    const auto milliseconds = std::chrono::system_clock::now().time_since_epoch() / std::chrono::milliseconds(1);
    const std::tm time = localTime(milliseconds / 1000);
    // tm_mon counts from 0 and tm_year from 1900, so March 2024 arrives as 2 and 124 and is
    // printed as 03 and 24.
    return formatText("%.2d/%.2d/%.2d %.2d:%.2d:%.2d.%.3d: ", time.tm_mday, time.tm_mon + 1, time.tm_year % 100,
                      time.tm_hour, time.tm_min, time.tm_sec, static_cast<int>(milliseconds % 1000));
}

} // namespace

// m_previous is the last member, so the others are ready when the log is registered.
ViewerLog::ViewerLog(std::optional<std::filesystem::path> path, AlertBox showAlert)
    : m_path(std::move(path)), m_showAlert(std::move(showAlert)), m_previous(setLogSink(this)) {
    if (!m_path)
        return;
    removeLink(*m_path);
    std::error_code ignored;
    m_file = openToWrite(*m_path, OpenFor::Writing, ignored);
}

void ViewerLog::write(std::string_view text) {
    std::string line(text);
    // A leading newline starts an entry, and the stamp goes behind it: "\nStart" becomes
    // "\n05/03/24 14:07:09.042: Start". Other text continues the current line.
    if (line.starts_with('\n'))
        line.insert(1, timeStamp());
    if (m_file)
        std::fwrite(line.data(), 1, line.size(), m_file.get());
    tellDebugger(line);
    if (m_listener)
        m_listener(line);
}

void ViewerLog::flush() {
    if (m_file)
        std::fflush(m_file.get());
}

void ViewerLog::reportError(std::string_view text) {
    std::cerr << text << '\n';
}

void ViewerLog::alert(AlertKind kind, std::string_view title, std::string_view text) {
    m_showAlert(kind, std::string(title), std::string(text));
}

void ViewerLog::replay() {
    if (!m_listener || !m_path)
        return;
    // Text still in the buffer would be absent from what is read back.
    flush();
    const std::string history = readFile(*m_path).valueOr({});
    // The listener is called directly, as write() would put the lines into the file again.
    for (const std::string_view line : strTok(history, "\n"))
        m_listener(line);
}

} // namespace tessarine::viewer
