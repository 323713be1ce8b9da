#pragma once

#include "viewer/base/Math.h"

#include <algorithm>
#include <cstdint>
#include <vector>

namespace tessarine::viewer::match3 {

/// Adds `points`, that many times.
constexpr void addPoints(int& total, int points, int times = 1) {
    total = saturated(total + std::int64_t{points} * times);
}

/// The last entry of a list serves every larger position; an empty list gives 0.
[[nodiscard]] inline int pointsAt(const std::vector<int>& list, int position) {
    return list.empty() ? 0 : list[std::clamp(position, 0, static_cast<int>(list.size()) - 1)];
}

} // namespace tessarine::viewer::match3
