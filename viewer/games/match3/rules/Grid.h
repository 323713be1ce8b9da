#pragma once

#include "viewer/games/match3/rules/Cell.h"

#include <span>
#include <vector>

namespace tessarine::viewer::match3 {

/// The cells of a board, row by row, and how they are linked.
class Grid {
public:
    static constexpr int kLongestSide = 128;
    enum class Form { Square, Hexagonal };
    /// The links of a square grid.
    enum Slot { Up, Right, Down, Left };

    Grid() = default;
    /// `cellSize.x` is also the distance between cells, across and down.
    Grid(int columns, int rows, GVec2f cellSize, Form form = Form::Square);

    [[nodiscard]] int columns() const { return m_columns; }
    [[nodiscard]] int rows() const { return m_rows; }
    [[nodiscard]] int size() const { return m_columns * m_rows; }
    [[nodiscard]] bool isHexagonal() const { return m_form == Form::Hexagonal; }
    [[nodiscard]] GVec2f cellSize() const { return m_cellSize; }
    [[nodiscard]] float pitch() const { return m_cellSize.x; }
    /// The height at which new tokens appear.
    [[nodiscard]] float spawnLine() const { return -m_cellSize.y; }

    [[nodiscard]] Cell& operator[](int cell) { return m_cells[cell]; }
    [[nodiscard]] const Cell& operator[](int cell) const { return m_cells[cell]; }
    [[nodiscard]] auto begin() { return m_cells.begin(); }
    [[nodiscard]] auto end() { return m_cells.end(); }
    [[nodiscard]] auto begin() const { return m_cells.begin(); }
    [[nodiscard]] auto end() const { return m_cells.end(); }
    /// `kNoCell` outside the board.
    [[nodiscard]] int indexOf(int column, int row) const;
    /// The cells that meet a condition, in order.
    template <typename Condition>
    [[nodiscard]] std::vector<int> where(Condition&& holds) const {
        std::vector<int> found;
        for (int cell = 0; cell < size(); ++cell) {
            if (holds(m_cells[cell]))
                found.push_back(cell);
        }
        return found;
    }
    /// The lowest cells first, and each row from the right.
    [[nodiscard]] const std::vector<int>& dropOrder() const { return m_dropOrder; }

    [[nodiscard]] int slotCount() const { return isHexagonal() ? 6 : 4; }
    [[nodiscard]] int rightSlot() const { return isHexagonal() ? 2 : Right; }
    [[nodiscard]] int leftSlot() const { return isHexagonal() ? 5 : Left; }
    [[nodiscard]] bool isUprightSlot(int slot) const { return slot == Up || slot == (isHexagonal() ? 4 : Down); }
    [[nodiscard]] std::span<const int> links(int cell) const {
        return {m_cells[cell].links.data(), static_cast<std::size_t>(slotCount())};
    }
    [[nodiscard]] std::span<const int> neighbours(int cell, bool diagonal) const {
        return diagonal ? m_cells[cell].ring : links(cell);
    }
    /// The next cell in a link's direction, whatever stands there.
    [[nodiscard]] int beyond(int cell, int slot) const;
    /// The fewest steps between two cells, were there no obstacles.
    [[nodiscard]] int distance(int from, int to, bool diagonal) const;
    /// The cells within that many steps, row by row.
    void collectNear(int centre, int steps, bool diagonal, std::vector<int>& found) const;

    /// The nearest cell, if it lies within the radius.
    [[nodiscard]] int cellAt(GVec2f point, float radius) const;
    [[nodiscard]] int nearestNeighbour(int cell, GVec2f point) const;

    /// For after the kinds of the cells have been set.
    void linkAll();
    /// Changes a cell in play, and the links around it.
    void setKind(int cell, CellKind kind);

    void exchangeTokens(int a, int b) { std::swap(m_cells[a].token, m_cells[b].token); }
    void snapHome();

private:
    [[nodiscard]] int aroundSquare(int cell, int ringSlot) const;
    void link(int cell);

    std::vector<Cell> m_cells;
    std::vector<int> m_dropOrder;
    int m_columns = 0;
    int m_rows = 0;
    GVec2f m_cellSize;
    Form m_form = Form::Square;
};

/// A set of cells that is emptied in no time.
class CellSet {
public:
    void reset(const Grid& grid) {
        if (std::ssize(m_stamps) != grid.size() || ++m_stamp == 0) {
            m_stamps.assign(grid.size(), 0);
            m_stamp = 1;
        }
    }
    [[nodiscard]] bool contains(int cell) const { return m_stamps[cell] == m_stamp; }
    /// False when it was there already.
    bool insert(int cell) { return std::exchange(m_stamps[cell], m_stamp) != m_stamp; }

private:
    std::vector<unsigned> m_stamps;
    unsigned m_stamp = 0;
};

} // namespace tessarine::viewer::match3
