/*
 * Gathers lines with their time in memory and appends them to a text file by a timer, and once
 * more when the log closes. The path doubles as the sign of an open log: it is set only after the
 * header has been written, and while it is empty new lines are dropped.
 */
#include "levelcomposer/history/HistoryLog.h"

#include "common/files/qt/Stamps.h"

#include <QDir>
#include <QFile>

namespace tessarine::level {
namespace {

constexpr int kSaveIntervalMs = 5000;

bool append(const QString& path, const QString& text) {
    QFile file(path);
    return file.open(QIODevice::Append | QIODevice::Text) && file.write(text.toLocal8Bit()) >= 0 && file.flush();
}

} // namespace

HistoryLog::HistoryLog(const Clock& clock) : m_clock(clock) {
    m_saveTimer.setInterval(kSaveIntervalMs);
    m_saveTimer.callOnTimeout([this] { saveLog(); });
}

HistoryLog::~HistoryLog() {
    close();
}

bool HistoryLog::open(const QString& projectName) {
    close();
    const QDateTime now = m_clock.now();
    const QDir folder(m_folder);
    // The name may have been typed: only its last part counts.
    const QString name = QFileInfo(projectName).fileName() + "__" + stampOf(now, "yyyyMMdd-HHmmss") + ".log";
    const QString header = "LOG IS STARTED AT " + stampOf(now, "HH:mm:ss dd.MM.yyyy") + "  --  HAVE FUN!\n\n";
    if (!folder.mkpath(".") || !append(folder.absoluteFilePath(name), header))
        return false;
    m_path = folder.absoluteFilePath(name);
    m_saveTimer.start();
    return true;
}

// The last line and the save need the path, so it is cleared after them. What could not be written
// is given up here, and a second call writes nothing.
void HistoryLog::close() {
    m_saveTimer.stop();
    writeLines({"LOG IS OVER --  GOOD DAY SIR!"});
    saveLog();
    m_path.clear();
    m_buffer.clear();
}

void HistoryLog::writeLines(const QStringList& texts) {
    if (isOpen())
        m_buffer += stampOf(m_clock.now(), "HH:mm:ss :: ") + ' ' + texts.join(' ') + '\n';
}

void HistoryLog::saveLog() {
    if (!m_buffer.isEmpty() && append(m_path, m_buffer))
        m_buffer.clear();
}

} // namespace tessarine::level
