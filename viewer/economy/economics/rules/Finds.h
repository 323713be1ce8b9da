#pragma once

#include "viewer/base/GData.h"
#include "viewer/base/Random.h"
#include "viewer/economy/common/Numbers.h"

#include <functional>

namespace tessarine::viewer::economy {

/// What a win at one skill level may find: up to three items of each list, one for each of its chances.
struct FindTable {
    struct List {
        std::vector<int> items;
        std::array<float, 3> chances{};
    };

    FindTable() = default;
    explicit FindTable(const GData& level);
    /// How often the two lists name the item.
    [[nodiscard]] int mentions(int id) const;

    List collection;
    List inventory;
};

/// An item that each win gives with a chance of its own.
struct Drop {
    int id = -1;
    float chance = 0;
};

/// Leaves out those that cannot drop.
[[nodiscard]] std::vector<Drop> readDrops(const GData& element, std::string_view tag);
[[nodiscard]] bool succeeds(Random& random, float chance);

/// Rolls the finds of one win from one list: first what the open tasks want, then the ordinary tries that are left.
struct FindRoller {
    [[nodiscard]] std::vector<int> roll(FindTable::List list) const;

    Random& random;
    /// On every chance.
    float factor = 1;
    /// The chance that tasks give an item; they give none when this is empty.
    std::function<float(int)> taskChance = {};
    /// Whether an ordinary try must leave an item alone.
    std::function<bool(int)> isReserved = {};
    /// Whether the player can be given an item at all.
    std::function<bool(int)> canGive = {};
};

} // namespace tessarine::viewer::economy
