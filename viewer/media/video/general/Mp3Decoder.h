#pragma once

#include "common/formats/Mp3Frames.h"

#include <memory>
#include <span>

struct AVCodecContext;
struct AVFrame;
struct AVPacket;

namespace tessarine::viewer {

class AvLibraries;

/// Decodes an MP3 in memory frame by frame, so that it ends where its last frame does.
class Mp3Decoder {
public:
    /// `sound` looks into bytes that outlive the decoder. Null without the FFmpeg libraries.
    [[nodiscard]] static std::unique_ptr<Mp3Decoder> open(Mp3Frames sound);
    ~Mp3Decoder();
    Mp3Decoder(const Mp3Decoder&) = delete;
    Mp3Decoder& operator=(const Mp3Decoder&) = delete;

    [[nodiscard]] const Mp3Frames& sound() const { return m_sound; }
    /// Fills `samples`, channels interleaved, and tells how many it wrote: fewer only at the end.
    std::size_t read(std::span<float> samples);
    void rewind();

private:
    Mp3Decoder(const AvLibraries& av, Mp3Frames sound);
    /// Leaves its samples in `m_decoded`. False at the end.
    bool decodeFrame();

    const AvLibraries& m_av;
    Mp3Frames m_sound;
    AVCodecContext* m_codec = nullptr;
    AVPacket* m_packet;
    AVFrame* m_frame;
    std::size_t m_next = 0;
    std::vector<float> m_decoded;
    /// How many samples of those have been read.
    std::size_t m_read = 0;
    /// Samples of one channel that are to be dropped at the start, and those left until the end.
    std::int64_t m_skip = 0;
    std::int64_t m_left = 0;
};

} // namespace tessarine::viewer
