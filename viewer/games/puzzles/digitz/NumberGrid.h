#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/common/CellGrid.h"

#include <optional>
#include <string_view>

namespace tessarine::viewer::digitz {

/// A place of a number grid.
struct Cell {
    [[nodiscard]] bool isFree() const { return active && value == 0; }

    /// 0 without a digit.
    int value = 0;
    /// The merges that are still to be made on it.
    int paint = 1;
    /// False for a hole.
    bool active = true;
    /// Shown as reachable, or as part of the path.
    bool marked = false;
};

/// The cells that a digit passes, from its own to the last.
using Path = std::vector<GridPos>;

/// The board of the number puzzle, and what can be found on it.
class NumberGrid : public CellGrid<Cell> {
public:
    using CellGrid::CellGrid;

    /// One character for each cell and one more after each row: "*" is a hole and "0" has no paint.
    void readField(std::string_view text);

    [[nodiscard]] int countFree() const;
    [[nodiscard]] int countPainted() const;
    /// Row by row.
    [[nodiscard]] std::vector<GridPos> freeCells() const;
    /// Whether a digit has a free cell beside it.
    [[nodiscard]] bool hasMove() const;
    void clearMarks();

    /// Marks the free cells that can be reached, and gives the steps to each; 0 for the start and -1 for the others.
    CellGrid<int> markReachable(GridPos from);
    /// Marks a shortest path. Without one the result is empty, and what can be reached is marked.
    Path findPath(GridPos from, GridPos to);

    [[nodiscard]] bool touches(GridPos at, int value) const;
    /// The digits that are joined to this one through equal values, counted up to `enough`.
    [[nodiscard]] int countGroup(GridPos at, int enough) const;
    /// The step by which the far end of the group's first chain slides inward. The digit must have a partner.
    [[nodiscard]] Path nextPull(GridPos at) const;

    /// Clears the runs through a cell that add up to `sum`. Gives the cells cleared in its row and in its column.
    std::pair<int, int> applySumRule(GridPos at, int sum);
    /// Deals the digits out anew. False without any.
    bool mix(Random& random);

private:
    [[nodiscard]] bool holds(GridPos at, int value) const {
        return value != 0 && contains(at) && (*this)[at].value == value;
    }
    [[nodiscard]] std::vector<GridPos> runsThrough(GridPos at, GridPos step, int sum) const;
};

} // namespace tessarine::viewer::digitz
