#pragma once

#include "viewer/economy/economics/rules/Collections.h"
#include "viewer/economy/economics/rules/Locations.h"
#include "viewer/economy/economics/rules/Monster.h"
#include "viewer/economy/economics/rules/Resources.h"

namespace tessarine::viewer::economy {

/// What a play at a location costs in energy.
struct PlayCost {
    int base = 0;
    int anomalyExtra = 0;
    int repDiscount = 0;

    [[nodiscard]] int total() const { return std::max(minus(plus(base, anomalyExtra), repDiscount), 0); }
};

/// What is kept of the player's past beside the resources.
struct History {
    static constexpr int kCasinoGame = 1'500'000'000;
    static constexpr int kFirstPlayTimeMark = 100;

    int locationPlays = 0;
    /// A location's index, the complement of a monster's, or `kCasinoGame`.
    int lastGame = 0;
    /// The next play time to report, on the logarithmic scale.
    int playTimeMark = kFirstPlayTimeMark;
    /// How many fights have begun.
    int fights = 0;
    /// Up to when the passing of time has been credited, in milliseconds since 1970.
    std::int64_t lastTick = 0;

    /// Moves `lastTick` to a time in seconds since 1970, and gives the milliseconds that have passed. `frameMs` is what
    /// a frame has measured, and tells where in that second it is. However often this is asked, it all adds up.
    [[nodiscard]] std::int64_t tick(std::int64_t now, std::int64_t frameMs);
};

/// An economy as the designer has defined it, with the progress of one player. It knows nothing of the scene.
struct EconomyModel {
    EconomyModel() = default;
    EconomyModel(const EconomyModel&) = delete;
    EconomyModel& operator=(const EconomyModel&) = delete;

    /// Forgets the progress at locations, monsters and collections.
    void define(const GData& params);

    /// Energy returns, the reputation drifts and effects run out. `params` has the drifts. `isAway` is for time in
    /// which the player does not see the map. Tells whether there is anything new to show.
    bool passTime(std::int64_t elapsedMs, const GData& params, bool isAway);

    /// False when it would be used for nothing.
    [[nodiscard]] bool hasUseFor(const ItemInfo& item) const;
    /// Gives what an item gives, and starts what lasts of it.
    void activate(const ItemInfoPtr& item);

    /// The one reckoning for what a location's window shows and what its play takes.
    [[nodiscard]] PlayCost costOf(const Location& location) const;
    [[nodiscard]] int costOf(const MonsterLevel& level) const;
    /// What a win at a location pays before the running effects: with its anomaly's extras and the reputation's.
    [[nodiscard]] Reward withExtras(Reward reward, int anomaly) const;
    /// Every item that some location or monster can still give.
    [[nodiscard]] std::unordered_set<int> findableItems() const;

    LevelTables tables;
    Effects effects;
    Resources resources{tables, effects};
    Collections collections;
    Locations locations;
    std::vector<Monster> monsters;
    History history;
};

} // namespace tessarine::viewer::economy
