#pragma once

#include "viewer/games/puzzles/digitz/DigitzSettings.h"
#include "viewer/games/puzzles/digitz/NumberGrid.h"

namespace tessarine::viewer::digitz {

/// What came of adding digits.
struct Addition {
    int highestValue = 0;
    /// The digit that completed a group; none were added after it.
    std::optional<GridPos> merging;
};

/// Whether the player could clear some of the digits if he brought them together.
[[nodiscard]] bool canClear(const NumberGrid& grid, const DigitzSettings& settings);
/// How many digits come after a turn of the merge mode.
[[nodiscard]] int digitsAfterTurn(const NumberGrid& grid, const DigitzSettings& settings, bool merged);
/// Puts digits on random free cells; in the merge mode away from their equals as long as that can be done.
Addition addDigits(NumberGrid& grid, int count, const DigitzSettings& settings, Random& random);

} // namespace tessarine::viewer::digitz
