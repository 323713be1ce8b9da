/*
 * Moves and tidies the files of an export, and spreads numbered jobs over worker threads. The
 * workers draw their numbers from one shared counter, while the calling thread alone talks to the
 * reporter. Setting that counter to the count is what stops the work: jobs under way still end,
 * but no new one begins.
 */
#include "export/assets/state/FileWork.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"

#include <QDir>
#include <QSemaphore>
#include <atomic>
#include <thread>

namespace tessarine::exporting {

namespace {

/// Each worker may hold an atlas page in memory.
constexpr std::size_t kMostWorkers = 8;
constexpr int kProgressIntervalMs = 50;

} // namespace

Status moveExportFile(const QString& source, const QString& target) {
    if (source == target || (makeFolder(QFileInfo(target).path()) && moveFile(source, target)))
        return {};
    const QString text = QString("ProjectDataManager can't rename file %1 to %2").arg(source, target);
    writeLog(kFailureLogLevel, text);
    return failure(text);
}

void tidyFolder(const QString& folder) {
    std::ignore = removeEmptyFolders(folder);
}

bool runOnAllCores(ExportReporter& reporter, std::size_t count, const std::function<Status(std::size_t)>& job) {
    // One place for each job, so the workers need no lock. A job that never started keeps the
    // default outcome, which counts as success.
    std::vector<Status> outcomes(count);
    std::atomic<std::size_t> next = 0;
    std::atomic<int> done = 0;
    QSemaphore ended;
    const auto work = [&] {
        for (std::size_t index = next++; index < count; index = next++) {
            outcomes[index] = job(index);
            if (!outcomes[index])
                next = count;
            ++done;
        }
        ended.release();
    };

    std::vector<std::thread> workers;
    // 20 jobs on 16 cores get 8 workers, 3 jobs get 3.
    while (workers.size() < std::min({count, kMostWorkers, static_cast<std::size_t>(QThread::idealThreadCount())}))
        workers.emplace_back(work);
    for (bool allEnded = false; !allEnded;) {
        // Each worker releases once, after its last count in `done`, so the round that sees them
        // all ended also reports the last jobs.
        allEnded = ended.tryAcquire(static_cast<int>(workers.size()), kProgressIntervalMs);
        reporter.advance(done.exchange(0));
        if (reporter.cancelled())
            next = count;
    }
    for (std::thread& worker : workers)
        worker.join();

    const auto failed = std::ranges::find(outcomes, false, &Status::ok);
    if (failed == outcomes.end())
        return !reporter.cancelled();
    writeLog(kFailureLogLevel, "ProjectDataManager " + reasonOf(*failed));
    return reporter.fail(reasonOf(*failed));
}

} // namespace tessarine::exporting
