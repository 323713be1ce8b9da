#pragma once

#include <cstdint>

namespace tessarine {

/// No file beyond this size is read as a whole. One that is all gaps takes no room on the disk, and yet all memory.
/// A QByteArray could hold little more.
inline constexpr std::int64_t kLargestFile = 2'000'000'000;

} // namespace tessarine
