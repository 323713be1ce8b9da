#pragma once

#include "viewer/media/sound/SoundDevice.h"

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <span>

namespace tessarine::viewer {

/// Mixes the channels itself and plays them through SDL, whose own thread asks for the next piece. So sound goes on
/// while a frame takes long.
class SdlSoundDevice final : public SoundDevice {
public:
    SdlSoundDevice();
    ~SdlSoundDevice() override;

    bool init() override;
    void free() override;

    int sampleLoadFile(const std::string& path) override;
    int sampleLoadFromMemory(std::string bytes) override;
    void sampleUnload(int sample) override;
    void sampleUnloadAll() override;
    int samplePlay(int sample) override;

    void channelSetLoop(int channel, bool loop) override;
    void channelStart(int channel) override;
    void channelSetVolume(int channel, int volume) override;
    void channelStop(int channel) override;
    void channelPause(int channel, bool paused) override;
    ChannelStatus channelStatus(int channel) override;
    int channelGetPlayPositionMs(int channel) override;

private:
    class Channel;
    struct Frame {
        float left = 0;
        float right = 0;
    };

    template <typename Action>
    void withChannel(int handle, Action action);
    /// Left to the first sound, since a card takes a while to open. Also turns to another card when this one has gone.
    bool openCard();
    void closeCard();
    void mix(std::span<Frame> piece);
    /// Turns everything down where sounds together are louder than the card can play, and slowly up again.
    void limit(std::span<Frame> piece);

    bool m_ready = false;
    std::uint32_t m_card = 0;
    int m_sampleRate = 0;
    int m_nextHandle = 0;
    std::map<int, std::shared_ptr<const std::string>> m_samples;

    std::mutex m_channelsMutex;
    std::map<int, std::unique_ptr<Channel>> m_channels;
    /// The card's thread's alone.
    float m_limit = 1;
};

} // namespace tessarine::viewer
