/*
 * Turns compressed samples into one stereo stream that SDL's audio thread pulls through mix(). A
 * loaded sample is just a shared block of bytes; samplePlay() opens the card where needed and
 * gives the sample a Channel with its own decoder, so one sample can sound several times at once.
 * A new channel stays silent until channelStart(). The callers and the card's thread meet in
 * m_channels, which m_channelsMutex guards. Samples and channels draw their handles from one
 * counter, so a number never stands for both.
 */
#include "viewer/platform/sound/SdlSoundDevice.h"

#include "common/files/Files.h"
#include "common/files/Paths.h"
#include "viewer/base/Log.h"
#include "viewer/platform/sound/SoundDecoder.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <utility>
#include <vector>

#include <SDL.h>

namespace tessarine::viewer {
namespace {

constexpr int kSampleRate = 44100;
constexpr int kFramesPerPiece = 1024;
constexpr std::size_t kFramesPerRead = 1024;

/// The sound manager uses the volumes from 60 to 100, and 0 for silence. The amplitude grows with a power of them, so
/// that half of the way sounds half as loud.
float gainOf(int volume) {
    // One below the lowest audible volume, so that 60 is still heard: with a full volume of 100
    // its share is 1 / 41 and its gain about 0.002, while 80 gives about 0.33.
    constexpr float kSilentVolume = 59;
    constexpr float kExponent = 1.66F;
    const float share = (static_cast<float>(volume) - kSilentVolume) / (SoundDevice::kFullVolume - kSilentVolume);
    // Volume 0 gives a negative share, for which pow() with this exponent would return NaN, so the
    // clamp comes first.
    return std::pow(std::clamp(share, 0.0F, 1.0F), kExponent);
}

/// The curve through four neighbours, between the second and the third.
float between(float before, float from, float to, float after, float share) {
    // A cubic that meets its inner points: share 0 gives `from` and share 1 gives `to`. The outer
    // neighbours set the slopes there, so that consecutive stretches join without a kink.
    const float slope = to - before;
    const float bend = 2 * before - 5 * from + 4 * to - after;
    const float twist = 3 * (from - to) + after - before;
    return from + share / 2 * (slope + share * (bend + share * twist));
}

} // namespace

/// One playing sound, decoded piece by piece and brought to the card's sample rate.
class SdlSoundDevice::Channel {
public:
    Channel(int sample, std::shared_ptr<const std::string> bytes) : m_sample(sample), m_decoder(std::move(bytes)) {}

    [[nodiscard]] bool isPlayable() const { return m_decoder.isPlayable(); }
    [[nodiscard]] int sample() const { return m_sample; }
    [[nodiscard]] ChannelStatus status() const { return m_status; }
    void setLoop(bool loop) { m_loop = loop; }
    void setVolume(int volume) { m_wantedGain = gainOf(volume); }

    void setPaused(bool paused) {
        if (m_status == ChannelStatus::Stopped)
            return;
        // The first start leaves silence in the window's first place, so that the sound's first
        // frame is heard at phase 0. Nothing has sounded yet, so the gain may jump. A later resume
        // skips this and goes on from the same frame.
        if (!m_started && !paused) {
            m_started = true;
            m_gain = m_wantedGain;
            for (Frame& frame : std::span(m_window).subspan(1))
                frame = nextFrame();
        }
        m_status = paused ? ChannelStatus::Paused : ChannelStatus::Playing;
    }

    // The count runs on through loops, so the remainder is the place within the current pass:
    // 144100 frames played of 100000 at 44100 Hz give 1000 ms. samplePlay() admits playable sounds
    // only, which keeps both divisors above zero.
    [[nodiscard]] int positionMs() const {
        const std::int64_t frame = m_playedFrames % m_decoder.frames();
        return static_cast<int>(frame * 1000 / m_decoder.sampleRate());
    }

    void addTo(std::span<Frame> piece, int cardRate) {
        /// A jump of the volume would click.
        constexpr float kGainStep = 0.005F;
        for (Frame& frame : piece) {
            if (m_status != ChannelStatus::Playing)
                return;
            m_gain += (m_wantedGain - m_gain) * kGainStep;
            const float share = static_cast<float>(m_phase) / static_cast<float>(cardRate);
            const auto& [before, from, to, after] = m_window;
            frame.left += m_gain * between(before.left, from.left, to.left, after.left, share);
            frame.right += m_gain * between(before.right, from.right, to.right, after.right, share);
            advance(cardRate);
        }
    }

private:
    void advance(int cardRate) {
        // A 22050 Hz sound on a 44100 Hz card moves on one frame at every second step; a 48000 Hz
        // one sometimes moves two. Carrying the remainder in m_phase keeps the speed from
        // drifting.
        for (m_phase += m_decoder.sampleRate(); m_phase >= cardRate; m_phase -= cardRate) {
            std::shift_left(m_window.begin(), m_window.end(), 1);
            m_window.back() = nextFrame();
            ++m_playedFrames;
        }
        // Once three silent frames are in the window, the last real one has moved to its front and
        // has been played.
        if (m_framesPastEnd >= std::ssize(m_window) - 1)
            m_status = ChannelStatus::Stopped;
    }

    Frame nextFrame() {
        if (m_nextSample == m_decoded.size() && !decode()) {
            ++m_framesPastEnd;
            return {};
        }
        const auto next = [this] {
            return static_cast<float>(m_decoded[m_nextSample++]) / std::numeric_limits<std::int16_t>::max();
        };
        const float left = next();
        return {left, m_decoder.channels() == 1 ? left : next()};
    }

    /// False at the end.
    bool decode() {
        m_decoded.resize(kFramesPerRead * m_decoder.channels());
        std::size_t count = m_decoder.read(m_decoded);
        // The end shows only when a read yields nothing, so setLoop() still counts while the last
        // piece plays. A second empty read ends even a looping sound.
        if (count == 0 && m_loop) {
            m_decoder.rewind();
            count = m_decoder.read(m_decoded);
        }
        m_decoded.resize(count);
        m_nextSample = 0;
        return count > 0;
    }

    int m_sample;
    SoundDecoder m_decoder;
    std::vector<std::int16_t> m_decoded;
    std::size_t m_nextSample = 0;
    /// What is heard now lies between the second and the third, by `m_phase` of the card's rate.
    std::array<Frame, 4> m_window;
    int m_phase = 0;
    int m_framesPastEnd = 0;
    std::int64_t m_playedFrames = 0;
    float m_gain = 0;
    float m_wantedGain = 1;
    ChannelStatus m_status = ChannelStatus::Paused;
    bool m_started = false;
    bool m_loop = false;
};

SdlSoundDevice::SdlSoundDevice() = default;

SdlSoundDevice::~SdlSoundDevice() {
    free();
}

bool SdlSoundDevice::init() {
    free();
    m_ready = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
    // A card that the system does not list may still play.
    if (m_ready && SDL_GetNumAudioDevices(0) == 0 && !openCard())
        free();
    return m_ready;
}

void SdlSoundDevice::free() {
    closeCard();
    sampleUnloadAll();
    if (std::exchange(m_ready, false))
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

bool SdlSoundDevice::openCard() {
    // A device that was unplugged reads as stopped while m_card still holds its number, so it has
    // to be closed before another opens.
    if (m_card && SDL_GetAudioDeviceStatus(m_card) != SDL_AUDIO_STOPPED)
        return true;
    closeCard();
    SDL_AudioSpec wanted{};
    wanted.freq = kSampleRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = kFramesPerPiece;
    wanted.userdata = this;
    wanted.callback = [](void* device, Uint8* bytes, int size) {
        static_cast<SdlSoundDevice*>(device)->mix({reinterpret_cast<Frame*>(bytes), size / sizeof(Frame)});
    };
    SDL_AudioSpec card{};
    // Only the rate may differ from the request. SDL converts format and channel count itself, so
    // the callback's bytes are pairs of floats and fit Frame.
    m_card = SDL_OpenAudioDevice(nullptr, 0, &wanted, &card, SDL_AUDIO_ALLOW_FREQUENCY_CHANGE);
    if (!m_card) {
        logError("The sound card does not play: %s", SDL_GetError());
        return false;
    }
    m_sampleRate = card.freq;
    // A card opens paused, so m_sampleRate is set before the first mix() reads it.
    SDL_PauseAudioDevice(m_card, 0);
    return true;
}

void SdlSoundDevice::closeCard() {
    // SDL waits here for a running callback to return. Holding m_channelsMutex meanwhile would
    // hang, since mix() takes it.
    if (m_card)
        SDL_CloseAudioDevice(std::exchange(m_card, 0));
}

void SdlSoundDevice::mix(std::span<Frame> piece) {
    // SDL leaves clearing the buffer to the callback, and addTo() adds to what is there.
    std::ranges::fill(piece, Frame());
    {
        const std::lock_guard lock(m_channelsMutex);
        for (const auto& [handle, channel] : m_channels)
            channel->addTo(piece, m_sampleRate);
    }
    limit(piece);
}

// A piece that peaks at 2 is halved as a whole at once. The factor then climbs by 0.02 a piece and
// is back at 1 after 25 quiet ones, about 0.6 s at 1024 frames and 44100 Hz. `loudest` starts at
// 1, so quiet sound is not boosted.
void SdlSoundDevice::limit(std::span<Frame> piece) {
    constexpr float kRecovery = 0.02F;
    float loudest = 1;
    for (const auto& [left, right] : piece)
        loudest = std::max({loudest, std::abs(left), std::abs(right)});
    m_limit = std::min(1 / loudest, m_limit + kRecovery);
    for (auto& [left, right] : piece) {
        left *= m_limit;
        right *= m_limit;
    }
}

int SdlSoundDevice::sampleLoadFile(const std::string& path) {
    Result<std::string> bytes = readFile(pathFromUtf8(path));
    return bytes ? sampleLoadFromMemory(std::move(*bytes)) : -1;
}

int SdlSoundDevice::sampleLoadFromMemory(std::string bytes) {
    auto sample = std::make_shared<const std::string>(std::move(bytes));
    if (!SoundDecoder(sample).isPlayable())
        return -1;
    m_samples[m_nextHandle] = std::move(sample);
    return m_nextHandle++;
}

void SdlSoundDevice::sampleUnload(int sample) {
    const std::lock_guard lock(m_channelsMutex);
    std::erase_if(m_channels, [&](const auto& entry) { return entry.second->sample() == sample; });
    m_samples.erase(sample);
}

void SdlSoundDevice::sampleUnloadAll() {
    const std::lock_guard lock(m_channelsMutex);
    m_channels.clear();
    m_samples.clear();
}

int SdlSoundDevice::samplePlay(int sample) {
    if (!m_samples.contains(sample) || !m_ready || !openCard())
        return -1;
    // Built before the lock is taken, so that the card's thread does not wait while the sound is
    // opened.
    auto channel = std::make_unique<Channel>(sample, m_samples.at(sample));
    if (!channel->isPlayable())
        return -1;
    const std::lock_guard lock(m_channelsMutex);
    m_channels[m_nextHandle] = std::move(channel);
    return m_nextHandle++;
}

// The action runs with the lock held, so it must not call a method that takes m_channelsMutex
// again. An unknown handle is passed over.
template <typename Action>
void SdlSoundDevice::withChannel(int handle, Action action) {
    const std::lock_guard lock(m_channelsMutex);
    if (const auto found = m_channels.find(handle); found != m_channels.end())
        action(*found->second);
}

void SdlSoundDevice::channelSetLoop(int channel, bool loop) {
    withChannel(channel, [&](Channel& found) { found.setLoop(loop); });
}

void SdlSoundDevice::channelStart(int channel) {
    channelPause(channel, false);
}

void SdlSoundDevice::channelSetVolume(int channel, int volume) {
    withChannel(channel, [&](Channel& found) { found.setVolume(volume); });
}

void SdlSoundDevice::channelStop(int channel) {
    const std::lock_guard lock(m_channelsMutex);
    m_channels.erase(channel);
}

void SdlSoundDevice::channelPause(int channel, bool paused) {
    withChannel(channel, [&](Channel& found) { found.setPaused(paused); });
}

// A sound that has played out stays in the map until channelStop() or an unload removes it. An
// unknown handle reads as Stopped too.
SoundDevice::ChannelStatus SdlSoundDevice::channelStatus(int channel) {
    ChannelStatus status = ChannelStatus::Stopped;
    withChannel(channel, [&](const Channel& found) { status = found.status(); });
    return status;
}

int SdlSoundDevice::channelGetPlayPositionMs(int channel) {
    int position = 0;
    withChannel(channel, [&](const Channel& found) { position = found.positionMs(); });
    return position;
}

} // namespace tessarine::viewer
