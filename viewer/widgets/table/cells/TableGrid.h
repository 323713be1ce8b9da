#pragma once

#include "viewer/widgets/table/cells/TableCell.h"

#include <deque>

namespace tessarine::viewer {

/// Which cell of a table stands where. It knows nothing of sizes or of what the cells show.
class TableGrid {
public:
    using Cells = std::vector<std::shared_ptr<TableCell>>;
    static constexpr int kMostCells = 1 << 20;

    explicit TableGrid(GObject& table) : m_table(table) {}

    [[nodiscard]] static bool isValidSize(int columns, int rows) {
        return columns > 0 && rows > 0 && columns <= kMostCells / rows;
    }
    /// Drops every cell without releasing it. The size may be 0 by 0.
    void create(int columns, int rows);
    void resize(int columns, int rows);

    [[nodiscard]] int columns() const { return m_columns; }
    [[nodiscard]] int rows() const { return m_rows; }
    /// The highest column and row that hold more than a placeholder; -1 for none.
    [[nodiscard]] int lastColumn() const { return m_lastColumn; }
    [[nodiscard]] int lastRow() const { return m_lastRow; }
    /// In the order of their making.
    [[nodiscard]] const Cells& cells() const { return m_cells; }
    /// How often cells have been taken out. Others may stand in their places since.
    [[nodiscard]] int removals() const { return m_removals; }
    [[nodiscard]] bool contains(int row, int column) const {
        return row >= 0 && row < m_rows && column >= 0 && column < m_columns;
    }
    [[nodiscard]] TableCell* at(int row, int column) const {
        return contains(row, column) ? m_map[slot(row, column)] : nullptr;
    }
    /// The number of a position in the order of filling, and the row and column of such a number.
    [[nodiscard]] int indexOf(int row, int column) const {
        return byRows ? row * m_columns + column : column * m_rows + row;
    }
    [[nodiscard]] std::pair<int, int> positionOf(int index) const;
    [[nodiscard]] bool isFull() const { return !hasRoom() && m_placeholders.empty(); }

    /// Both give null when the grid is full. What stands at an occupied position moves on by one place.
    [[nodiscard]] TableCell* takeFree();
    [[nodiscard]] TableCell* takeAt(int row, int column);
    /// Makes a cell, or a placeholder, a blank cell in use.
    TableCell& use(TableCell& cell);
    /// The cells after it close the gap.
    void remove(const TableCell& cell);
    void swap(TableCell& one, TableCell& other);
    void move(TableCell& cell, int row, int column);

    bool byRows = false;
    /// Every free position holds a placeholder.
    bool fillEmpty = false;

private:
    [[nodiscard]] std::size_t slot(int row, int column) const {
        return static_cast<std::size_t>(row * m_columns + column);
    }
    [[nodiscard]] bool hasRoom() const { return m_cells.size() < m_map.size(); }
    TableCell& append(int row, int column);
    TableCell& appendInOrder();
    void addPlaceholders();
    void pushAside(int row, int column);
    void rebuildMap();

    GObject& m_table;
    Cells m_cells;
    std::vector<TableCell*> m_map;
    /// The oldest first.
    std::deque<TableCell*> m_placeholders;
    int m_columns = 0;
    int m_rows = 0;
    int m_lastColumn = -1;
    int m_lastRow = -1;
    int m_removals = 0;
};

} // namespace tessarine::viewer
