#pragma once

#include "viewer/base/GData.h"
#include "viewer/core/services/IGService.h"
#include "viewer/social/pictures/GUrlLoader.h"

#include <unordered_map>

namespace tessarine::viewer::social {

/// Hears of the pictures that it asked for. It must clear its requests before it goes.
class IPictureLoadHandler {
public:
    virtual ~IPictureLoadHandler() = default;
    /// The image is the handler's from now on.
    virtual void OnPictureLoadComplete(GData& target, const std::string& url, int clipId) = 0;
    virtual void OnPictureLoadError(GData& target, const std::string& url, int errorCode) = 0;
};

/// The queue of players' pictures: a few at a time, those that the cache holds first. A request is known by its target,
/// the element that will name the picture.
class IPictureLoaderService final : public IGService {
public:
    static constexpr int kAnyQueue = -1;
    static constexpr int kMostAtOnce = 4;

    IPictureLoaderService(Engine& engine, ICacheService& cache);

    /// A second request for a target is refused.
    void push(IPictureLoadHandler& handler, const GDataPtr& target, const std::string& url, int queueId);
    /// Starts a handler's first cached picture out of turn.
    void load(const IPictureLoadHandler& handler, int queueId);
    void remove(const GData& target);
    /// A null handler stands for all.
    void clear(const IPictureLoadHandler* handler, int queueId = kAnyQueue);

    void update(int elapsedMs) override;
    void onReload() override { clear(nullptr); }

private:
    struct LoadParam {
        IPictureLoadHandler* handler;
        GDataPtr target;
        std::string url;
        int queueId;
        bool cached;
        bool started = false;

        [[nodiscard]] bool belongsTo(const IPictureLoadHandler* owner, int queue) const {
            return (!owner || handler == owner) && (queue == kAnyQueue || queueId == queue);
        }
    };
    using Requests = std::list<LoadParam>;

    [[nodiscard]] bool startFirst(Requests& list, const IPictureLoadHandler* handler, int queueId);
    void OnUrlLoadComplete(GData& target, int clipId);
    void OnUrlLoadError(GData& target, int errorCode);
    /// A copy, since a handler may change the lists.
    [[nodiscard]] std::optional<LoadParam> requestOf(const GData& target) const;

    Engine& m_engine;
    ICacheService& m_cache;
    GUrlLoader m_urlLoader;
    Requests m_cacheList;
    Requests m_loadList;
    std::unordered_map<const GData*, Requests::iterator> m_byTarget;
    int m_running = 0;
};

} // namespace tessarine::viewer::social
