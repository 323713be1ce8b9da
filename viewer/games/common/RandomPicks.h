#pragma once

#include "viewer/base/Random.h"

namespace tessarine::viewer {

/// The list must not be empty.
template <typename T>
[[nodiscard]] const T& pickRandom(const std::vector<T>& items, Random& random) {
    return items[random.below(static_cast<int>(items.size()))];
}

/// Takes an item out of a list that is not empty; the last one moves into its place.
template <typename T>
T takeRandom(std::vector<T>& items, Random& random) {
    std::swap(items[random.below(static_cast<int>(items.size()))], items.back());
    T taken = std::move(items.back());
    items.pop_back();
    return taken;
}

} // namespace tessarine::viewer
