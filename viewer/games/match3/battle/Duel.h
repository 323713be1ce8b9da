#pragma once

#include "viewer/games/match3/rules/Points.h"

#include <utility>

namespace tessarine::viewer {
class GData;
}

namespace tessarine::viewer::match3 {

/// A store of shields or hit points.
struct Gauge {
    void add(int amount) { value = std::min(saturated(std::int64_t{value} + amount), most); }
    void take(int amount) { value = std::max(saturated(std::int64_t{value} - amount), 0); }
    [[nodiscard]] bool isEmpty() const { return value <= 0; }
    [[nodiscard]] bool isFull() const { return value >= most; }

    int value = 0;
    int most = 0;
};

struct Fighter {
    enum class Hit { Shields, HitPoints };

    /// The least shield absorbs a whole blow.
    Hit suffer(int amount);

    Gauge shields;
    Gauge hitPoints;
};

/// The two sides of a hit-point battle.
struct Duel {
    [[nodiscard]] static Duel read(const GData& params);

    /// The strength of the enemy's strike at the end of a turn, which uses up the dodge points.
    [[nodiscard]] int takeStrike() { return std::max(saturated(std::int64_t{strike} - std::exchange(dodge, 0)), 0); }

    Fighter player;
    Fighter enemy;
    int strike = 0;
    int dodge = 0;
    bool skipsStrike = false;
};

} // namespace tessarine::viewer::match3
