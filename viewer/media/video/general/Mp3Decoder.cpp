/*
 * Turns a list of MP3 frames into interleaved float samples. read() copies from m_decoded, which
 * decodeFrame() refills one MP3 frame at a time, first dropping m_skip samples and then giving out
 * no more than m_left, both counted for each channel. rewind() sets these counters back for
 * another pass.
 */
#include "viewer/media/video/general/Mp3Decoder.h"

#include "viewer/media/video/general/AvLibraries.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// What every decoder adds to the silence of the encoder.
constexpr int kDecoderDelay = 529;

} // namespace

std::unique_ptr<Mp3Decoder> Mp3Decoder::open(Mp3Frames sound) {
    const AvLibraries* av = AvLibraries::get();
    if (!av)
        return nullptr;
    std::unique_ptr<Mp3Decoder> decoder(new Mp3Decoder(*av, std::move(sound)));
    const AVCodec* codec = av->avcodec_find_decoder(AV_CODEC_ID_MP3);
    decoder->m_codec = codec ? av->avcodec_alloc_context3(codec) : nullptr;
    return decoder->m_codec && av->avcodec_open2(decoder->m_codec, codec, nullptr) >= 0 ? std::move(decoder) : nullptr;
}

Mp3Decoder::Mp3Decoder(const AvLibraries& av, Mp3Frames sound)
    : m_av(av), m_sound(std::move(sound)), m_packet(av.av_packet_alloc()), m_frame(av.av_frame_alloc()) {
    rewind();
}

Mp3Decoder::~Mp3Decoder() {
    m_av.av_frame_free(&m_frame);
    m_av.av_packet_free(&m_packet);
    m_av.avcodec_free_context(&m_codec);
}

void Mp3Decoder::rewind() {
    // The constructor calls this before open() has made the codec context.
    if (m_codec)
        m_av.avcodec_flush_buffers(m_codec);
    m_next = 0;
    m_decoded.clear();
    m_read = 0;
    // A delay of 576 makes 1105 samples to drop; without a stated delay nothing is dropped.
    m_skip = m_sound.delay > 0 ? m_sound.delay + kDecoderDelay : 0;
    m_left = m_sound.length();
}

// Returns fewer samples than asked for when decodeFrame() has no more to give.
std::size_t Mp3Decoder::read(std::span<float> samples) {
    std::size_t written = 0;
    while (written < samples.size() && (m_read < m_decoded.size() || decodeFrame())) {
        const std::size_t count = std::min(samples.size() - written, m_decoded.size() - m_read);
        std::copy_n(m_decoded.begin() + static_cast<std::ptrdiff_t>(m_read), count, samples.begin() + written);
        written += count;
        m_read += count;
    }
    return written;
}

bool Mp3Decoder::decodeFrame() {
    m_decoded.clear();
    m_read = 0;
    // Goes on past frames that are dropped whole. With 1152 samples to a frame and 1105 to skip,
    // the first frame yields 47.
    while (m_decoded.empty() && m_left > 0 && m_next < m_sound.frames.size()) {
        const std::string_view frame = m_sound.frames[m_next++];
        if (m_av.av_new_packet(m_packet, static_cast<int>(frame.size())) < 0)
            return false;
        // The frame is copied because FFmpeg needs padding behind the data, which av_new_packet()
        // provides.
        std::ranges::copy(frame, m_packet->data);
        // A damaged frame is as silent as one whose beginning lay before the file.
        const bool decoded = m_av.avcodec_send_packet(m_codec, m_packet) >= 0 &&
                             m_av.avcodec_receive_frame(m_codec, m_frame) >= 0 && m_frame->format == AV_SAMPLE_FMT_FLTP;
        m_av.av_packet_unref(m_packet);
        const std::int64_t skipped = std::min<std::int64_t>(m_skip, m_sound.samplesPerFrame);
        const std::int64_t end = std::min(skipped + m_left, std::int64_t{m_sound.samplesPerFrame});
        m_skip -= skipped;
        m_left -= end - skipped;
        for (std::int64_t i = skipped; i < end; ++i) {
            for (int channel = 0; channel < m_sound.channels; ++channel) {
                // If a frame has fewer channels than the sound, its last one fills the others, so
                // mono is heard on both sides.
                const int given = std::min(channel, m_frame->ch_layout.nb_channels - 1);
                m_decoded.push_back(decoded && i < m_frame->nb_samples
                                        ? reinterpret_cast<float*>(m_frame->extended_data[given])[i]
                                        : 0);
            }
        }
    }
    return !m_decoded.empty();
}

} // namespace tessarine::viewer
