/*
 * Queues picture downloads, keeping one request per target in one of two lists, with an index from
 * target to list entry. A request enters through `push`, is started by `update` or `load`, and
 * stays listed until its answer has reached the handler or it is removed. `update` must be called
 * regularly, since it starts waiting requests as others finish. Clearing a request does not stop a
 * download under way; an answer that finds no started request is discarded.
 */
#include "viewer/social/pictures/IPictureLoaderService.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/social/pictures/ICacheService.h"

namespace tessarine::viewer::social {
namespace {

/// Thirty days.
constexpr int kMinutesInCache = 43200;

/// Enough of an address to tell objects apart in the log.
unsigned logId(const void* object) {
    return static_cast<unsigned>(reinterpret_cast<std::uintptr_t>(object));
}

} // namespace

IPictureLoaderService::IPictureLoaderService(Engine& engine, ICacheService& cache)
    : m_engine(engine), m_cache(cache), m_urlLoader(engine, cache) {}

void IPictureLoaderService::push(IPictureLoadHandler& handler, const GDataPtr& target, const std::string& url,
                                 int queueId) {
    const auto logRequest = [&](const std::string& outcome) {
        logMessage("\nIPictureLoaderService::push %s handler:0x%.8x, target:0x%.8x, queueID:%d, useCache:%s, "
                   "cacheTimeOut:%d, url:%s",
                   outcome.c_str(), logId(&handler), logId(target.get()), queueId, "yes", kMinutesInCache, url.c_str());
    };
    // A request that has started but has no answer yet still counts, so its target can be asked
    // for again only after the answer, `remove` or `clear`.
    if (m_byTarget.contains(target.get()))
        return logRequest("already exists:");
    m_cache.open();
    // Decided once, here: `remove` later uses this flag to tell which list holds the entry.
    const bool cached = m_cache.find(url) != nullptr;
    Requests& list = cached ? m_cacheList : m_loadList;
    m_byTarget[target.get()] = list.insert(list.end(), {&handler, target, url, queueId, cached});
    logRequest((cached ? "into cacheList cacheListSize:" : "into loadList loadListSize:") +
               std::to_string(list.size()) + ',');
}

void IPictureLoaderService::update(int) {
    if (m_byTarget.empty())
        m_running = 0;
    // Side by side, so that a server which does not answer holds back no others.
    while (m_running < kMostAtOnce && (startFirst(m_cacheList, nullptr, kAnyQueue) ||
                                       (m_engine.host.isOnline() && startFirst(m_loadList, nullptr, kAnyQueue))))
        ++m_running;
}

void IPictureLoaderService::load(const IPictureLoadHandler& handler, int queueId) {
    (void)startFirst(m_cacheList, &handler, queueId);
}

bool IPictureLoaderService::startFirst(Requests& list, const IPictureLoadHandler* handler, int queueId) {
    const auto request = std::ranges::find_if(
        list, [&](const LoadParam& each) { return !each.started && each.belongsTo(handler, queueId); });
    if (request == list.end())
        return false;
    request->started = true;
    logMessage("\nIPictureLoaderService::load: download image: %s", request->url.c_str());
    const GDataPtr& target = request->target;
    // Each callback holds its own copy of the target pointer, as the list entry may be erased
    // before the answer arrives.
    m_urlLoader.load(request->url, kMinutesInCache,
                     {[this, target](int clipId) { OnUrlLoadComplete(*target, clipId); },
                      [this, target](int errorCode) { OnUrlLoadError(*target, errorCode); }});
    return true;
}

std::optional<IPictureLoaderService::LoadParam> IPictureLoaderService::requestOf(const GData& target) const {
    const auto found = m_byTarget.find(&target);
    // One that has not started is a new request for the same target, perhaps of another address.
    return found != m_byTarget.end() && found->second->started ? std::optional(*found->second) : std::nullopt;
}

void IPictureLoaderService::OnUrlLoadComplete(GData& target, int clipId) {
    if (const std::optional<LoadParam> request = requestOf(target)) {
        logMessage("\nIPictureLoaderService::OnUrlLoadComplete target:0x%.8x, clipId=%d, url=%s", logId(&target),
                   clipId, request->url.c_str());
        request->handler->OnPictureLoadComplete(target, request->url, clipId);
        remove(target);
    } else {
        logMessage("\nIPictureLoaderService::OnUrlLoadComplete target:0x%.8x not found, so unload from vram clipId=%d",
                   logId(&target), clipId);
        // No handler will take this image over, so it is released here.
        m_engine.images.destroyClip(clipId);
    }
    // `update` may have set the count to zero while cleared downloads were still under way; their
    // answers must not take it lower.
    m_running = std::max(m_running - 1, 0);
}

void IPictureLoaderService::OnUrlLoadError(GData& target, int errorCode) {
    if (const std::optional<LoadParam> request = requestOf(target)) {
        logMessage("\nIPictureLoaderService::OnUrlLoadError target:0x%.8x, errCode=%d, url=%s", logId(&target),
                   errorCode, request->url.c_str());
        request->handler->OnPictureLoadError(target, request->url, errorCode);
        remove(target);
    }
    m_running = std::max(m_running - 1, 0);
}

void IPictureLoaderService::remove(const GData& target) {
    // The extracted node still holds the list iterator for the erase. An unknown target gives an
    // empty node, and nothing happens.
    if (const auto entry = m_byTarget.extract(&target)) {
        logMessage("\nIPictureLoaderService::remove: target:0x%.8x", logId(&target));
        (entry.mapped()->cached ? m_cacheList : m_loadList).erase(entry.mapped());
    }
}

void IPictureLoaderService::clear(const IPictureLoadHandler* handler, int queueId) {
    logMessage("\nIPictureLoaderService::clear handler:0x%.8x, queueID=%d", logId(handler), queueId);
    for (Requests* list : {&m_cacheList, &m_loadList}) {
        // The index entry is erased as part of the test, and the `&&` spares requests that do not
        // match. Both must go together, or the index would keep iterators to erased entries.
        list->remove_if([&](const LoadParam& request) {
            return request.belongsTo(handler, queueId) && m_byTarget.erase(request.target.get()) > 0;
        });
    }
}

} // namespace tessarine::viewer::social
