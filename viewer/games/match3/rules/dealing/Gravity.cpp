/*
 * Moves tokens into holes by exchanging them between neighbouring cells. Falling and sliding share
 * one loop and differ only in the cell they name as the source of a hole; closing empty columns
 * goes a single step per call. Moved tokens are marked as falling.
 */
#include "viewer/games/match3/rules/dealing/Gravity.h"

#include <algorithm>

namespace tessarine::viewer::match3 {
namespace {

/// The cells that may fill a hole, best first. Under an obstacle tokens come in at a slant or from the side.
std::array<int, 5> feedersOf(const Grid& grid, const Cell& cell, bool closesUp) {
    constexpr int kUpRight = 1;
    constexpr int kUpLeft = 7;
    if (grid.isHexagonal())
        return {cell.links[0], cell.links[1], kNoCell, kNoCell, kNoCell};
    // The slanting cells count only where no link leads up; elsewhere the token straight above
    // comes first.
    const bool covered = cell.links[Grid::Up] == kNoCell;
    return {cell.links[Grid::Up], covered ? cell.ring[kUpRight] : kNoCell, covered ? cell.ring[kUpLeft] : kNoCell,
            closesUp ? kNoCell : cell.links[Grid::Right], cell.links[Grid::Left]};
}

/// Fills holes from the cell that `sourceOf` names, in passes until nothing moves.
template <typename Source>
bool fillHoles(Grid& grid, Source&& sourceOf) {
    // A source must lie strictly on one side of its hole, or a token could go back and forth
    // between two holes for ever.
    bool movedAny = false;
    for (bool moved = true; std::exchange(moved, false);) {
        // The lowest holes come first, so a whole column can move in one pass: the bottom cell
        // takes the middle token, and the middle cell, now a hole, takes the top one.
        for (const int hole : grid.dropOrder()) {
            const int source = grid[hole].isHole() ? sourceOf(grid[hole]) : kNoCell;
            if (source == kNoCell || !grid[source].token.exists())
                continue;
            grid.exchangeTokens(hole, source);
            Token& token = grid[hole].token;
            // Counts cells, not falls: a token that drops three cells adds 3.
            ++token.fallCount;
            token.clock = 0;
            token.falling = moved = movedAny = true;
        }
    }
    return movedAny;
}

// A column here is a run of linked cells, so the parts above and below an obstacle are judged
// separately.
bool isTopOfEmptyColumn(const Grid& grid, int top) {
    if (grid[top].isBlocked() || grid[top].links[Grid::Up] != kNoCell)
        return false;
    int cell = top;
    while (cell != kNoCell && !grid[cell].token.exists())
        cell = grid[cell].links[Grid::Down];
    return cell == kNoCell;
}

} // namespace

bool applyGravity(Grid& grid, bool closesUp) {
    return fillHoles(grid, [&](const Cell& hole) {
        for (const int feeder : feedersOf(grid, hole, closesUp)) {
            // The depth test keeps a side cell from feeding a hole at its own height or above it.
            if (feeder != kNoCell && grid[feeder].token.exists() && grid[feeder].depth() < hole.depth())
                return feeder;
        }
        return kNoCell;
    });
}

bool slideRight(Grid& grid) {
    return fillHoles(grid, [&](const Cell& hole) { return hole.links[grid.leftSlot()]; });
}

bool collapseStep(Grid& grid) {
    bool moved = false;
    for (int top = 0; top < grid.size() && !grid.isHexagonal(); ++top) {
        if (!isTopOfEmptyColumn(grid, top))
            continue;
        // Columns A, B and an empty one become A, empty, B. The gap waits for the next call, as
        // its column has been passed already.
        for (int cell = top; cell != kNoCell; cell = grid[cell].links[Grid::Down]) {
            const int left = grid[cell].links[Grid::Left];
            if (left != kNoCell && grid[left].token.exists()) {
                grid.exchangeTokens(cell, left);
                grid[cell].token.falling = moved = true;
            }
        }
    }
    return moved;
}

} // namespace tessarine::viewer::match3
