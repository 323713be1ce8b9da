#pragma once

// The log file of this run, in the "logs" folder of the system folder.

#include <QDateTime>
#include <QString>

namespace tessarine {

/// Names the log file after the program and the time, and creates its folder. Lines written before this are dropped.
void initLogFile(const QString& programPath, const QDateTime& startTime = QDateTime::currentDateTime());

/// Appends "hh:mm:ss text". The file is complete after each line, however the program ends.
void writeLog(const QString& text);

/// Without a trailing "/".
[[nodiscard]] QString logFileDir();

void setLogEnabled(bool enabled);

/// How much the user wants logged (`editor_log_mode`): 0 until the program has read its settings.
[[nodiscard]] int logLevel();
void setLogLevel(int level);

/// Appends the line when the log level is `threshold` or more.
inline void writeLog(int threshold, const QString& text) {
    if (logLevel() >= threshold)
        writeLog(text);
}

} // namespace tessarine
