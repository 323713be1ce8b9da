#pragma once

#include "viewer/media/sound/ISoundManager.h"
#include "viewer/media/sound/SoundDevice.h"

#include <array>
#include <map>
#include <optional>
#include <string>

namespace tessarine::viewer {

class GRes;

/// The sound manager over a sound device, which it opens and closes.
///
/// Music in an MP3 file has a stream of its own, which fades out before the next fades in. Any other music is an
/// ordinary channel.
class OSoundManager final : public ISoundManager {
public:
    OSoundManager(GRes& res, SoundDevice& device);
    ~OSoundManager() override;
    OSoundManager(const OSoundManager&) = delete;
    OSoundManager& operator=(const OSoundManager&) = delete;

    void registerSounds(const std::string& baseDir, const GData& sounds) override;
    /// Adds the sounds of a list of its own, an XML file whose paths start at the working folder.
    void loadSoundList(const std::string& file);
    /// Loads a sound, so that its first play does not wait for it.
    void preloadSound(int soundId);
    /// Frees what a sound has loaded, which stops it. Playing it loads it again.
    void unloadSound(int soundId);
    void update(int dt) override;

    int playSound(int soundId, const SoundPlayParams& params = {}) override;
    int playSoundData(std::string bytes, const SoundPlayParams& params) override;
    void stopSound(int channel, int fade = 0) override;
    void stopSoundById(int soundId, int fade = 0) override;
    void stopAllSounds(StopMode mode) override;
    void pauseChannel(int channel) override { setPaused(channel, true); }
    void resumeChannel(int channel) override { setPaused(channel, false); }
    [[nodiscard]] bool isPlaying(int channel) const override;
    [[nodiscard]] bool isSoundFilePlaying(int soundId) const override;
    [[nodiscard]] int getPlayPosition(int channel) const override;
    void setChannelVolume(int channel, float volume) override;
    [[nodiscard]] float getChannelVolume(int channel) const override;

    void playMusic(int soundId, bool loop, int fade = 0) override;
    void stopMusic(int fade = 0) override;
    [[nodiscard]] bool isMusicPlaying() const override;

    void setVolume(SoundCategory category, float volume) override;
    [[nodiscard]] float getVolume(SoundCategory category) const override;
    void setMuted(bool muted) override;

private:
    struct OSoundInfo {
        std::string name;
        /// Empty when the name leads elsewhere.
        std::string path;
        int fid = 0;
        int pack = 0;
        bool isMp3 = false;
        /// Once it was tried; negative when that failed.
        std::optional<int> sample;
    };
    struct Fade {
        float from = 0;
        float to = 0;
        int duration = 0;
        double elapsed = 0;

        /// False once it is over.
        bool advance(int dt) { return (elapsed += dt) <= duration; }
        [[nodiscard]] float value() const;
    };
    struct OSoundChannel {
        int handle = -1;
        int soundId = -1;
        SoundPlayParams params;
        /// By its owner.
        bool paused = false;
        float volume = 1;
        std::optional<Fade> fade;
        /// A sample that only this channel plays.
        std::optional<int> ownSample;
    };
    struct MusicRequest {
        int soundId = -1;
        bool loop = false;
        int fade = 0;
    };

    void registerSound(const GData& sound, const std::string& baseDir, const std::string& name);
    [[nodiscard]] int acquireSample(OSoundInfo& sound);
    [[nodiscard]] OSoundChannel startChannel(int sample, int soundId, const SoundPlayParams& params);
    /// Pauses the channel or lets it go on, as whatever concerns it has come to be.
    void refreshPause(const OSoundChannel& channel);
    /// Whether the player has a sound of this kind turned off.
    [[nodiscard]] bool isTurnedOff(SoundCategory category) const;
    [[nodiscard]] bool isPlaying(const OSoundChannel& channel) const;
    void applyVolume(OSoundChannel& channel, float volume);
    void applyVolumes();
    void setPaused(int channel, bool paused);
    /// False when the channel has ended.
    bool updateChannel(OSoundChannel& channel, int dt);
    void destroyChannel(int channel);

    void playMusicStream(const MusicRequest& request);
    void startMusicStream(const MusicRequest& request);
    void stopMusicStream();
    void updateMusicFade(int dt);

    GRes& m_res;
    SoundDevice& m_device;
    bool m_disabled;
    bool m_muted = false;
    std::array<float, 3> m_volumes{1, 1, 1};
    std::map<int, OSoundInfo> m_sounds;
    std::map<int, OSoundChannel> m_channels;
    int m_nextChannel = 0;

    int m_oggMusic = kNoChannel;
    std::optional<OSoundChannel> m_stream;
    std::optional<Fade> m_musicFade;
    /// Starts when the music has faded out.
    std::optional<MusicRequest> m_nextMusic;
    /// Starts when the sound is no longer muted.
    std::optional<MusicRequest> m_deferredMusic;
};

} // namespace tessarine::viewer
