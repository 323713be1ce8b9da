/*
 * Appends time-stamped lines to one file per run; all functions share a single process-wide state,
 * whose path `initLogFile` has to set before `writeLog` writes anything.
 */
#include "common/environment/Log.h"

#include "common/environment/Folders.h"
#include "common/files/qt/Stamps.h"

#include <QDebug>
#include <QDir>
#include <QFile>

namespace tessarine {

namespace {

struct LogState {
    QString filePath;
    bool enabled = true;
    int level = 0;
};

LogState& state() {
    // Built at the first call, so code that runs during static initialisation finds it ready too.
    static LogState instance;
    return instance;
}

} // namespace

void initLogFile(const QString& programPath, const QDateTime& startTime) {
    const QString folder = folderToWriteIn(systemDir()) + "logs/";
    QDir().mkpath(folder);
    state().filePath =
        QString("%3log_%1%2.txt").arg(QFileInfo(programPath).baseName(), stampOf(startTime, "_yyyyMMddhhmmss"), folder);
    qDebug() << "initLogFile" << state().filePath;
}

void writeLog(const QString& text) {
    if (!state().enabled || state().filePath.isEmpty())
        return;
    // Opened and closed for every line: the destructor flushes, so no text waits in a buffer when
    // the program crashes.
    QFile file(state().filePath);
    if (!file.open(QIODevice::Append | QIODevice::Text)) {
        qDebug() << file.errorString();
        return;
    }
    file.write((stampOf(QTime::currentTime(), "hh:mm:ss") + ' ' + text + '\n').toUtf8());
}

QString logFileDir() {
    return QFileInfo(state().filePath).path();
}

void setLogEnabled(bool enabled) {
    state().enabled = enabled;
}

int logLevel() {
    return state().level;
}

void setLogLevel(int level) {
    state().level = level;
}

} // namespace tessarine
