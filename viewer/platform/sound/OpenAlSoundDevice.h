#pragma once

#include "viewer/media/sound/SoundDevice.h"

#include <condition_variable>
#include <map>
#include <memory>
#include <mutex>
#include <thread>

#include <AL/alc.h>

namespace tessarine::viewer {

/// Plays through OpenAL. A thread of its own keeps the channels fed, so sound goes on while a frame takes long.
class OpenAlSoundDevice final : public SoundDevice {
public:
    OpenAlSoundDevice();
    ~OpenAlSoundDevice() override;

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

    template <typename Action>
    void withChannel(int handle, Action action);
    /// Left to the first sound: the mixer takes several megabytes and would hold up the first screen.
    bool startMixing();
    void feedChannels(const std::stop_token& stop);

    ALCdevice* m_device = nullptr;
    ALCcontext* m_context = nullptr;
    int m_nextHandle = 0;
    std::map<int, std::shared_ptr<const std::string>> m_samples;

    std::mutex m_channelsMutex;
    std::map<int, std::unique_ptr<Channel>> m_channels;
    std::jthread m_feeder;
};

} // namespace tessarine::viewer
