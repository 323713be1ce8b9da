#pragma once

#include <cstdint>

namespace tessarine {

// A few kilobytes can stand for a picture of gigabytes. No program reads one that a game could not show.

/// No graphics card takes a texture with a longer side.
inline constexpr int kLongestPictureSide = 16384;
inline constexpr std::int64_t kMostPicturePixels = std::int64_t{8192} * 8192;

[[nodiscard]] constexpr bool isPictureTooLarge(int width, int height) {
    return width > kLongestPictureSide || height > kLongestPictureSide ||
           std::int64_t{width} * height > kMostPicturePixels;
}

} // namespace tessarine
