/*
 * Splits the bytes of an MP3 file into layer 3 frames and notes the silence that an index frame
 * tells of. The search begins behind a leading ID3 tag and goes from frame to frame by the size
 * worked out from each header; where no frame is accepted it moves on by one byte. An index frame
 * is not kept as sound. The kept frames are views into the caller's bytes, which must outlive the
 * result.
 */
#include "common/formats/Mp3Frames.h"

#include <algorithm>
#include <array>

namespace tessarine {
namespace {

constexpr std::size_t kHeaderSize = 4;
/// Before the first frame there may be this much that is none, after any tag.
constexpr std::size_t kLongestLeadIn = 4096;

struct Header {
    std::size_t size = 0;
    int sampleRate = 0;
    int channels = 0;
    int samples = 0;
    /// Where an index begins, if the frame holds one.
    std::size_t indexOffset = 0;
};

// A position past the end reads as 0, so headerAt may look right at the end of the bytes and finds
// no frame there.
unsigned byteAt(std::string_view bytes, std::size_t position) {
    return position < bytes.size() ? static_cast<unsigned char>(bytes[position]) : 0;
}

/// Without a size when no layer 3 frame begins there.
Header headerAt(std::string_view bytes, std::size_t position) {
    constexpr std::array kFullRates{44100, 48000, 32000};
    constexpr std::array kFullKilobits{0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320};
    constexpr std::array kHalfKilobits{0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160};
    const unsigned second = byteAt(bytes, position + 1);
    const unsigned third = byteAt(bytes, position + 2);
    const unsigned version = second >> 3 & 3;
    const unsigned rate = third >> 2 & 3;
    const unsigned bitrate = third >> 4;
    const bool isLayer3 = byteAt(bytes, position) == 0xFF && second >> 5 == 7 && (second >> 1 & 3) == 1;
    // Version 1, rate 3 and the bitrates 0 and 15 give no size to compute with; rate 3 and bitrate
    // 15 would also lie outside the tables.
    if (!isLayer3 || version == 1 || rate == kFullRates.size() || bitrate == 0 || bitrate == kFullKilobits.size())
        return {};
    const bool isFull = version == 3;
    const bool isMono = byteAt(bytes, position + 3) >> 6 == 3;
    Header header{.sampleRate = kFullRates[rate] >> (isFull         ? 0
                                                     : version == 2 ? 1
                                                                    : 2),
                  .channels = isMono ? 1 : 2,
                  .samples = isFull ? 1152 : 576};
    const int bitsPerSecond = 1000 * (isFull ? kFullKilobits : kHalfKilobits)[bitrate];
    // A full frame of 128 kbit/s at 44100 Hz takes 144 * 128000 / 44100 = 417 bytes, rounded down,
    // and 418 with its padding bit set.
    header.size = static_cast<std::size_t>(header.samples / 8 * bitsPerSecond / header.sampleRate) + (third >> 1 & 1);
    // The side information after the header has one of these lengths, so a full stereo frame has
    // its index at 4 + 32 = 36.
    header.indexOffset = kHeaderSize + (isFull ? (isMono ? 17 : 32) : (isMono ? 9 : 17));
    return header;
}

std::size_t endOfTag(std::string_view bytes) {
    constexpr std::size_t kTagHeader = 10;
    if (!bytes.starts_with("ID3"))
        return 0;
    std::size_t size = 0;
    // Four bytes of seven bits each, highest first: 0, 0, 2, 1 give 2 * 128 + 1 = 257, and the tag
    // ends at 267.
    for (std::size_t i = 6; i < kTagHeader; ++i)
        size = size << 7 | (byteAt(bytes, i) & 0x7F);
    return kTagHeader + size;
}

/// Whether the frame only describes the others.
bool readIndex(std::string_view frame, std::size_t offset, Mp3Frames& found) {
    constexpr std::size_t kVbriOffset = 36;
    const std::string_view name = frame.substr(std::min(offset, frame.size()), kHeaderSize);
    if (name != "Xing" && name != "Info")
        return frame.substr(std::min(kVbriOffset, frame.size())).starts_with("VBRI");
    // Its parts are there when their flags are; the encoder's data follow them.
    const unsigned flags = byteAt(frame, offset + 7);
    // With all four flags set the parts take 4 + 4 + 100 + 4 bytes, so an index at 36 has these
    // data at 36 + 8 + 112 = 156.
    const std::size_t encoder =
        offset + 8 + (flags & 1 ? 4 : 0) + (flags & 2 ? 4 : 0) + (flags & 4 ? 100 : 0) + (flags & 8 ? 4 : 0);
    if (encoder + 24 <= frame.size() && frame[encoder] != 0) {
        // Delay and padding have 12 bits each and share the middle byte: 0x24, 0x04, 0x80 give a
        // delay of 0x240 = 576 and a padding of 0x480 = 1152.
        const unsigned middle = byteAt(frame, encoder + 22);
        found.delay = static_cast<int>(byteAt(frame, encoder + 21) << 4 | middle >> 4);
        found.padding = static_cast<int>((middle & 15) << 8 | byteAt(frame, encoder + 23));
    }
    return true;
}

} // namespace

std::int64_t Mp3Frames::length() const {
    const std::int64_t samples = std::int64_t{samplesPerFrame} * static_cast<std::int64_t>(frames.size());
    return std::max<std::int64_t>(samples - delay - padding, 0);
}

Mp3Frames mp3FramesOf(std::string_view bytes) {
    Mp3Frames found;
    std::size_t position = endOfTag(bytes);
    const std::size_t latestStart = position + kLongestLeadIn;
    while (position + kHeaderSize <= bytes.size()) {
        const Header header = headerAt(bytes, position);
        const std::size_t end = position + header.size;
        const bool fits = found.frames.empty() || (header.sampleRate == found.sampleRate);
        // Any two bytes can look like a header; another must follow the first.
        const bool isFrame = header.size > 0 && fits && end <= bytes.size() &&
                             (!found.frames.empty() || end == bytes.size() || headerAt(bytes, end).size > 0);
        if (!isFrame) {
            // The limit holds only until a first sound frame is kept. After that, bytes between
            // frames are skipped however many they are.
            if (found.frames.empty() && position > latestStart)
                break;
            ++position;
            continue;
        }
        const std::string_view frame = bytes.substr(position, header.size);
        if (found.start == 0)
            found.start = position;
        position = end;
        if (found.frames.empty() && readIndex(frame, header.indexOffset, found))
            continue;
        if (found.frames.empty()) {
            found.sampleRate = header.sampleRate;
            found.channels = header.channels;
            found.samplesPerFrame = header.samples;
        }
        found.frames.push_back(frame);
    }
    return found;
}

} // namespace tessarine
