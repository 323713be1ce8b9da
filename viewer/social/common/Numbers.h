#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

namespace tessarine::viewer::social {

/// The nearest `int`. Sums of served or saved numbers are made in 64 bits and brought back through this.
[[nodiscard]] constexpr int clampToInt(std::int64_t value) {
    return static_cast<int>(
        std::clamp<std::int64_t>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

[[nodiscard]] constexpr int addClamped(int one, int other) {
    return clampToInt(std::int64_t{one} + other);
}

/// How analytics events carry an amount that can grow large: 24 times its logarithm, and 0 for one that is not
/// positive.
[[nodiscard]] inline int logScaled(float amount) {
    constexpr float kSteps = 24;
    return amount > 0 ? static_cast<int>(static_cast<float>(std::log(double{amount})) * kSteps) : 0;
}

} // namespace tessarine::viewer::social
