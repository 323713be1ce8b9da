#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/match3/rules/Board.h"

namespace tessarine::viewer::match3 {

/// Fills an empty square board from the bottom with clusters of one number each, so that it can be cleared.
class ClusterFill {
public:
    /// A cluster is drawn from `smallest` up to, but not including, `limit`.
    ClusterFill(Board& board, Random& random, int smallest, int limit)
        : m_board(board), m_grid(board.grid), m_random(random), m_smallest(smallest), m_limit(limit) {}

    void fill();

private:
    [[nodiscard]] int nextNumber(int number) const;
    [[nodiscard]] int drawSize();
    /// The lowest empty cell of each column that has one.
    [[nodiscard]] std::vector<int> openCells() const;
    void place(int cell, int number);
    void growCluster(int start, int number);
    void copyNeighbour(int cell);
    void repairColumn(int column);
    void joinRareNumbers();

    Board& m_board;
    Grid& m_grid;
    Random& m_random;
    int m_smallest;
    int m_limit;
    /// For each column, the row to fill next.
    std::vector<int> m_openRows;
    CellSet m_cluster;
};

} // namespace tessarine::viewer::match3
