#pragma once

#include "common/environment/Clock.h"

#include <QStringList>
#include <QTimer>

namespace tessarine::level {

/// The readable log of one project's edits. Records are gathered in memory, so that no edit waits for the disk.
class HistoryLog {
public:
    explicit HistoryLog(const Clock& clock);
    ~HistoryLog();

    /// Where the next log goes; at first "logs" in the working directory.
    void setFolder(const QString& folder) { m_folder = folder; }
    /// Closes the log that is open, and begins the file of a project.
    bool open(const QString& projectName);
    void close();
    [[nodiscard]] bool isOpen() const { return !m_path.isEmpty(); }

    /// Appends one record with the time.
    void writeLines(const QStringList& texts);
    /// Records that cannot be written now are kept for the next time.
    void saveLog();

private:
    const Clock& m_clock;
    QString m_folder = "logs";
    QString m_path;
    QString m_buffer;
    QTimer m_saveTimer;
};

} // namespace tessarine::level
