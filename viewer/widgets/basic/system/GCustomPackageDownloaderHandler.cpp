/*
 * Passes the news of pack downloads on to the objects that asked for them. Requests wait in a
 * list; a start leaves them there, while a finished or failed download takes out those it answers
 * and sets the state each one named. One counter, chosen by setProgressObject, shows the progress
 * of whichever pack reports.
 */
#include "viewer/widgets/basic/system/GCustomPackageDownloaderHandler.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// The number that scripts know for an error of the platform's downloader.
int errorCode(int errorType) {
    // Type 9 becomes 2, for example, and a type that isn't listed becomes 1.
    constexpr std::pair<int, int> kCodes[] = {{6, 5}, {9, 2}, {10, 3}, {11, 4}};
    const auto* found = std::ranges::find(kCodes, errorType, &std::pair<int, int>::first);
    return found != std::end(kCodes) ? found->second : 1;
}

/// Scripts may ask again while they are told, so what is finished leaves the list first.
template <typename Predicate>
std::vector<DownloadInfo> extract(std::vector<DownloadInfo>& requests, Predicate finished) {
    // The predicate runs twice over the list and must answer the same both times, or a request
    // would be lost or told twice.
    std::vector<DownloadInfo> taken;
    std::ranges::copy_if(requests, std::back_inserter(taken), finished);
    std::erase_if(requests, finished);
    return taken;
}

} // namespace

void GCustomPackageDownloaderHandler::setProgressObject(int objectId) {
    if (auto* counter = m_engine.getObject<GCounter>(objectId)) {
        m_progress = counter;
        counter->state(GCounter::State::Min);
    }
}

void GCustomPackageDownloaderHandler::onStarted(const std::string& packName) {
    // Goes through a copy, because a script that is told may call request, and growing the list
    // would invalidate the loop's iterators.
    for (const DownloadInfo& each : std::vector(m_requests)) {
        if (each.pack == packName) {
            tell(each.started);
            fillProgress();
        }
    }
}

void GCustomPackageDownloaderHandler::onProgress(const std::string&, float fraction) {
    if (GCounter* counter = m_progress) {
        counter->setParamInt("val", truncateToInt(fraction * kPercent));
        counter->setParamInt("max", kPercent);
        counter->init();
    }
}

void GCustomPackageDownloaderHandler::onLoaded(const std::string& packName) {
    if (GOptions* options = m_engine.options())
        options->state(GOptions::State::UpdatePackStats);
    for (const DownloadInfo& done :
         extract(m_requests, [&](const DownloadInfo& each) { return each.pack == packName; })) {
        tell(done.loaded);
        fillProgress();
    }
}

void GCustomPackageDownloaderHandler::onError(const std::string& packName, int errorType) {
    // A request whose object for failures doesn't exist stays in the list, where a later onLoaded
    // can still answer it.
    const auto listens = [&](const DownloadInfo& each) {
        return each.pack == packName && m_engine.getObject(each.failed.objectId);
    };
    for (const DownloadInfo& failed : extract(m_requests, listens)) {
        logError("OnPackageLoadingError: %d", errorCode(errorType));
        // Stored before the objects are told, so that their scripts can read the code while they
        // handle the failure.
        if (GOptions* options = m_engine.options())
            options->setInt("downloadErrCode", errorCode(errorType));
        tell(failed.failed);
    }
}

// The object is looked up only now, as it may have gone since the request; then nothing is told.
void GCustomPackageDownloaderHandler::tell(const StateTarget& target) const {
    if (GObject* object = m_engine.getObject(target.objectId))
        object->state(target.state);
}

void GCustomPackageDownloaderHandler::fillProgress() const {
    if (m_progress)
        m_progress->state(GCounter::State::Max);
}

} // namespace tessarine::viewer
