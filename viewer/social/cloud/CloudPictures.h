#pragma once

#include "viewer/social/pictures/IPictureLoaderService.h"

namespace tessarine::viewer::social {

/// The pictures of leaderboard rows and poll answers. It owns them, by their addresses, so that an answer that is built
/// anew finds its picture again. An element names its picture in "picture_clip_id".
class CloudPictures final : private IPictureLoadHandler {
public:
    enum class Queue { Leaderboard = 1, Poll = 2, PreviousPoll = 3 };

    explicit CloudPictures(Engine& engine) : m_engine(engine) {}

    /// -1 while there is none.
    [[nodiscard]] static int pictureOf(const GData& element);
    void request(const GDataPtr& element, const std::string& url, Queue queue);
    void startCached(Queue queue) const;
    void dropRequests(Queue queue) const;
    /// Drops every request and every picture.
    void release();

private:
    void OnPictureLoadComplete(GData& target, const std::string& url, int clipId) override;
    void OnPictureLoadError(GData& target, const std::string& url, int errorCode) override;
    [[nodiscard]] IPictureLoaderService* loader() const;

    Engine& m_engine;
    std::unordered_map<std::string, int> m_clips;
};

} // namespace tessarine::viewer::social
