#pragma once

#include <string>

namespace tessarine::viewer {

/// The mixer below the sound manager. Samples and channels are handles; a negative one means failure, and every
/// operation ignores a handle that it does not know.
class SoundDevice {
public:
    enum class ChannelStatus { Stopped, Playing, Paused };
    static constexpr int kFullVolume = 100;

    virtual ~SoundDevice() = default;

    /// False when there is nothing to play on.
    [[nodiscard]] virtual bool init() = 0;
    virtual void free() = 0;

    /// An Ogg Vorbis, MP3 or WAV file.
    [[nodiscard]] virtual int sampleLoadFile(const std::string& path) = 0;
    [[nodiscard]] virtual int sampleLoadFromMemory(std::string bytes) = 0;
    /// Also stops the sample's channels.
    virtual void sampleUnload(int sample) = 0;
    virtual void sampleUnloadAll() = 0;
    /// A new channel, silent until it is started.
    [[nodiscard]] virtual int samplePlay(int sample) = 0;

    virtual void channelSetLoop(int channel, bool loop) = 0;
    virtual void channelStart(int channel) = 0;
    virtual void channelSetVolume(int channel, int volume) = 0;
    /// Ends the channel for good and gives its handle up.
    virtual void channelStop(int channel) = 0;
    virtual void channelPause(int channel, bool paused) = 0;
    [[nodiscard]] virtual ChannelStatus channelStatus(int channel) = 0;
    [[nodiscard]] virtual int channelGetPlayPositionMs(int channel) = 0;
};

} // namespace tessarine::viewer
