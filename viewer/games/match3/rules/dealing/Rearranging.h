#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/match3/rules/Board.h"

namespace tessarine::viewer::match3 {

enum class Turn { Left = -1, Right = 1 };

/// Whether there is a square of cells below a top row.
[[nodiscard]] inline bool canTurn(const Grid& grid) {
    return grid.rows() == grid.columns() + 1;
}
/// Turns the tokens of that square by a quarter.
void turnSquare(Grid& grid, Turn turn);
void shuffleColumns(Grid& grid, Random& random);
void removeStatics(Board& board);
/// Puts a new row of static tokens above the board, from where they drop in one after the other.
void dropInStatics(Board& board);
/// The tokens, but for static ones, that have no neighbour of their number.
[[nodiscard]] std::vector<int> findSingles(const Board& board);

} // namespace tessarine::viewer::match3
