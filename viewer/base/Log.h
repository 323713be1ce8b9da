#pragma once

#include "viewer/base/Text.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace tessarine::viewer {

enum class AlertKind { Error, Warning };
using LogListener = std::function<void(std::string_view text)>;

/// Where the engine's diagnostics end up. The program installs one; without one they are dropped.
class LogSink {
public:
    virtual ~LogSink() = default;
    /// False outside debug mode: `write` is then not called and nothing is formatted.
    [[nodiscard]] virtual bool enabled() const = 0;
    /// One message as it was formatted. A leading line break asks for a time stamp.
    virtual void write(std::string_view text) = 0;
    virtual void flush() = 0;
    /// A failure that must be seen in every mode, on standard error. One line, without a line break.
    virtual void reportError(std::string_view text) = 0;
    /// Shows a box with the button "Ok". Closing one of the kind `Error` ends the program.
    virtual void alert(AlertKind kind, std::string_view title, std::string_view text) = 0;
    /// For a sink that can show its lines in the game; see `setLogListener` and `replayLog`.
    virtual void setListener(LogListener) {}
    virtual void replay() {}
};

/// Returns the sink that was installed before.
LogSink* setLogSink(LogSink* sink);
[[nodiscard]] bool logEnabled();

void logMessage(const char* format, ...) TESSARINE_PRINTF(1, 2);
/// Goes to the log and, in every mode, to standard error. Use it for every file that cannot be read.
void logError(const char* format, ...) TESSARINE_PRINTF(1, 2);
void logCriticalError(const char* format, ...) TESSARINE_PRINTF(1, 2);
void flushLog();
/// The listener hears every message from now on; an empty one ends that.
void setLogListener(LogListener listener);
/// Hands the listener every line that was logged so far.
void replayLog();

/// The game goes on when the box is closed.
void alertError(const char* format, ...) TESSARINE_PRINTF(1, 2);
/// The program ends when the box is closed.
void alertFatal(const char* format, ...) TESSARINE_PRINTF(1, 2);

/// Adds a line to the list that debug mode draws over the game.
void consoleLog(const char* format, ...) TESSARINE_PRINTF(1, 2);
/// Both `logMessage` and `consoleLog`.
void logWithConsole(const char* format, ...) TESSARINE_PRINTF(1, 2);
/// Of a long list only the two ends are kept, which is all that is ever drawn.
[[nodiscard]] std::vector<std::string>& consoleLines();

} // namespace tessarine::viewer
