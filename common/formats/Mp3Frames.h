#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace tessarine {

/// The pieces of an MP3 file, found by their own headers. Only these tell how long a sound of variable bitrate is when
/// its file has no index.
struct Mp3Frames {
    /// Without the index and other data around the sound.
    std::vector<std::string_view> frames;
    /// Where the first of them begins, or the index before it.
    std::size_t start = 0;
    int sampleRate = 0;
    int channels = 0;
    int samplesPerFrame = 0;
    /// The silence that the encoder has put before and after the sound, as far as the file tells.
    int delay = 0;
    int padding = 0;

    /// Samples of one channel.
    [[nodiscard]] std::int64_t length() const;
};

/// Without any frame when `bytes` are no MP3.
[[nodiscard]] Mp3Frames mp3FramesOf(std::string_view bytes);

} // namespace tessarine
