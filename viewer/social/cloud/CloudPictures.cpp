/*
 * Fetches pictures through the loader service and keeps one clip for each address. request()
 * writes a known clip into the element at once and otherwise queues a download, whose end enters
 * the clip into m_clips and into the element. Without a loader service nothing is downloaded, but
 * known pictures are still found.
 */
#include "viewer/social/cloud/CloudPictures.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/media/images/IGResImg.h"

namespace tessarine::viewer::social {
namespace {

constexpr std::string_view kPictureKey = "picture_clip_id";
constexpr std::size_t kLongestUrl = 1023;

} // namespace

IPictureLoaderService* CloudPictures::loader() const {
    return m_engine.services.find<IPictureLoaderService>();
}

int CloudPictures::pictureOf(const GData& element) {
    return element.getInt(kPictureKey, kNoId);
}

void CloudPictures::request(const GDataPtr& element, const std::string& url, Queue queue) {
    // Empty and one-character addresses count as no picture.
    if (url.size() <= 1 || url.size() > kLongestUrl)
        return;
    element->setAttr("picture_url", url);
    if (const auto known = m_clips.find(url); known != m_clips.end())
        element->setValueInt(kPictureKey, known->second);
    else if (IPictureLoaderService* service = loader())
        service->push(*this, element, url, static_cast<int>(queue));
    logMessage("\nGCloud::OnComplete %s: push url to load: %s",
               queue == Queue::Leaderboard ? "ST_PARSE_LEADERBOARDS" : "ST_PARSE_POLL", url.c_str());
}

void CloudPictures::startCached(Queue queue) const {
    if (loader())
        loader()->load(*this, static_cast<int>(queue));
}

void CloudPictures::dropRequests(Queue queue) const {
    if (loader())
        loader()->clear(this, static_cast<int>(queue));
}

void CloudPictures::release() {
    // Requests go first, so that none of them adds a clip after the map was emptied.
    if (loader())
        loader()->clear(this);
    for (const auto& [url, clip] : std::exchange(m_clips, {}))
        m_engine.images.destroyClip(clip);
}

void CloudPictures::OnPictureLoadComplete(GData& target, const std::string& url, int clipId) {
    logMessage("\nGCloud::OnPictureLoadComplete data = %d", clipId);
    // Two elements may have asked for one address before either download ended. The first clip
    // stays, the second is destroyed, and both elements name the first.
    const auto [known, isNew] = m_clips.emplace(url, clipId);
    if (!isNew)
        m_engine.images.destroyClip(clipId);
    target.setValueInt(kPictureKey, known->second);
}

void CloudPictures::OnPictureLoadError(GData&, const std::string&, int errorCode) {
    // The address is not remembered, so a later request() for it tries again.
    logMessage("\nGCloud::OnPictureLoadError: %d", errorCode);
}

} // namespace tessarine::viewer::social
