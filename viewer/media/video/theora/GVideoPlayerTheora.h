#pragma once

#include "viewer/media/images/RuntimeImage.h"
#include "viewer/media/video/IGVideoPlayer.h"
#include "viewer/media/video/SoundTrack.h"
#include "viewer/media/video/theora/HCTheoraVideo.h"

namespace tessarine::viewer {

/// Plays an Ogg/Theora clip at its own size, like an image of the scene. While a sound plays along, it sets the pace.
class GVideoPlayerTheora final : public IGVideoPlayer {
public:
    using IGVideoPlayer::IGVideoPlayer;

    const char* getClassName() const override { return "GVideoPlayerTheora"; }
    void openFile(const std::string& path, std::string alphaBytes) override;
    void openMemory(std::string bytes, std::string alphaBytes) override;
    void setSound(int soundId) override { m_soundId = soundId; }

    bool play() override;
    bool first() override;
    void pause() override;
    void resume() override;
    void stop() override;
    void timer(float dt) override;
    bool hasFrame() const override { return true; }
    bool showsPicture() const override { return m_state != State::Stopped && m_decoder->picture; }
    void draw(IGRender& render) override;
    void onSuspend() override;
    void onResume() override;

private:
    enum class State { Stopped, Playing, Paused };
    enum class Sync { WaitingForSound, FollowingSound, OwnClock };

    /// What exists only between `play` and `stop`.
    struct VideoDecoder {
        HCTheoraVideo colour;
        std::optional<HCTheoraVideo> alpha;
        std::optional<RuntimeImage> picture;
        /// The part of it that the clip fills.
        GRect shown;
    };

    /// Beside the clip as it is at that time, in seconds.
    void startSound(float clipTime);
    /// The time by which this tick advances the clip.
    [[nodiscard]] float syncedWithSound(float dt);
    /// False when the clip has ended.
    [[nodiscard]] bool update(float dt);
    void showFrame();

    std::string m_colourBytes;
    std::string m_alphaBytes;
    std::unique_ptr<VideoDecoder> m_decoder;
    State m_state = State::Stopped;
    /// Paused only while the game is.
    bool m_suspended = false;
    SoundTrack m_sound{m_context};
    std::optional<int> m_soundId;
    Sync m_sync = Sync::OwnClock;
    float m_soundStart = 0;
    int m_soundRound = 0;
};

} // namespace tessarine::viewer
