/*
 * Plays sounds through OpenAL, each channel from a source that is fed in small pieces. A sample is
 * a sound file's bytes, checked for being playable when loaded; samplePlay() makes a paused
 * Channel that decodes them as it goes, and channelStart() sets it off. init() only opens the
 * device, and the first samplePlay() creates the context and the feeder thread, which refills the
 * playing channels every 20 ms. m_channelsMutex guards the channels between the feeder and the
 * callers.
 */
#include "viewer/platform/sound/OpenAlSoundDevice.h"

#include "common/files/Files.h"
#include "common/files/Paths.h"
#include "viewer/base/Log.h"
#include "viewer/platform/sound/SoundDecoder.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <deque>
#include <utility>
#include <vector>

#include <AL/al.h>

namespace tessarine::viewer {
namespace {

constexpr std::size_t kBuffersPerChannel = 4;
// At 44100 Hz a buffer lasts about 93 ms and four of them about 0.37 s, so the feeder can be
// several periods late before the sound breaks off.
constexpr std::size_t kFramesPerBuffer = 4096;
constexpr std::chrono::milliseconds kFeedPeriod{20};

/// The sound manager uses the volumes from 60 to 100, and 0 for silence. The amplitude grows with a power of them, so
/// that half of the way sounds half as loud.
float gainOf(int volume) {
    constexpr float kSilentVolume = 59;
    constexpr float kExponent = 1.66F;
    // Volume 0 gives a negative share, which is clamped to silence. With a full volume of 100, a
    // volume of 80 gives 21/41, about 0.51, and so a gain of about 0.33.
    const float share = (static_cast<float>(volume) - kSilentVolume) / (SoundDevice::kFullVolume - kSilentVolume);
    return std::pow(std::clamp(share, 0.0F, 1.0F), kExponent);
}

} // namespace

/// One source with a short queue of decoded buffers.
class OpenAlSoundDevice::Channel {
public:
    Channel(int sample, std::shared_ptr<const std::string> bytes) : m_sample(sample), m_decoder(std::move(bytes)) {
        alGenSources(1, &m_source);
        alGenBuffers(kBuffersPerChannel, m_buffers.data());
        m_idle.assign(m_buffers.begin(), m_buffers.end());
    }

    ~Channel() {
        // The source goes first, since OpenAL does not delete buffers that are still queued on
        // one.
        alDeleteSources(1, &m_source);
        alDeleteBuffers(kBuffersPerChannel, m_buffers.data());
    }

    [[nodiscard]] bool isUsable() const { return m_decoder.isPlayable() && alIsSource(m_source); }
    [[nodiscard]] int sample() const { return m_sample; }
    [[nodiscard]] ChannelStatus status() const { return m_status; }
    void setLoop(bool loop) { m_loop = loop; }
    void setVolume(int volume) { alSourcef(m_source, AL_GAIN, gainOf(volume)); }

    void setPaused(bool paused) {
        // A channel that has stopped cannot be set going again; samplePlay() makes a new one.
        if (m_status == ChannelStatus::Stopped)
            return;
        m_status = paused ? ChannelStatus::Paused : ChannelStatus::Playing;
        paused ? alSourcePause(m_source) : feed();
    }

    [[nodiscard]] int positionMs() const {
        // The offset counts from the start of the queue, so the frames of buffers already taken
        // off are added. In a loop the sum runs past the end: 8192 + 1000 frames of a sound with
        // 5000 is frame 4192, or 95 ms at 44100 Hz.
        const std::int64_t frame = (m_playedFrames + property(AL_SAMPLE_OFFSET)) % m_decoder.frames();
        return static_cast<int>(frame * 1000 / m_decoder.sampleRate());
    }

    void feed() {
        if (m_status != ChannelStatus::Playing)
            return;
        // Asked first: a source that runs dry after this is restarted next time, when its old buffers are gone.
        const bool running = property(AL_SOURCE_STATE) == AL_PLAYING;
        reclaimBuffers();
        while (!m_idle.empty() && queueBuffer()) {
        }
        // Nothing is queued and nothing more could be decoded, so the sound has ended.
        if (m_queuedFrames.empty())
            m_status = ChannelStatus::Stopped;
        else if (!running)
            alSourcePlay(m_source);
    }

private:
    [[nodiscard]] int property(ALenum name) const {
        ALint value = 0;
        alGetSourcei(m_source, name, &value);
        return value;
    }

    void reclaimBuffers() {
        for (int played = property(AL_BUFFERS_PROCESSED); played > 0 && !m_queuedFrames.empty(); --played) {
            // The new slot in m_idle receives the name of the oldest buffer. Its length is at the
            // front of m_queuedFrames, which must keep the same order as the source's queue.
            alSourceUnqueueBuffers(m_source, 1, &m_idle.emplace_back());
            m_playedFrames += m_queuedFrames.front();
            m_queuedFrames.pop_front();
        }
    }

    bool queueBuffer() {
        std::vector<std::int16_t> samples(kFramesPerBuffer * m_decoder.channels());
        std::size_t count = m_decoder.read(samples);
        // A short loop goes round several times within one buffer: 1000 mono frames fit in four
        // times, with 96 frames of the fifth round.
        while (m_loop && count < samples.size()) {
            m_decoder.rewind();
            const std::size_t more = m_decoder.read(std::span(samples).subspan(count));
            // A sound that yields nothing even from its beginning would otherwise keep this loop
            // going forever.
            if (more == 0)
                break;
            count += more;
        }
        if (count == 0)
            return false;
        alBufferData(m_idle.back(), m_decoder.channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                     static_cast<ALsizei>(count * sizeof(std::int16_t)), m_decoder.sampleRate());
        alSourceQueueBuffers(m_source, 1, &m_idle.back());
        m_idle.pop_back();
        // The count is in samples, not frames: 8192 stereo samples are 4096 frames.
        m_queuedFrames.push_back(static_cast<int>(count) / m_decoder.channels());
        return true;
    }

    int m_sample;
    SoundDecoder m_decoder;
    ALuint m_source = 0;
    std::array<ALuint, kBuffersPerChannel> m_buffers{};
    std::vector<ALuint> m_idle;
    std::deque<int> m_queuedFrames;
    std::int64_t m_playedFrames = 0;
    // Paused until channelStart(), so that loop and volume can be set before anything is heard.
    ChannelStatus m_status = ChannelStatus::Paused;
    bool m_loop = false;
};

OpenAlSoundDevice::OpenAlSoundDevice() = default;

OpenAlSoundDevice::~OpenAlSoundDevice() {
    free();
}

bool OpenAlSoundDevice::init() {
    free();
    m_device = alcOpenDevice(nullptr);
    return m_device != nullptr;
}

bool OpenAlSoundDevice::startMixing() {
    if (m_context || !m_device)
        return m_context != nullptr;
    m_context = alcCreateContext(m_device, nullptr);
    if (!m_context || !alcMakeContextCurrent(m_context)) {
        logError("The sound card does not play. Sounds and music will be turned off.");
        // This also closes the device and drops the samples, so later calls of samplePlay() return
        // -1 without another attempt or message until init() opens a device again.
        free();
        return false;
    }
    m_feeder = std::jthread([this](const std::stop_token& stop) { feedChannels(stop); });
    return true;
}

void OpenAlSoundDevice::free() {
    // Assigning to the jthread stops and joins the feeder. That has to happen while this thread
    // does not hold m_channelsMutex, which the feeder needs to get out of its wait. The channels
    // then go before the context, since deleting their sources and buffers needs a current one.
    m_feeder = {};
    sampleUnloadAll();
    if (m_context) {
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(std::exchange(m_context, nullptr));
    }
    if (m_device)
        alcCloseDevice(std::exchange(m_device, nullptr));
}

void OpenAlSoundDevice::feedChannels(const std::stop_token& stop) {
    std::condition_variable_any pause;
    std::unique_lock lock(m_channelsMutex);
    // The mutex is free during the wait, so callers get their turn between two feedings. Nothing
    // notifies `pause`; a stop request ends the wait at once through the token.
    while (!pause.wait_for(lock, stop, kFeedPeriod, [&] { return stop.stop_requested(); })) {
        for (const auto& [handle, channel] : m_channels)
            channel->feed();
    }
}

int OpenAlSoundDevice::sampleLoadFile(const std::string& path) {
    Result<std::string> bytes = readFile(pathFromUtf8(path));
    return bytes ? sampleLoadFromMemory(std::move(*bytes)) : -1;
}

int OpenAlSoundDevice::sampleLoadFromMemory(std::string bytes) {
    auto sample = std::make_shared<const std::string>(std::move(bytes));
    if (!SoundDecoder(sample).isPlayable())
        return -1;
    // Samples and channels draw their handles from the same counter, so one number does not name
    // both.
    m_samples[m_nextHandle] = std::move(sample);
    return m_nextHandle++;
}

void OpenAlSoundDevice::sampleUnload(int sample) {
    const std::lock_guard lock(m_channelsMutex);
    std::erase_if(m_channels, [&](const auto& entry) { return entry.second->sample() == sample; });
    m_samples.erase(sample);
}

void OpenAlSoundDevice::sampleUnloadAll() {
    const std::lock_guard lock(m_channelsMutex);
    m_channels.clear();
    m_samples.clear();
}

int OpenAlSoundDevice::samplePlay(int sample) {
    if (!m_samples.contains(sample) || !startMixing())
        return -1;
    auto channel = std::make_unique<Channel>(sample, m_samples.at(sample));
    if (!channel->isUsable())
        return -1;
    // Locked only now, because startMixing() may end in free(), which takes the same mutex.
    const std::lock_guard lock(m_channelsMutex);
    m_channels[m_nextHandle] = std::move(channel);
    return m_nextHandle++;
}

template <typename Action>
void OpenAlSoundDevice::withChannel(int handle, Action action) {
    const std::lock_guard lock(m_channelsMutex);
    // A handle without a channel is passed over, so callers may still use one whose sample was
    // unloaded.
    if (const auto found = m_channels.find(handle); found != m_channels.end())
        action(*found->second);
}

void OpenAlSoundDevice::channelSetLoop(int channel, bool loop) {
    withChannel(channel, [&](Channel& found) { found.setLoop(loop); });
}

void OpenAlSoundDevice::channelStart(int channel) {
    channelPause(channel, false);
}

void OpenAlSoundDevice::channelSetVolume(int channel, int volume) {
    withChannel(channel, [&](Channel& found) { found.setVolume(volume); });
}

void OpenAlSoundDevice::channelStop(int channel) {
    const std::lock_guard lock(m_channelsMutex);
    m_channels.erase(channel);
}

void OpenAlSoundDevice::channelPause(int channel, bool paused) {
    withChannel(channel, [&](Channel& found) { found.setPaused(paused); });
}

SoundDevice::ChannelStatus OpenAlSoundDevice::channelStatus(int channel) {
    // This stays the answer for a channel that was removed or never existed.
    ChannelStatus status = ChannelStatus::Stopped;
    withChannel(channel, [&](const Channel& found) { status = found.status(); });
    return status;
}

int OpenAlSoundDevice::channelGetPlayPositionMs(int channel) {
    int position = 0;
    withChannel(channel, [&](const Channel& found) { position = found.positionMs(); });
    return position;
}

} // namespace tessarine::viewer
