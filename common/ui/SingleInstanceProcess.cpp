#include "common/ui/SingleInstanceProcess.h"

#include "common/environment/Log.h"
#include "common/files/qt/QtFiles.h"
#include "common/ui/ForeignWindows.h"

namespace tessarine {

namespace {

constexpr int kClosingTimeMs = 3000;
constexpr int kRetryMs = 100;

} // namespace

SingleInstanceProcess::SingleInstanceProcess(QObject* parent) : QProcess(parent) {
    // Nobody reads the program's output here, and it would pile up in memory.
    setProcessChannelMode(ForwardedChannels);
    m_retry.setSingleShot(true);
    m_retry.setInterval(kRetryMs);
    m_retry.callOnTimeout(this, [this] {
        if (const Status started = startOrActivate(ProcessCall(m_waiting)); !started)
            writeLog(reasonOf(started));
    });
}

SingleInstanceProcess::~SingleInstanceProcess() {
    disconnect();
    stop();
    if (isRunning())
        waitForFinished(kClosingTimeMs);
}

Status SingleInstanceProcess::startOrActivate(const ProcessCall& call) {
    m_retry.stop();
    if (isRunning()) {
        // Without a window it is still starting, or already ending. That will show.
        if (!raiseWindowOfProcess(processId())) {
            m_waiting = call;
            m_retry.start();
        }
        return {};
    }
    setWorkingDirectory(call.workingFolder);
    start(call.program, call.arguments);
    if (!waitForStarted())
        return failure("Cannot start " + call.program + ": " + errorString());
    return {};
}

void SingleInstanceProcess::stop() {
    m_retry.stop();
    if (isRunning())
        terminate();
}

} // namespace tessarine
