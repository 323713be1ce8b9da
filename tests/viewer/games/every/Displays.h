#pragma once

#include "tests/viewer/games/every/Levels.h"

#include <ostream>

namespace tessarine::test {

/// Everything that a game shows on other objects: the counters 60 to 69, the timers 70 and 71, the bars 80 to 89 and
/// the markers 90 to 94, all to the right of the game.
struct Beside {
    const char* level;
    /// What its objects get: each text goes behind the first place of the other.
    std::vector<std::pair<const char*, const char*>> links;
    /// The states that begin another round on the spot.
    std::vector<const char*> again = {};
};

inline void PrintTo(const Beside& beside, std::ostream* out) {
    *out << beside.level;
}

[[nodiscard]] const std::vector<Beside>& gamesWithDisplays();
/// The displays, with the objects of the level behind them. The markers show image 30.
[[nodiscard]] std::string withDisplays(const Level& level, const Beside& beside, const char* timers = "");

} // namespace tessarine::test
