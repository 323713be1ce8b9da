#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>
#include <vector>

namespace tessarine::viewer::match3 {

/// Scores and hit points stop at the ends of an int rather than wrap round.
[[nodiscard]] constexpr int saturated(std::int64_t value) {
    return static_cast<int>(
        std::clamp<std::int64_t>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

/// Adds `points`, that many times.
constexpr void addPoints(int& total, int points, int times = 1) {
    total = saturated(total + std::int64_t{points} * times);
}

/// The last entry of a list serves every larger position; an empty list gives 0.
[[nodiscard]] inline int pointsAt(const std::vector<int>& list, int position) {
    return list.empty() ? 0 : list[std::clamp(position, 0, static_cast<int>(list.size()) - 1)];
}

} // namespace tessarine::viewer::match3
