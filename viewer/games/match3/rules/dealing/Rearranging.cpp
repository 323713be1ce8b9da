/*
 * Moves tokens that are already on the grid, swaps the static ones for new ones, and looks up
 * tokens without kin beside them. The quarter turn and the column shuffle work purely by pairwise
 * exchanges, so no token is lost or doubled on the way. The static tokens are overwritten in place
 * instead. The functions share no state and work directly on the grid or board they are given.
 */
#include "viewer/games/match3/rules/dealing/Rearranging.h"

#include "viewer/games/common/RandomPicks.h"

#include <algorithm>

namespace tessarine::viewer::match3 {
namespace {

/// Two with the same numbers look alike, wherever they stand.
struct Column {
    // Where the column stood before the shuffle. The comparison leaves it out.
    int place;
    std::vector<int> numbers = {};

    friend bool operator==(const Column& a, const Column& b) { return a.numbers == b.numbers; }
};

} // namespace

// Mirrors the square at its diagonal, then swaps its rows for a left turn or its columns for a
// right one. With a side of 3, a left turn takes the token at column 2, row 0 first to column 0,
// row 2 and then to column 0, row 0. Call it only where canTurn holds, since the square starts one
// row down.
void turnSquare(Grid& grid, Turn turn) {
    const int side = grid.columns();
    const auto at = [&](int column, int row) { return grid.indexOf(column, 1 + row); };
    for (int row = 0; row < side; ++row) {
        // Stops before the diagonal: going through the whole row would exchange each pair twice
        // and undo the mirroring.
        for (int column = 0; column < row; ++column)
            grid.exchangeTokens(at(column, row), at(row, column));
    }
    for (int line = 0; line < side; ++line) {
        for (int near = 0, far = side - 1; near < far; ++near, --far) {
            if (turn == Turn::Left)
                grid.exchangeTokens(at(line, near), at(line, far));
            else
                grid.exchangeTokens(at(near, line), at(far, line));
        }
    }
    grid.snapHome();
}

void shuffleColumns(Grid& grid, Random& random) {
    std::vector<Column> columns;
    for (int place = 0; place < grid.columns(); ++place) {
        Column column{.place = place};
        for (int row = 0; row < grid.rows(); ++row)
            column.numbers.push_back(grid[grid.indexOf(place, row)].token.number);
        // Columns that close up to the right would undo an exchange with the empty ones on the left.
        if (!columns.empty() || std::ranges::max(column.numbers) >= 0)
            columns.push_back(std::move(column));
    }
    mixAnew(columns, random);
    // Only empty columns at the left were skipped, so the kept ones reach from here to the right
    // edge.
    const int first = grid.columns() - static_cast<int>(columns.size());
    for (int place = first; place < grid.columns(); ++place) {
        // For the order 2, 0, 1, place 0 is exchanged with 2. Place 1 then wants column 0, whose
        // tokens now stand at 2, so the search follows the earlier exchange there.
        int from = columns[place - first].place;
        // That one has been exchanged already.
        while (from < place)
            from = columns[from - first].place;
        for (int row = 0; row < grid.rows(); ++row)
            grid.exchangeTokens(grid.indexOf(place, row), grid.indexOf(from, row));
    }
}

void removeStatics(Board& board) {
    for (Cell& cell : board.grid) {
        if (board.rules.isStatic(cell.token.number))
            cell.token.vanish();
    }
}

void dropInStatics(Board& board) {
    Grid& grid = board.grid;
    // The column also serves as the index of a cell, so this covers the first cells of the grid.
    // With a negative `fixed` nothing changes.
    for (int column = 0; column < grid.columns() && board.rules.fixed >= 0; ++column) {
        Token& token = board.token(column);
        token.vanish();
        token.number = board.rules.fixed;
        // Each token starts one cell height above the one before it, which staggers their fall.
        token.position = {grid[column].home.x, grid.spawnLine() - static_cast<float>(column) * grid.cellSize().y};
        token.falling = true;
    }
}

std::vector<int> findSingles(const Board& board) {
    return board.grid.where([&](const Cell& cell) {
        // An empty link has no token to compare, so it is ruled out before the lookup.
        const auto isKin = [&](int link) { return link != kNoCell && board.token(link).number == cell.token.number; };
        return board.rules.isPlayable(cell.token.number) && std::ranges::none_of(cell.links, isKin);
    });
}

} // namespace tessarine::viewer::match3
