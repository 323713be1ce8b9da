#pragma once

#include "common/formats/StereoMix.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>

#include <sndfile.h>

namespace tessarine::viewer {

class Mp3Decoder;

/// Decodes a sound file in memory piece by piece, so that long music starts at once and stays compressed.
class SoundDecoder {
public:
    explicit SoundDecoder(std::shared_ptr<const std::string> bytes);
    ~SoundDecoder();
    SoundDecoder(const SoundDecoder&) = delete;
    SoundDecoder& operator=(const SoundDecoder&) = delete;

    /// Whether this is a sound in a known format.
    [[nodiscard]] bool isPlayable() const;
    /// One or two: a sound for more speakers is mixed down.
    [[nodiscard]] int channels() const { return m_mix ? 2 : m_info.channels; }
    [[nodiscard]] int sampleRate() const { return m_info.samplerate; }
    [[nodiscard]] std::int64_t frames() const { return m_info.frames; }

    /// Fills `samples`, channels interleaved, and tells how many it wrote: fewer only at the end.
    std::size_t read(std::span<std::int16_t> samples);
    void rewind();

private:
    void open();
    void openMp3();
    /// As the file has them. Tells how many it wrote.
    std::size_t readChannels(std::span<float> samples);

    std::shared_ptr<const std::string> m_bytes;
    sf_count_t m_position = 0;
    SF_INFO m_info{};
    SNDFILE* m_file = nullptr;
    std::unique_ptr<Mp3Decoder> m_mp3;
    std::optional<StereoMix> m_mix;
};

} // namespace tessarine::viewer
