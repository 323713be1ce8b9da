#pragma once

#include "viewer/games/puzzles/dragbox/rules/Board.h"

namespace tessarine::viewer::dragbox {

/// What one deletion has taken.
struct Deletion {
    /// Bombs are not counted.
    int count = 0;
    bool bombWentOff = false;
};

/// What is left to be cleared.
struct Census {
    bool cleared = true;
    /// Of some colour there are too few boxes for a run.
    bool stuck = false;
    /// Of some kind there are enough.
    bool hasRun = false;
    /// It could clear those as well.
    bool hasBomb = false;
};

/// Whether a cell is part of a run, or a bomb that has been struck.
[[nodiscard]] bool isInMatch(const Board& board, GridPos at, int runLength);
/// Lets the matches fade, a colour after the other.
Deletion deleteMatches(Board& board, const GDragBoxParams& params);
void deleteAll(Board& board, const GDragBoxParams& params);
[[nodiscard]] Census takeCensus(const Board& board, int runLength);

} // namespace tessarine::viewer::dragbox
