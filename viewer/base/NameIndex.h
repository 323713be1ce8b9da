#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

namespace tessarine::viewer {

/// Knows where each name stands in a long list that mostly grows at its end.
///
/// The table is made only when the list has been searched several times, so a list that is read once, or loses an
/// entry between any two searches, costs no more than walking it.
class NameIndex {
public:
    /// Where a search begins, and how many entries it can find at most.
    struct Range {
        std::size_t first = 0;
        std::size_t count = 0;
    };

    /// `nameAt` gives the name of each of the list's `size` entries.
    template <typename NameAt>
    [[nodiscard]] Range find(std::string_view name, std::size_t size, NameAt nameAt) {
        if (m_searches < kSearchesWithoutTable) {
            ++m_searches;
            return {0, size};
        }
        for (; m_known < size; ++m_known)
            ++m_ranges.try_emplace(nameAt(m_known), Range{m_known, 0}).first->second.count;
        const auto found = m_ranges.find(name);
        return found != m_ranges.end() ? found->second : Range{size, 0};
    }

private:
    static constexpr int kSearchesWithoutTable = 16;

    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };

    std::unordered_map<std::string, Range, Hash, std::equal_to<>> m_ranges;
    std::size_t m_known = 0;
    int m_searches = 0;
};

} // namespace tessarine::viewer
