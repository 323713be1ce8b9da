/*
 * Takes Theora frames out of an Ogg file in memory and hands them out at the pace of the time
 * passed in. `Stream` does the reading: `refill` gives bytes to libogg, `nextPage` cuts pages from
 * them, `nextPacket` joins these into packets, and each asks the one before it only when it has
 * run dry. `HCTheoraVideo` keeps the time on top of that and feeds one packet to the decoder
 * whenever a frame is due. At the end of a clip that does not loop the stream is closed, and
 * `play` has to open it again.
 */
#include "viewer/media/video/theora/HCTheoraVideo.h"

#include "viewer/base/Log.h"
#include "viewer/media/video/VideoRoom.h"

#include <algorithm>
#include <cmath>

#include <theora/theoradec.h>

namespace tessarine::viewer {
namespace {

constexpr std::size_t kRefillBytes = 8192;
constexpr int kHeaderPackets = 3;

} // namespace

/// The state of libogg and libtheora for one open file.
class HCTheoraVideo::Stream {
public:
    explicit Stream(std::string_view bytes) : m_bytes(bytes) {
        ogg_sync_init(&m_sync);
        th_info_init(&info);
        th_comment_init(&m_comment);
    }
    // Also runs after headers that could not be read, when the decoder and perhaps the setup are
    // still null; both free functions accept that.
    ~Stream() {
        th_decode_free(decoder);
        th_setup_free(m_setup);
        th_comment_clear(&m_comment);
        th_info_clear(&info);
        ogg_stream_clear(&m_packets);
        ogg_sync_clear(&m_sync);
    }
    Stream(const Stream&) = delete;
    Stream& operator=(const Stream&) = delete;

    bool readHeaders() {
        if (!findTheora())
            return false;
        ogg_packet packet;
        // Counting starts at 1 because `findTheora` has already read the first of the three
        // headers.
        for (int read = 1; read < kHeaderPackets; ++read) {
            if (!nextPacket(packet) || th_decode_headerin(&info, &m_comment, &m_setup, &packet) <= 0)
                return false;
        }
        // The room is asked for before the decoder is allocated. A refusal leaves `decoder` null,
        // and opening fails just as it does with bad headers.
        if (m_room.take(info.frame_width, info.frame_height))
            decoder = th_decode_alloc(&info, m_setup);
        return decoder != nullptr;
    }

    /// Passes over the headers, which come again after a rewind.
    bool nextFramePacket(ogg_packet& packet) {
        while (nextPacket(packet)) {
            if (!th_packet_isheader(&packet))
                return true;
        }
        return false;
    }

    // Drops what libogg has buffered, or the rest of the old round would run into the new one. The
    // stream keeps its serial number and the decoder its setup, so no header has to be decoded
    // again.
    void rewind() {
        m_position = 0;
        ogg_sync_reset(&m_sync);
        ogg_stream_reset(&m_packets);
    }

    th_info info{};
    th_dec_ctx* decoder = nullptr;

private:
    // Hands over the next 8192 bytes at most. Of 20000 bytes the calls take 8192, 8192 and 3616,
    // and the fourth returns false.
    bool refill() {
        const std::string_view next = m_bytes.substr(m_position, kRefillBytes);
        char* buffer = ogg_sync_buffer(&m_sync, kRefillBytes);
        if (!buffer || next.empty())
            return false;
        std::ranges::copy(next, buffer);
        m_position += next.size();
        return ogg_sync_wrote(&m_sync, static_cast<long>(next.size())) == 0;
    }

    bool nextPage(ogg_page& page) {
        // 0 asks for more bytes. A negative result means that bytes were skipped to find the next
        // page, and asking again is enough.
        for (int found = 0; (found = ogg_sync_pageout(&m_sync, &page)) != 1;) {
            if (found == 0 && !refill())
                return false;
        }
        return true;
    }

    bool nextPacket(ogg_packet& packet) {
        for (int found = 0; (found = ogg_stream_packetout(&m_packets, &packet)) != 1;) {
            // A gap in the data is passed over, and the packets after it are still used.
            if (found < 0)
                continue;
            ogg_page page;
            if (!nextPage(page))
                return false;
            // The pages of other streams are refused.
            ogg_stream_pagein(&m_packets, &page);
        }
        return true;
    }

    // Ogg puts the first pages of all its streams before any other page, so the search ends at the
    // first page that is not one. Each candidate gets a fresh packet state with its own serial
    // number, and the state of the one that matches stays for `nextPacket`.
    bool findTheora() {
        for (ogg_page page; nextPage(page) && ogg_page_bos(&page);) {
            ogg_stream_clear(&m_packets);
            ogg_stream_init(&m_packets, ogg_page_serialno(&page));
            ogg_stream_pagein(&m_packets, &page);
            ogg_packet packet;
            if (ogg_stream_packetout(&m_packets, &packet) == 1 &&
                th_decode_headerin(&info, &m_comment, &m_setup, &packet) > 0)
                return true;
        }
        return false;
    }

    VideoRoom m_room;
    std::string_view m_bytes;
    std::size_t m_position = 0;
    ogg_sync_state m_sync{};
    ogg_stream_state m_packets{};
    th_comment m_comment{};
    th_setup_info* m_setup = nullptr;
};

HCTheoraVideo::HCTheoraVideo() = default;

HCTheoraVideo::~HCTheoraVideo() = default;

bool HCTheoraVideo::play(std::string_view bytes, bool loop) {
    m_stream = std::make_unique<Stream>(bytes);
    if (!m_stream->readHeaders()) {
        m_stream.reset();
        return false;
    }
    const th_info& info = m_stream->info;
    // Starting with a whole frame's time saved up makes the first frame due even when `advance` is
    // given 0.
    m_accumulator = m_frameDuration = static_cast<float>(info.fps_denominator) / static_cast<float>(info.fps_numerator);
    m_frameCount = m_rounds = 0;
    m_loop = loop;
    return true;
}

HCTheoraVideo::Advance HCTheoraVideo::advance(float seconds) {
    if (!m_stream)
        return Advance::NotOpen;
    if ((m_accumulator += seconds) < m_frameDuration)
        return Advance::NoFrameDue;
    // At 25 frames a second a frame lasts 0.04 s. With 0.01 s saved up, a step of 0.1 s makes 0.11
    // s: one frame is decoded, 0.03 s stay and 0.04 s are dropped.
    m_accumulator = std::fmod(m_accumulator, m_frameDuration);
    return decodeFrame() ? Advance::NewFrame : Advance::Ended;
}

bool HCTheoraVideo::decodeFrame() {
    ++m_frameCount;
    ogg_packet packet;
    bool found = m_stream->nextFramePacket(packet);
    // Rewinds once per call at most, so a loop without a single frame packet ends instead of
    // searching forever.
    if (!found && m_loop) {
        m_stream->rewind();
        ++m_rounds;
        found = m_stream->nextFramePacket(packet);
    }
    if (!found)
        m_stream.reset();
    else if (th_decode_packetin(m_stream->decoder, &packet, nullptr) == TH_EBADPACKET)
        logMessage("\nHCTheoraVideo::DecodeFrame ERROR theora_decode_packetin");
    // A packet the decoder rejects is logged but still counts as a frame, so that damage in one
    // place does not end the clip.
    return found;
}

// Nothing is copied: the planes point into the decoder's own memory. The chroma shifts come from
// comparing plane sizes, so luma of 640x480 with chroma of 320x240 gives 1 and 1, and equal sizes
// give 0 and 0.
std::optional<YuvFrame> HCTheoraVideo::frame() const {
    th_ycbcr_buffer planes{};
    if (!m_stream || th_decode_ycbcr_out(m_stream->decoder, planes) != 0 || !planes[0].data)
        return std::nullopt;
    const auto plane = [&](int index) { return YuvFrame::Plane{planes[index].data, planes[index].stride}; };
    return YuvFrame{plane(0),
                    plane(1),
                    plane(2),
                    planes[0].width,
                    planes[0].height,
                    static_cast<int>(m_stream->info.pic_x),
                    static_cast<int>(m_stream->info.pic_y),
                    planes[1].width < planes[0].width ? 1 : 0,
                    planes[1].height < planes[0].height ? 1 : 0,
                    static_cast<int>(m_stream->info.pic_width),
                    static_cast<int>(m_stream->info.pic_height)};
}

} // namespace tessarine::viewer
