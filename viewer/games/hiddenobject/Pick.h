#pragma once

#include "viewer/games/common/RandomPicks.h"

#include <vector>

namespace tessarine::viewer::hidden {

/// Any one of some objects; null when there is none.
template <typename T>
[[nodiscard]] T* pickOne(const std::vector<T*>& objects, Random& random) {
    return objects.empty() ? nullptr : pickRandom(objects, random);
}

/// That many different ones, or all, in the order in which they were drawn.
template <typename Picked, typename T>
[[nodiscard]] std::vector<Picked> pickSome(std::vector<T*> objects, int count, Random& random) {
    std::vector<Picked> picked;
    while (std::ssize(picked) < count && !objects.empty())
        picked.emplace_back(takeRandom(objects, random));
    return picked;
}

} // namespace tessarine::viewer::hidden
