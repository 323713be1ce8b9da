#include "common/environment/ProcessStarter.h"

#include "common/environment/Scripts.h"
#include "common/files/Processes.h"
#include "common/files/qt/QtFiles.h"

#include <QProcess>

namespace tessarine {

Result<qint64> SystemProcessStarter::startDetached(const ProcessCall& call) {
    QProcess process;
    process.setProgram(call.program);
    setArguments(process, call);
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
    return processId > 0 && !hasProcessEnded(processId);
}

} // namespace tessarine
