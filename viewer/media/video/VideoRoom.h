#pragma once

#include <cstdint>

namespace tessarine::viewer {

/// The memory for the pictures of an open video. A few kilobytes can stand for one of gigabytes, so all that are open
/// together have as many pixels as the largest picture: eight films in 4K, or thirty in Full HD.
class VideoRoom {
public:
    VideoRoom() = default;
    ~VideoRoom();
    VideoRoom(const VideoRoom&) = delete;
    VideoRoom& operator=(const VideoRoom&) = delete;

    /// Once for each video. False when the others leave too little.
    [[nodiscard]] bool take(std::int64_t width, std::int64_t height);

private:
    std::int64_t m_pixels = 0;
};

} // namespace tessarine::viewer
