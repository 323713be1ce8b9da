/*
 * Formats printf-style messages and hands them to the one installed sink. Failures and alerts go
 * through the ordinary log as well as their own sink call. The console lines are kept here instead
 * and need no sink.
 */
#include "viewer/base/Log.h"

#include <utility>

// Formats the variable arguments of the enclosing function into `text`.
#define FORMAT_ARGUMENTS(text)                                                                                         \
    std::va_list arguments;                                                                                            \
    va_start(arguments, format);                                                                                       \
    const std::string text = formatTextV(format, arguments);                                                           \
    va_end(arguments)

namespace tessarine::viewer {
namespace {

constexpr std::size_t kMostConsoleLines = 200;

// Not owned: whoever installs a sink keeps it alive until it is replaced.
LogSink* currentSink = nullptr;
// True while a box is open; alerts raised meanwhile are dropped.
bool alertShown = false;

void reportFailure(const char* prefix, const std::string& text) {
    logMessage("\n%s %s\n", prefix, text.c_str());
    flushLog();
    if (currentSink)
        currentSink->reportError(trimmed(text));
}

void showAlert(AlertKind kind, const std::string& text) {
    // The sink is tested first, or a call without one would leave the flag set and block later
    // alerts.
    if (!currentSink || std::exchange(alertShown, true))
        return;
    const char* title = kind == AlertKind::Error ? "Error" : "Warning";
    logMessage("\nIAlert::show: EROR: %s %s", title, text.c_str());
    currentSink->alert(kind, title, text);
    alertShown = false;
}

} // namespace

LogSink* setLogSink(LogSink* sink) {
    return std::exchange(currentSink, sink);
}

bool logEnabled() {
    return currentSink && currentSink->enabled();
}

void logMessage(const char* format, ...) {
    // Also guarantees that there is a sink to write to below.
    if (!logEnabled())
        return;
    FORMAT_ARGUMENTS(text);
    currentSink->write(text);
}

void logError(const char* format, ...) {
    FORMAT_ARGUMENTS(text);
    reportFailure("tvm_error", text);
}

void logCriticalError(const char* format, ...) {
    FORMAT_ARGUMENTS(text);
    reportFailure("tvm_critical_error", text);
}

void flushLog() {
    if (currentSink)
        currentSink->flush();
}

void setLogListener(LogListener listener) {
    if (currentSink)
        currentSink->setListener(std::move(listener));
}

void replayLog() {
    if (currentSink)
        currentSink->replay();
}

void alertError(const char* format, ...) {
    // Shown as a warning, since closing a box of the kind `Error` ends the program.
    FORMAT_ARGUMENTS(text);
    showAlert(AlertKind::Warning, text);
}

void alertFatal(const char* format, ...) {
    FORMAT_ARGUMENTS(text);
    // Logged before the box opens, so the message is kept even if the box is dropped. The "%s"
    // keeps percent signs in the text from being read as formats.
    logCriticalError("%s", text.c_str());
    showAlert(AlertKind::Error, text);
}

void consoleLog(const char* format, ...) {
    FORMAT_ARGUMENTS(text);
    // At 200 lines the one at index 100 goes before the new one is added: the first 100 stay for
    // good, and the rest are the latest.
    std::vector<std::string>& lines = consoleLines();
    // Some lines come in every frame, also outside debug mode.
    if (lines.size() >= kMostConsoleLines)
        lines.erase(lines.begin() + kMostConsoleLines / 2);
    lines.push_back(text + '\n');
}

void logWithConsole(const char* format, ...) {
    FORMAT_ARGUMENTS(text);
    logMessage("%s", text.c_str());
    consoleLog("%s", text.c_str());
}

std::vector<std::string>& consoleLines() {
    // Made at the first call, so it is ready however early a line is logged.
    static std::vector<std::string> lines;
    return lines;
}

} // namespace tessarine::viewer
