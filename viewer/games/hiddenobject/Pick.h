#pragma once

#include "viewer/base/Random.h"

#include <vector>

namespace tessarine::viewer::hidden {

/// Any one of some objects; null when there is none.
template <typename T>
[[nodiscard]] T* pickOne(const std::vector<T*>& objects, Random& random) {
    return objects.empty() ? nullptr
                           : objects[static_cast<std::size_t>(random.below(static_cast<int>(objects.size())))];
}

/// That many different ones, or all, in the order in which they were drawn.
template <typename Picked, typename T>
[[nodiscard]] std::vector<Picked> pickSome(std::vector<T*> objects, int count, Random& random) {
    std::vector<Picked> picked;
    while (std::ssize(picked) < count && !objects.empty()) {
        T*& drawn = objects[static_cast<std::size_t>(random.below(static_cast<int>(objects.size())))];
        picked.emplace_back(drawn);
        drawn = objects.back();
        objects.pop_back();
    }
    return picked;
}

} // namespace tessarine::viewer::hidden
