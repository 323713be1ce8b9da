#include "common/environment/ProcessStarter.h"

#include "common/files/qt/QtFiles.h"

#include <QProcess>

#ifdef Q_OS_WIN
#include <qt_windows.h>
#else
#include <csignal>
#endif

namespace tessarine {

Result<qint64> SystemProcessStarter::startDetached(const ProcessCall& call) {
    QProcess process;
    process.setProgram(call.program);
    process.setArguments(call.arguments);
    process.setWorkingDirectory(call.workingFolder);
    // A script that reads this program's output would otherwise wait for the new process to end too.
    process.setStandardInputFile(QProcess::nullDevice());
    process.setStandardOutputFile(QProcess::nullDevice());
    process.setStandardErrorFile(QProcess::nullDevice());
    qint64 processId = 0;
    if (!process.startDetached(&processId))
        return failure("Cannot start " + call.program);
    return processId;
}

bool SystemProcessStarter::isRunning(qint64 processId) const {
#ifdef Q_OS_WIN
    const HANDLE process = OpenProcess(SYNCHRONIZE, FALSE, static_cast<DWORD>(processId));
    const bool running = process && WaitForSingleObject(process, 0) == WAIT_TIMEOUT;
    if (process)
        CloseHandle(process);
    return running;
#else
    if (processId <= 0 || kill(static_cast<pid_t>(processId), 0) != 0)
        return false;
    // In a container nobody may collect a process that has ended, and it still takes signals.
    const QByteArray status = readFile(QString("/proc/%1/status").arg(processId)).valueOr({});
    return !status.contains("State:\tZ");
#endif
}

} // namespace tessarine
