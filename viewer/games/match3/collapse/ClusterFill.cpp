/*
 * Deals a board in clusters that grow from the bottom up, then recolours tokens that could be left
 * without partners. For each column one row is open; a cluster starts in a random open cell and
 * spreads to open cells that touch it, and each placement moves the open row of that column up.
 * The repairs need the finished deal, so they come last, and the final groups can differ from the
 * clusters drawn.
 */
#include "viewer/games/match3/collapse/ClusterFill.h"

#include "viewer/games/common/RandomPicks.h"

#include <algorithm>
#include <set>

namespace tessarine::viewer::match3 {

void ClusterFill::fill() {
    // All tokens start from the same height, a full board height before the spawn line, and fall
    // home from there.
    const float top = m_grid.spawnLine() - m_grid.cellSize().y * static_cast<float>(m_grid.rows());
    for (Cell& cell : m_grid) {
        cell.token.position = {cell.home.x, top};
        cell.token.born = cell.token.falling = true;
    }
    m_board.placeStatics();
    m_openRows.assign(m_grid.columns(), m_grid.rows() - 1);
    int number = 0;
    for (std::vector<int> open = openCells(); !open.empty(); open = openCells()) {
        number = nextNumber(number);
        growCluster(pickRandom(open, m_random), number);
    }
    for (int column = 0; column < m_grid.columns(); ++column)
        repairColumn(column);
    joinRareNumbers();
}

int ClusterFill::nextNumber(int number) const {
    const Rules& rules = m_board.rules;
    // Numbers take turns, passing over a static one: with four numbers of which 2 is static, 1
    // leads to 3, and 3 to 0.
    number = (number + 1) % rules.numbers;
    return rules.isStatic(number) ? (number + 1) % rules.numbers : number;
}

int ClusterFill::drawSize() {
    const int smallest = std::clamp(m_smallest, -m_grid.size(), m_grid.size());
    // The limit is raised to the smallest size if it is lower, so the span is never negative. With
    // 2 and 10 the span is 8.
    const int size = smallest + m_random.below(std::clamp(m_limit, smallest, Random::kMax) - smallest);
    // An odd size is rounded up, 5 to 6, unless clusters of one are allowed.
    return size % 2 != 0 && smallest > 1 ? size + 1 : size;
}

std::vector<int> ClusterFill::openCells() const {
    std::vector<int> open;
    for (int column = 0; column < m_grid.columns(); ++column) {
        // A column is finished once its row has passed the top or has met a static token, which is
        // why those are placed before the fill.
        const int cell = m_grid.indexOf(column, m_openRows[column]);
        if (cell != kNoCell && !m_board.token(cell).exists())
            open.push_back(cell);
    }
    return open;
}

void ClusterFill::place(int cell, int number) {
    m_board.token(cell).number = number;
    m_cluster.insert(cell);
    // Cells are numbered row by row: with 8 columns, cell 19 lies in column 3. The cell must be
    // the open one of its column, or the count of rows goes astray.
    --m_openRows[cell % m_grid.columns()];
}

void ClusterFill::growCluster(int start, int number) {
    m_cluster.reset(m_grid);
    place(start, number);
    int size = 1;
    for (const int wanted = drawSize(); size < wanted; ++size) {
        // A cell is listed once for each side on which it touches the cluster.
        std::vector<int> beside;
        for (const int cell : openCells()) {
            for (const int link : m_grid.links(cell)) {
                if (link != kNoCell && m_cluster.contains(link))
                    beside.push_back(cell);
            }
        }
        if (beside.empty())
            break;
        // Being listed more than once makes a cell likelier to be picked, which favours compact
        // clusters.
        place(pickRandom(beside, m_random), number);
    }
    // A start cell with no room to grow joins a neighbour's group instead of staying alone.
    if (size == 1 && m_smallest > 1)
        copyNeighbour(start);
}

void ClusterFill::copyNeighbour(int cell) {
    // Takes the first playable neighbour in the order of the links; without one the token keeps
    // its number.
    for (const int link : m_grid.links(cell)) {
        if (link != kNoCell && m_board.rules.isPlayable(m_board.token(link).number)) {
            m_board.token(cell).number = m_board.token(link).number;
            return;
        }
    }
}

// A token with no kin beside it or in its column could never be removed.
void ClusterFill::repairColumn(int column) {
    std::set<int> seen;
    for (int cell = m_grid.indexOf(column, 1); cell != kNoCell; cell = m_grid[cell].links[Grid::Down]) {
        const int number = m_board.token(cell).number;
        // A number seen before has a token higher up in this column, which is kin enough for this
        // one.
        if (seen.contains(number))
            continue;
        const auto isKin = [&](int other) { return other != kNoCell && m_board.token(other).number == number; };
        bool hasKin = std::ranges::any_of(m_grid.links(cell), isKin);
        for (int below = cell + m_grid.columns(); below < m_grid.size() && !hasKin; below += m_grid.columns())
            hasKin = isKin(below);
        if (hasKin)
            seen.insert(number);
        else
            copyNeighbour(cell);
    }
}

// Fewer tokens than a group has could never be removed.
void ClusterFill::joinRareNumbers() {
    const Rules& rules = m_board.rules;
    for (const int number : rules.ordinaryNumbers()) {
        std::vector<int> cells;
        int other = kNoNumber;
        for (int cell = 0; cell < m_grid.size(); ++cell) {
            if (m_board.token(cell).number != number)
                continue;
            cells.push_back(cell);
            for (const int link : m_grid.links(cell)) {
                if (link != kNoCell && m_board.token(link).number != number &&
                    rules.isOrdinary(m_board.token(link).number))
                    other = m_board.token(link).number;
            }
        }
        // With a minimum group of 3, two tokens of a number both take the number of one ordinary
        // neighbour. Without such a neighbour they stay. Numbers are treated in turn, so tokens
        // joined earlier count for the later ones.
        if (std::ssize(cells) >= rules.minGroup || other == kNoNumber)
            continue;
        for (const int cell : cells)
            m_board.token(cell).number = other;
    }
}

} // namespace tessarine::viewer::match3
