#pragma once

#include "viewer/media/images/RuntimeImage.h"
#include "viewer/media/video/IGVideoPlayer.h"
#include "viewer/media/video/SoundTrack.h"
#include "viewer/media/video/general/MediaTrack.h"

namespace tessarine::viewer {

/// Plays any loose video file that FFmpeg can read, once and with its own sound, stretched over the part of the window
/// that it had when it began.
class GVideoPlayerPlatform final : public IGVideoPlayer {
public:
    using IGVideoPlayer::IGVideoPlayer;

    const char* getClassName() const override { return "GVideoPlayerPlatform"; }
    void openFile(const std::string& path, std::string /*alphaBytes*/) override { m_path = path; }

    /// From the saved position.
    bool play() override;
    void pause() override { hold(true, m_suspended); }
    void resume() override { hold(false, m_suspended); }
    void stop() override;
    void timer(float dt) override;
    bool hasFrame() const override { return m_playback && m_playback->picture; }
    void draw(IGRender& render) override;
    /// A running clip goes on from its position in the new rectangle.
    void onWindowChange() override;
    void onSuspend() override { hold(m_paused, true); }
    void onResume() override { hold(m_paused, false); }

private:
    /// What exists only while a clip plays. Times are milliseconds.
    struct Playback {
        std::unique_ptr<MediaTrack> pictures;
        MediaTrack::Read ahead = MediaTrack::Read::End;
        std::optional<RuntimeImage> picture;
        GRect area;
        double position = 0;
        double soundEnd = 0;
    };

    void hold(bool paused, bool suspended);
    void startSound();
    void showDueFrame();

    std::string m_path;
    std::unique_ptr<Playback> m_playback;
    SoundTrack m_sound{m_context};
    double m_savedPosition = 0;
    bool m_paused = false;
    bool m_suspended = false;
};

} // namespace tessarine::viewer
