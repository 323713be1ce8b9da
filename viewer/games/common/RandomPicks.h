#pragma once

#include "viewer/base/Random.h"

#include <algorithm>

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

/// Unless they are all alike, the items never lie as before: a mix that changes nothing would be wasted.
template <typename T>
void mixAnew(std::vector<T>& items, Random& random) {
    const std::vector<T> before = items;
    random.shuffle(items);
    if (items != before)
        return;
    const auto other = std::ranges::find_if(items, [&](const T& each) { return each != items.front(); });
    if (other != items.end())
        std::swap(items.front(), *other);
}

} // namespace tessarine::viewer
