#pragma once

#include <functional>
#include <string>

namespace tessarine::viewer {

class GData;

/// Each has a volume of its own.
enum class SoundCategory { Sound = 0, Music = 1, Voice = 2 };

/// How a sound is to be played.
struct SoundPlayParams {
    SoundCategory category = SoundCategory::Sound;
    bool loop = false;
    /// Fades in over this many milliseconds.
    int fade = 0;
    /// Goes on when the screen changes.
    bool crossScreen = false;
    /// Is heard once the sound is no longer muted or turned off, as one that loops is. A voice waits only while it is
    /// muted, and any other would come too late.
    bool waits = false;
    /// Where the sound comes from can be seen. It waits while that is not so.
    std::function<bool()> isSeen;
};

/// Plays the game's effects, voices and music. Times are milliseconds and volumes run from 0 to 1. Channel ids count
/// from 0 and are never used twice; unknown ids are ignored.
class ISoundManager {
public:
    static constexpr int kNoChannel = -1;
    enum class StopMode { All, ScreenChange };

    virtual ~ISoundManager() = default;

    /// Adds the "snd" children of the resource index's "sounds" element.
    virtual void registerSounds(const std::string& baseDir, const GData& sounds) = 0;
    virtual void update(int dt) = 0;

    /// The new channel, or `kNoChannel`. A sound is loaded when it is first played.
    virtual int playSound(int soundId, const SoundPlayParams& params = {}) = 0;
    /// Plays a sound file that is no resource.
    virtual int playSoundData(std::string bytes, const SoundPlayParams& params) = 0;
    virtual void stopSound(int channel, int fade = 0) = 0;
    virtual void stopSoundById(int soundId, int fade = 0) = 0;
    /// Never stops MP3 music. A change of the screen lets short sounds end by themselves, and spares what crosses it
    /// and voices that their owner has paused.
    virtual void stopAllSounds(StopMode mode) = 0;
    virtual void pauseChannel(int channel) = 0;
    virtual void resumeChannel(int channel) = 0;
    /// Also true for one that waits.
    [[nodiscard]] virtual bool isPlaying(int channel) const = 0;
    [[nodiscard]] virtual bool isSoundFilePlaying(int soundId) const = 0;
    [[nodiscard]] virtual int getPlayPosition(int channel) const = 0;
    virtual void setChannelVolume(int channel, float volume) = 0;
    /// -1 for an unknown channel.
    [[nodiscard]] virtual float getChannelVolume(int channel) const = 0;

    virtual void playMusic(int soundId, bool loop, int fade = 0) = 0;
    virtual void stopMusic(int fade = 0) = 0;
    [[nodiscard]] virtual bool isMusicPlaying() const = 0;

    virtual void setVolume(SoundCategory category, float volume) = 0;
    /// 0 while muted.
    [[nodiscard]] virtual float getVolume(SoundCategory category) const = 0;
    /// While muted, voices stand still, other channels run on in silence, and new short sounds are refused. Voices,
    /// what `waits` and the last music request are heard afterwards.
    virtual void setMuted(bool muted) = 0;
};

} // namespace tessarine::viewer
