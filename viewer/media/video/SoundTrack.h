#pragma once

#include "viewer/media/sound/ISoundManager.h"
#include "viewer/media/video/IGVideoPlayer.h"

namespace tessarine::viewer {

/// The channel that plays along with a clip while that is seen. It does nothing without a channel or a sound manager,
/// and stops with its owner.
class SoundTrack {
public:
    explicit SoundTrack(const VideoContext& context)
        : m_manager(context.sound), m_params{.crossScreen = true, .waits = true, .isSeen = [&clip = context.listener] {
                                                 return clip.isSeen();
                                             }} {}
    ~SoundTrack() { stop(); }
    SoundTrack(const SoundTrack&) = delete;
    SoundTrack& operator=(const SoundTrack&) = delete;

    [[nodiscard]] bool hasChannel() const { return m_manager && m_channel != ISoundManager::kNoChannel; }
    void playResource(int soundId) {
        stop();
        if (m_manager)
            m_channel = m_manager->playSound(soundId, m_params);
    }
    void playFile(std::string bytes) {
        stop();
        if (m_manager)
            m_channel = m_manager->playSoundData(std::move(bytes), m_params);
    }
    void stop() {
        if (hasChannel())
            m_manager->stopSound(m_channel);
        m_channel = ISoundManager::kNoChannel;
    }
    void setPaused(bool paused) {
        if (hasChannel())
            paused ? m_manager->pauseChannel(m_channel) : m_manager->resumeChannel(m_channel);
    }
    /// In milliseconds; 0 before the sound begins and after it has ended.
    [[nodiscard]] int position() const { return hasChannel() ? m_manager->getPlayPosition(m_channel) : 0; }

private:
    ISoundManager* const& m_manager;
    /// Its owner ends it when the screen changes.
    const SoundPlayParams m_params;
    int m_channel = ISoundManager::kNoChannel;
};

} // namespace tessarine::viewer
