/*
 * Lays out a square or hexagonal board, stored row by row, and answers which cells are neighbours,
 * how far apart they are and which one lies at a point. The constructor places the homes and then
 * links the cells. The links depend on the kinds of the cells around, so a kind has to be changed
 * through its setter, which links the neighbourhood again.
 */
#include "viewer/games/match3/rules/Grid.h"

#include <algorithm>
#include <limits>
#include <numeric>

namespace tessarine::viewer::match3 {
namespace {

struct Step {
    int across;
    int down;
};

// Clockwise from straight up. The even slots are the straight neighbours, so link slot 1 is ring
// slot 2.
constexpr std::array<Step, 8> kRingSteps{{{0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}}};
/// Across in half pitches, from the upper left.
constexpr std::array<Step, 6> kHexagonalSteps{{{-1, -1}, {1, -1}, {2, 0}, {1, 1}, {-1, 1}, {-2, 0}}};
constexpr float kHexagonalRowHeight = 0.866F;
constexpr float kSinking = 1;

} // namespace

// Sides are clamped to at least 1, so there is always a cell, and dividing by the column count
// works.
Grid::Grid(int columns, int rows, GVec2f cellSize, Form form)
    : m_columns(std::clamp(columns, 1, kLongestSide)), m_rows(std::clamp(rows, 1, kLongestSide)), m_cellSize(cellSize),
      m_form(form) {
    m_cells.resize(size());
    const float rowHeight = pitch() * (isHexagonal() ? kHexagonalRowHeight : 1);
    for (int index = 0; index < size(); ++index) {
        Cell& cell = m_cells[index];
        cell.row = index / m_columns;
        // Odd hexagonal rows lie half a pitch to the left: column 2 of row 1 gets 3, which is 1.5
        // pitches.
        cell.halfColumn = 2 * (index % m_columns) - (isHexagonal() ? cell.row % 2 : 0);
        cell.home = {pitch() * static_cast<float>(cell.halfColumn) / 2, rowHeight * static_cast<float>(cell.row)};
        cell.token.serial = index;
    }
    linkAll();
}

// The column is checked by itself, as a step over the right edge would otherwise end up in the
// next row.
int Grid::indexOf(int column, int row) const {
    return column >= 0 && column < m_columns && row >= 0 && row < m_rows ? row * m_columns + column : kNoCell;
}

int Grid::aroundSquare(int cell, int ringSlot) const {
    return indexOf(cell % m_columns + kRingSteps[ringSlot].across, cell / m_columns + kRingSteps[ringSlot].down);
}

int Grid::beyond(int cell, int slot) const {
    if (!isHexagonal())
        return aroundSquare(cell, 2 * slot);
    const int row = m_cells[cell].row + kHexagonalSteps[slot].down;
    // Adding the row's parity undoes the shift before halving. From column 2 of row 1, at 3, the
    // upper right is (3 + 1 + 0) / 2, column 2 of row 0.
    return indexOf((m_cells[cell].halfColumn + kHexagonalSteps[slot].across + (row & 1)) / 2, row);
}

int Grid::distance(int from, int to, bool diagonal) const {
    const int halves = std::abs(m_cells[from].halfColumn - m_cells[to].halfColumn);
    const int down = std::abs(m_cells[from].row - m_cells[to].row);
    // Each row crossed also covers half a pitch sideways: 2 rows and 4 halves take 2 + (4 - 2) / 2
    // = 3 steps.
    if (isHexagonal())
        return down + std::max(halves - down, 0) / 2;
    // 3 across and 2 down are 3 steps with diagonals and 5 without.
    return diagonal ? std::max(halves / 2, down) : halves / 2 + down;
}

// Appends to the list without clearing it, in index order and with the centre included. The box
// only narrows the search, and the distance decides.
void Grid::collectNear(int centre, int steps, bool diagonal, std::vector<int>& found) const {
    const int column = centre % m_columns;
    const int row = centre / m_columns;
    for (int y = std::max(row - steps, 0); y <= std::min(row + steps, m_rows - 1); ++y) {
        for (int x = std::max(column - steps, 0); x <= std::min(column + steps, m_columns - 1); ++x) {
            if (const int cell = y * m_columns + x; distance(centre, cell, diagonal) <= steps)
                found.push_back(cell);
        }
    }
}

int Grid::cellAt(GVec2f point, float radius) const {
    const auto distanceTo = [point](const Cell& cell) { return (cell.home - point).lengthSquared(); };
    const auto nearest = std::ranges::min_element(m_cells, {}, distanceTo);
    // The negated comparison also turns down a distance that is not a number.
    if (nearest == m_cells.end() || !(distanceTo(*nearest) <= radius * radius))
        return kNoCell;
    return static_cast<int>(nearest - m_cells.begin());
}

int Grid::nearestNeighbour(int cell, GVec2f point) const {
    int nearest = kNoCell;
    float shortest = std::numeric_limits<float>::infinity();
    for (const int link : links(cell)) {
        if (link == kNoCell)
            continue;
        // Of equally near neighbours the first slot wins.
        if (const float length = (m_cells[link].home - point).lengthSquared(); length < shortest) {
            shortest = length;
            nearest = link;
        }
    }
    return nearest;
}

void Grid::link(int index) {
    Cell& cell = m_cells[index];
    cell.links.fill(kNoCell);
    cell.ring.fill(kNoCell);
    if (isHexagonal()) {
        // Obstacles do not matter here, and ring slots beyond the links keep no cell.
        for (int slot = 0; slot < slotCount(); ++slot)
            cell.links[slot] = cell.ring[slot] = beyond(index, slot);
        return;
    }
    // An obstacle has links to its free neighbours, but they have none to it.
    for (int slot = 0; slot < std::ssize(cell.ring); ++slot) {
        const int other = aroundSquare(index, slot);
        // A gap is linked even to blocked neighbours, other kinds only to free ones.
        if (other != kNoCell && (cell.kind == CellKind::Gap || !m_cells[other].isBlocked()))
            cell.ring[slot] = other;
    }
    for (int slot = 0; slot < slotCount(); ++slot)
        cell.links[slot] = cell.ring[2 * slot];
    // Linking runs again whenever a neighbour changes, and the flag keeps the cell from sinking
    // twice.
    if (cell.row > 0 && !cell.isBlocked() && cell.links[Up] == kNoCell && !cell.sunken) {
        cell.sunken = true;
        cell.home.y += kSinking;
    }
}

void Grid::linkAll() {
    for (int cell = 0; cell < size(); ++cell)
        link(cell);
    m_dropOrder.resize(size());
    // Filled from the back, so indices descend, and the stable sort keeps that within a depth. The
    // deepest cells come first: a sunken cell of row 2 has depth 5, after row 3 with 6 and before
    // the rest of its row with 4.
    std::iota(m_dropOrder.rbegin(), m_dropOrder.rend(), 0);
    std::ranges::stable_sort(m_dropOrder, std::greater(), [this](int cell) { return m_cells[cell].depth(); });
    snapHome();
}

void Grid::setKind(int cell, CellKind kind) {
    m_cells[cell].kind = kind;
    std::vector<int> changed;
    // Links reach one cell far, so this cell and those around it are enough. The drop order and
    // token positions stay as they were until everything is linked again.
    collectNear(cell, 1, true, changed);
    for (const int each : changed)
        link(each);
}

// Puts the tokens home at once, which cuts short any slide under way.
void Grid::snapHome() {
    for (Cell& cell : m_cells)
        cell.token.position = cell.home;
}

} // namespace tessarine::viewer::match3
