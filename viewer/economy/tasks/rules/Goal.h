#pragma once

#include "viewer/base/GData.h"
#include "viewer/core/services/ServiceInterfaces.h"
#include "viewer/economy/common/Numbers.h"

#include <optional>

namespace tessarine::viewer::economy {

/// One thing that a task asks for.
struct Goal {
    /// Saved games hold its number.
    enum class Kind { Item, Collection, UseItem, Anomaly, Monster, Location, Stars, Option };

    /// The first attribute that is set decides the kind. Nothing for an element that asks for nothing.
    [[nodiscard]] static std::optional<Goal> read(const GData& element);

    void reset();
    /// At 0 it is done.
    void countDown(int amount);
    /// Whether `remaining` belongs in the saved game.
    [[nodiscard]] bool keepsCount() const {
        return kind == Kind::Anomaly || kind == Kind::Stars || (kind == Kind::Item && remaining > total);
    }
    [[nodiscard]] bool isAboutItem() const { return kind == Kind::Item || kind == Kind::UseItem; }
    [[nodiscard]] bool countsAt(int location) const;

    Kind kind = Kind::Item;
    /// The item, the collection's name, the anomaly (-1 is any) or the location.
    int target = kNoId;
    /// What the designer asks for. Of an option: the value to reach.
    int total = 1;
    /// What is left to do. Of an item: how many to hold.
    int remaining = 1;
    bool done = false;

    /// The monsters of which any will do, or the locations at which an anomaly counts.
    std::vector<int> places = {};

    std::vector<int> extraItems = {};
    /// The right answer when guess-who asks for the item.
    int owner = -1;
    Price price = {};

    /// Whether the task comes back whenever the collection is complete.
    bool repeats = false;
    /// Whether the task brings its anomaly along.
    bool placesAnomaly = false;
    bool banishingCounts = false;

    std::string optionKey = {};
    bool zeroesOption = false;
    int optionText = kNoId;
    StateTarget onSearch = {};
};

} // namespace tessarine::viewer::economy
