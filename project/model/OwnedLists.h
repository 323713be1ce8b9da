#pragma once

// Positions in lists that own their elements.

#include <algorithm>
#include <memory>
#include <vector>

namespace tessarine::level {

/// -1 for what is not in the list.
template <typename T>
[[nodiscard]] int indexOfOwned(const std::vector<std::unique_ptr<T>>& list, const T* element) {
    const auto found = std::ranges::find_if(list, [&](const auto& owned) { return owned.get() == element; });
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

/// Null outside the list.
template <typename T>
[[nodiscard]] T* ownedAt(const std::vector<std::unique_ptr<T>>& list, int index) {
    return index >= 0 && index < std::ssize(list) ? list[index].get() : nullptr;
}

/// Where an element goes that is to be inserted at `index`: an index outside the list appends.
template <typename List>
[[nodiscard]] auto insertionPoint(List& list, int index) {
    return index >= 0 && index < std::ssize(list) ? list.begin() + index : list.end();
}

template <typename T>
T& insertOwned(std::vector<std::unique_ptr<T>>& list, int index, std::unique_ptr<T> element) {
    return **list.insert(insertionPoint(list, index), std::move(element));
}

template <typename T>
[[nodiscard]] std::unique_ptr<T> takeOwned(std::vector<std::unique_ptr<T>>& list, int index) {
    std::unique_ptr<T> taken = std::move(list[index]);
    list.erase(list.begin() + index);
    return taken;
}

} // namespace tessarine::level
