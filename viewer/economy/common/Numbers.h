#pragma once

#include "viewer/base/Math.h"
#include "viewer/base/Random.h"

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <limits>
#include <string_view>

// Amounts come from saved games and scene files, so every sum and product stops at the end of its range.

namespace tessarine::viewer::economy {

inline constexpr int kMostInt = std::numeric_limits<int>::max();
/// Some ten thousand years in milliseconds. Times are kept within this, so that a few can be added or scaled safely.
inline constexpr std::int64_t kLongestTime = std::int64_t{1} << 48;

[[nodiscard]] constexpr int plus(std::int64_t one, std::int64_t other) {
    return saturated(one + other);
}

[[nodiscard]] constexpr int minus(std::int64_t one, std::int64_t other) {
    return saturated(one - other);
}

[[nodiscard]] constexpr int times(int one, int other) {
    return saturated(std::int64_t{one} * other);
}

[[nodiscard]] constexpr std::int64_t boundedTime(std::int64_t time) {
    return std::clamp(time, -kLongestTime, kLongestTime);
}

/// The whole part of a product in single precision. A factor of 1 is exact for every amount.
[[nodiscard]] inline int scaled(float factor, int amount) {
    return factor == 1 ? amount : truncateToInt(factor * static_cast<float>(amount));
}

/// Extras are shown and paid as round numbers.
[[nodiscard]] constexpr int raisedToFives(int value) {
    constexpr int kStep = 5;
    return plus(value, (kStep - value % kStep) % kStep);
}

/// The scale on which analytics get amounts and times: 24 steps for each factor of e, and 0 below 1.
[[nodiscard]] inline int logScale(std::int64_t value) {
    constexpr float kSteps = 24;
    return value < 1 ? 0 : truncateToInt(kSteps * std::log(static_cast<float>(value)));
}

/// The element of a list at an index that may be anything; null outside the list.
template <typename List>
[[nodiscard]] auto* elementAt(List& list, std::int64_t index) {
    return index >= 0 && index < std::ssize(list) ? &list[static_cast<std::size_t>(index)] : nullptr;
}

/// The same as a value, with a fallback.
template <typename List>
[[nodiscard]] auto valueAt(const List& list, std::int64_t index, typename List::value_type fallback) {
    const auto* element = elementAt(list, index);
    return element ? *element : fallback;
}

template <typename List>
[[nodiscard]] int countOf(const List& list) {
    return static_cast<int>(std::size(list));
}

template <typename List, typename Value>
[[nodiscard]] bool contains(const List& list, const Value& value) {
    return std::ranges::find(list, value) != list.end();
}

/// Where a value first stands; -1 when nowhere.
template <typename List, typename Value, typename Projection = std::identity>
[[nodiscard]] int positionOf(const List& list, const Value& value, Projection projection = {}) {
    const auto found = std::ranges::find(list, value, projection);
    return found != list.end() ? static_cast<int>(found - list.begin()) : -1;
}

/// A random element; the fallback of an empty list.
template <typename List>
[[nodiscard]] auto pick(Random& random, const List& list, typename List::value_type fallback) {
    return list.empty() ? fallback : valueAt(list, random.below(countOf(list)), fallback);
}

/// Each value once, in the order of first appearance.
[[nodiscard]] inline std::vector<int> distinct(const std::vector<int>& values) {
    std::vector<int> once;
    std::ranges::copy_if(values, std::back_inserter(once), [&](int value) { return !contains(once, value); });
    return once;
}

/// An amount of each of the two currencies.
struct Price {
    int res1 = 0;
    int res2 = 0;

    friend bool operator==(Price, Price) = default;
    friend Price operator+(Price one, Price other) { return {plus(one.res1, other.res1), plus(one.res2, other.res2)}; }
    friend Price operator*(Price price, int units) { return {times(price.res1, units), times(price.res2, units)}; }

    /// Where there is room for one number only, the second currency goes first.
    [[nodiscard]] bool isInRes2() const { return res2 > 0; }
    [[nodiscard]] int shown() const { return isInRes2() ? res2 : res1; }
    [[nodiscard]] bool covers(Price price) const { return res1 >= price.res1 && res2 >= price.res2; }
};

} // namespace tessarine::viewer::economy
