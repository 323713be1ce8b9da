/*
 * Reads a sound from bytes in memory through libsndfile, or through Mp3Decoder where libsndfile
 * cannot open the data or its length for an MP3 is too far off. The constructor makes that choice
 * once, and m_info then describes the decoder in use. Each read() decodes to floats in the file's
 * own channels, mixes more than two down to stereo and ends in 16-bit integers. isPlayable() must
 * hold before read() or rewind() is called.
 */
#include "viewer/platform/sound/SoundDecoder.h"

#include "viewer/media/video/general/Mp3Decoder.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <vector>

namespace tessarine::viewer {

SoundDecoder::SoundDecoder(std::shared_ptr<const std::string> bytes) : m_bytes(std::move(bytes)) {
    open();
}

SoundDecoder::~SoundDecoder() {
    if (m_file)
        sf_close(m_file);
}

void SoundDecoder::open() {
    static constexpr auto self = [](void* decoder) { return static_cast<SoundDecoder*>(decoder); };
    static constexpr auto size = [](void* decoder) { return static_cast<sf_count_t>(self(decoder)->m_bytes->size()); };
    SF_VIRTUAL_IO memory{};
    memory.get_filelen = size;
    memory.tell = [](void* decoder) { return self(decoder)->m_position; };
    memory.seek = [](sf_count_t offset, int whence, void* decoder) {
        sf_count_t& position = self(decoder)->m_position;
        const sf_count_t origin = whence == SF_SEEK_SET ? 0 : whence == SF_SEEK_CUR ? position : size(decoder);
        // Keeps the position between 0 and the size, since copy() in the read callback throws
        // beyond the end: at 900 of 1000 bytes, a step of 200 ends at 1000.
        return position = origin + std::clamp(offset, -origin, size(decoder) - origin);
    };
    memory.read = [](void* target, sf_count_t count, void* decoder) {
        sf_count_t& position = self(decoder)->m_position;
        const auto copied = self(decoder)->m_bytes->copy(static_cast<char*>(target), count, position);
        position += static_cast<sf_count_t>(copied);
        return static_cast<sf_count_t>(copied);
    };
    m_file = sf_open_virtual(&memory, SFM_READ, &m_info, this);
    const int container = m_info.format & SF_FORMAT_TYPEMASK;
    if (!m_file || container == SF_FORMAT_MPEG)
        openMp3();
    // Has to follow openMp3(), which may change the channel count. Vorbis lists the speakers in
    // another order than WAVE.
    if (m_info.channels > 2)
        m_mix.emplace(m_info.channels, container == SF_FORMAT_OGG ? StereoMix::Order::Vorbis : StereoMix::Order::Wave);
}

void SoundDecoder::openMp3() {
    // libsndfile may lack MP3. Where it has it, it guesses the length of a file without an index, and stops there.
    Mp3Frames sound = mp3FramesOf(*m_bytes);
    // At 1152 samples a frame, the two lengths may differ by 4608 before libsndfile's is given up.
    const std::int64_t tolerance = 4 * std::int64_t{sound.samplesPerFrame};
    if (sound.frames.empty() || (m_file && std::abs(sound.length() - m_info.frames) <= tolerance))
        return;
    m_mp3 = Mp3Decoder::open(std::move(sound));
    if (!m_mp3)
        return;
    m_info.frames = m_mp3->sound().length();
    m_info.samplerate = m_mp3->sound().sampleRate;
    m_info.channels = m_mp3->sound().channels;
}

bool SoundDecoder::isPlayable() const {
    return (m_file || m_mp3) && m_info.samplerate > 0 && m_info.frames > 0 && m_info.channels > 0;
}

std::size_t SoundDecoder::readChannels(std::span<float> samples) {
    if (m_mp3)
        return m_mp3->read(samples);
    // The library counts single values here, so the size must be a multiple of the channel count,
    // as read() makes it. A negative result would turn into a huge size.
    return std::max<sf_count_t>(sf_read_float(m_file, samples.data(), static_cast<sf_count_t>(samples.size())), 0);
}

// Sizes count values, not frames: room for 2048 stereo values asks a six-channel file for 6144,
// which the mix brings back to 2048.
std::size_t SoundDecoder::read(std::span<std::int16_t> samples) {
    // Lossy formats overshoot full scale, which the library's own conversion to integers wraps into a crack.
    std::vector<float> decoded(samples.size() / channels() * m_info.channels);
    decoded.resize(readChannels(decoded));
    if (m_mix) {
        std::vector<float> stereo;
        for (std::size_t i = 0; i + m_info.channels <= decoded.size(); i += m_info.channels) {
            const auto mixed = (*m_mix)(&decoded[i]);
            stereo.insert(stereo.end(), mixed.begin(), mixed.end());
        }
        decoded = std::move(stereo);
    }
    std::ranges::transform(decoded, samples.begin(), [](float value) {
        // clamp() lets NaN through, and converting NaN to an integer is undefined.
        const float limited = std::isnan(value) ? 0 : std::clamp(value, -1.0f, 1.0f);
        return static_cast<std::int16_t>(limited * std::numeric_limits<std::int16_t>::max());
    });
    return decoded.size();
}

void SoundDecoder::rewind() {
    if (m_mp3)
        m_mp3->rewind();
    else
        sf_seek(m_file, 0, SF_SEEK_SET);
}

} // namespace tessarine::viewer
