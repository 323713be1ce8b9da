#include "viewer/platform/sound/SoundDecoder.h"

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
        return position = origin + std::clamp(offset, -origin, size(decoder) - origin);
    };
    memory.read = [](void* target, sf_count_t count, void* decoder) {
        sf_count_t& position = self(decoder)->m_position;
        const auto copied = self(decoder)->m_bytes->copy(static_cast<char*>(target), count, position);
        position += static_cast<sf_count_t>(copied);
        return static_cast<sf_count_t>(copied);
    };
    m_file = sf_open_virtual(&memory, SFM_READ, &m_info, this);
}

bool SoundDecoder::isPlayable() const {
    return m_file && m_info.samplerate > 0 && m_info.frames > 0 && (m_info.channels == 1 || m_info.channels == 2);
}

std::size_t SoundDecoder::read(std::span<std::int16_t> samples) {
    // Lossy formats overshoot full scale, which the library's own conversion to integers wraps into a crack.
    std::vector<float> decoded(samples.size());
    const sf_count_t count = sf_read_float(m_file, decoded.data(), static_cast<sf_count_t>(decoded.size()));
    decoded.resize(std::max<sf_count_t>(count, 0));
    std::ranges::transform(decoded, samples.begin(), [](float value) {
        const float limited = std::isnan(value) ? 0 : std::clamp(value, -1.0f, 1.0f);
        return static_cast<std::int16_t>(limited * std::numeric_limits<std::int16_t>::max());
    });
    return decoded.size();
}

void SoundDecoder::rewind() {
    sf_seek(m_file, 0, SF_SEEK_SET);
}

} // namespace tessarine::viewer
