#include "common/ui/SingleInstanceProcess.h"

#include "common/files/qt/QtFiles.h"
#include "common/ui/ForeignWindows.h"

namespace tessarine {

namespace {

constexpr int kClosingTimeMs = 3000;

} // namespace

SingleInstanceProcess::SingleInstanceProcess(QObject* parent) : QProcess(parent) {
    // Nobody reads the program's output here, and it would pile up in memory.
    setProcessChannelMode(ForwardedChannels);
}

SingleInstanceProcess::~SingleInstanceProcess() {
    disconnect();
    stop();
    if (isRunning())
        waitForFinished(kClosingTimeMs);
}

Status SingleInstanceProcess::startOrActivate(const ProcessCall& call) {
    if (isRunning()) {
        raiseWindowOfProcess(processId());
        return {};
    }
    setWorkingDirectory(call.workingFolder);
    start(call.program, call.arguments);
    if (!waitForStarted())
        return failure("Cannot start " + call.program + ": " + errorString());
    return {};
}

void SingleInstanceProcess::stop() {
    if (isRunning())
        terminate();
}

} // namespace tessarine
