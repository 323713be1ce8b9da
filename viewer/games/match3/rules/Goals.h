#pragma once

#include "viewer/games/match3/rules/Board.h"

#include <optional>

namespace tessarine::viewer::match3 {

class MoveSearch;

/// How a game stands. A count is there when its goal was looked at.
struct GoalReport {
    bool reached = false;
    std::optional<int> cellsLeft;
    std::optional<int> staticsLeft;
};

/// The counts alone, which the player may see while tokens still fall.
[[nodiscard]] GoalReport countGoals(const Board& board);
[[nodiscard]] GoalReport checkGoals(const Board& board, MoveSearch& search, int score);
/// Whether the game is won however its tokens come to rest: what was worn away, collected or earned stays so.
[[nodiscard]] bool isWonForGood(const Board& board, int score);
/// Whether the cell goal still waits for this cell.
[[nodiscard]] bool needsClearing(const Cell& cell, const Rules& rules);

} // namespace tessarine::viewer::match3
