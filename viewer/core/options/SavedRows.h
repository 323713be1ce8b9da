#pragma once

#include <map>
#include <vector>

namespace tessarine::viewer {

/// Where each of these rows stands in a list; -1 for one that is not there. Of rows with the same name, the first is
/// the first there too. Saved games name the rows that they tell of, since an update of the game may have moved them.
template <typename Name>
[[nodiscard]] std::vector<int> placesIn(const std::vector<Name>& list, const std::vector<Name>& rows) {
    std::map<Name, std::vector<int>> places;
    for (auto place = static_cast<int>(list.size()); place-- > 0;)
        places[list[static_cast<std::size_t>(place)]].push_back(place);
    std::vector<int> found;
    found.reserve(rows.size());
    for (const Name& row : rows) {
        std::vector<int>& left = places[row];
        found.push_back(left.empty() ? -1 : left.back());
        if (!left.empty())
            left.pop_back();
    }
    return found;
}

} // namespace tessarine::viewer
