#pragma once

#include <bit>
#include <cstdint>
#include <string_view>
#include <utility>
#include <vector>

namespace tessarine::viewer {

/// Knows where each name stands in a long list that mostly grows at its end.
///
/// The table is made only when the list has been searched several times, so a list that is read once, or loses an
/// entry between any two searches, costs no more than walking it. It is one array of positions and copies no name.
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
        makeRoomFor(size);
        for (; m_known < size; ++m_known) {
            const std::string_view added = nameAt(m_known);
            const std::uint32_t hash = hashOf(added);
            Slot& slot = slotOf(hash, [&](std::size_t at) { return nameAt(at) == added; });
            if (slot.count++ == 0)
                slot = {hash, static_cast<std::uint32_t>(m_known), 1};
        }
        const Slot& slot = slotOf(hashOf(name), [&](std::size_t at) { return nameAt(at) == name; });
        return slot.count > 0 ? Range{slot.first, slot.count} : Range{size, 0};
    }

private:
    static constexpr int kSearchesWithoutTable = 16;

    /// Free while its count is 0.
    struct Slot {
        std::uint32_t hash = 0;
        std::uint32_t first = 0;
        std::uint32_t count = 0;
    };

    [[nodiscard]] static std::uint32_t hashOf(std::string_view name) {
        return static_cast<std::uint32_t>(std::hash<std::string_view>()(name));
    }

    /// The slot of a name, or the free one that it would take.
    template <typename HasName>
    [[nodiscard]] Slot& slotOf(std::uint32_t hash, HasName hasName) {
        for (std::size_t at = hash;; ++at) {
            Slot& slot = m_slots[at & (m_slots.size() - 1)];
            if (slot.count == 0 || (slot.hash == hash && hasName(slot.first)))
                return slot;
        }
    }

    /// More than half of the slots stay free, so that a search ends soon.
    void makeRoomFor(std::size_t names) {
        if (m_slots.size() > 2 * names)
            return;
        for (const Slot& slot : std::exchange(m_slots, std::vector<Slot>(std::bit_ceil(2 * names + 1)))) {
            if (slot.count > 0)
                slotOf(slot.hash, [](std::size_t) { return false; }) = slot;
        }
    }

    /// Their number is a power of two.
    std::vector<Slot> m_slots;
    std::size_t m_known = 0;
    int m_searches = 0;
};

} // namespace tessarine::viewer
