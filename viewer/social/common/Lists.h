#pragma once

#include "viewer/base/GData.h"
#include "viewer/base/Random.h"

#include <algorithm>
#include <functional>

namespace tessarine::viewer::social {

/// The entry at a table's cell index, or null.
template <typename List>
[[nodiscard]] auto* entryAt(List& list, int index) {
    return index >= 0 && index < std::ssize(list) ? &list[static_cast<std::size_t>(index)] : nullptr;
}

/// The order of every ranking here: of two equals the later comes first.
template <typename Entry, typename Key>
void sortHighestAndLatestFirst(std::vector<Entry>& entries, Key key) {
    std::ranges::reverse(entries);
    std::ranges::stable_sort(entries, std::ranges::greater(), key);
}

/// So many different people at random, or all of them when there are no more.
[[nodiscard]] inline GDataGroup drawSome(GDataGroup people, std::int64_t count, Random& random) {
    const auto size = static_cast<int>(people.size());
    const auto drawn = static_cast<int>(std::clamp<std::int64_t>(count, 0, size));
    for (int i = 0; i < drawn; ++i)
        std::iter_swap(people.begin() + i, people.begin() + i + random.below(size - i));
    people.resize(static_cast<std::size_t>(drawn));
    return people;
}

/// What a row calls a friend.
[[nodiscard]] inline std::string shortNameOf(const GData& person) {
    return person.getStr("first_name", person.getStr("name", "name"));
}

} // namespace tessarine::viewer::social
