/*
 * Finds and runs outside programs, blocking the caller until they end. `run` starts the process,
 * `awaitEnd` waits in short steps so that progress, cancelling and the time limit are served, and
 * `run` then collects the output and the time taken.
 */
#include "export/assets/conversion/ToolRunner.h"

#include <QElapsedTimer>
#include <QFileInfo>
#include <QProcess>
#include <QStandardPaths>

namespace tessarine::exporting {

namespace {

constexpr int kPollMs = 50;

ToolOutcome::End awaitEnd(QProcess& process, Progress& progress, std::chrono::milliseconds timeLimit) {
    using End = ToolOutcome::End;
    if (!process.waitForStarted())
        return End::NotStarted;
    // A program that reads its standard input sees the end at once and does not wait until the
    // time limit.
    process.closeWriteChannel();
    QElapsedTimer waiting;
    waiting.start();
    // `waitForFinished` also returns false for a process that has already ended, so the state is
    // tested first.
    while (process.state() != QProcess::NotRunning && !process.waitForFinished(kPollMs)) {
        progress.advance(0);
        if (progress.cancelled())
            return End::Cancelled;
        if (waiting.elapsed() >= timeLimit.count())
            return End::TimedOut;
    }
    return process.exitStatus() == QProcess::NormalExit && process.exitCode() == 0 ? End::Succeeded : End::Failed;
}

} // namespace

QString SystemToolRunner::locate(const QString& path) const {
    for (const QFileInfo& file : {QFileInfo(path + ".exe"), QFileInfo(path)}) {
        if (file.isFile() && file.isExecutable())
            return file.absoluteFilePath();
    }
    return QStandardPaths::findExecutable(QFileInfo(path).fileName());
}

ToolOutcome SystemToolRunner::run(const ProcessCall& call, std::chrono::milliseconds timeLimit) {
    QElapsedTimer clock;
    clock.start();
    QProcess process;
    process.setWorkingDirectory(call.workingFolder);
    process.start(call.program, call.arguments);

    ToolOutcome outcome{awaitEnd(process, m_progress, timeLimit)};
    if (outcome.end == ToolOutcome::End::NotStarted)
        return outcome;
    // Ends a program that timed out or was cancelled, so that its output is complete before it is
    // read. One that has ended is unaffected.
    process.kill();
    process.waitForFinished();
    outcome.standardOutput = QString::fromLocal8Bit(process.readAllStandardOutput());
    outcome.standardError = QString::fromLocal8Bit(process.readAllStandardError());
    outcome.elapsed = std::chrono::milliseconds(clock.elapsed());
    return outcome;
}

} // namespace tessarine::exporting
