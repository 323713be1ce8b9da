#pragma once

#include <algorithm>

namespace tessarine {

/// A size, border or offset of an image as a resource index gives it, kept small enough for sums of such lengths not to
/// overflow. The limit is far beyond any real image.
[[nodiscard]] constexpr int clampedImageLength(int length) {
    constexpr int kLongest = 1 << 20;
    return std::clamp(length, -kLongest, kLongest);
}

} // namespace tessarine
