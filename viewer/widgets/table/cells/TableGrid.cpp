/*
 * Places cells in a grid and shifts them along when others come or go. The cells are owned in the
 * order of their making, each knowing its own row and column, while a flat map of raw pointers
 * finds them by position. A change to the rows or columns of existing cells must be followed by
 * rebuildMap, which derives the map and the last used column and row anew. Placeholders are owned
 * cells too, queued so that a later request can turn one into a cell in use.
 */
#include "viewer/widgets/table/cells/TableGrid.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// A position as the line that is being filled and the place in that line.
struct FillPosition {
    // Binds references to the cell's own row and column, so advance and retreat move the cell
    // itself.
    FillPosition(TableCell& cell, bool byRows)
        : line(byRows ? cell.row : cell.column), place(byRows ? cell.column : cell.row) {}

    [[nodiscard]] std::pair<int, int> order() const { return {line, place}; }
    void advance(int lineLength) {
        if (++place >= lineLength) {
            place = 0;
            ++line;
        }
    }
    void retreat(int lineLength) {
        if (--place < 0) {
            place = lineLength - 1;
            --line;
        }
    }

    int& line;
    int& place;
};

} // namespace

void TableGrid::create(int columns, int rows) {
    ++m_removals;
    m_cells.clear();
    // These point into the cells just dropped, so they must go as well.
    m_placeholders.clear();
    resize(columns, rows);
}

// Cells outside a smaller size stay owned and still count against the room, but the map leaves
// them out.
void TableGrid::resize(int columns, int rows) {
    m_columns = columns;
    m_rows = rows;
    rebuildMap();
    addPlaceholders();
}

std::pair<int, int> TableGrid::positionOf(int index) const {
    // An empty map may mean 0 columns or rows, by which the next line would divide.
    if (m_map.empty())
        return {-1, -1};
    // With 3 columns and 2 rows, index 4 is row 1, column 1 by rows, but row 0, column 2 by
    // columns.
    return byRows ? std::pair{index / m_columns, index % m_columns} : std::pair{index % m_rows, index / m_rows};
}

// The position must lie inside the grid, as the slot is not checked.
TableCell& TableGrid::append(int row, int column) {
    TableCell& cell = *m_cells.emplace_back(std::make_shared<TableCell>(m_table));
    cell.row = row;
    cell.column = column;
    m_map[slot(row, column)] = &cell;
    return cell;
}

// Needs hasRoom: with fewer cells than slots some slot is free, so the search ends.
TableCell& TableGrid::appendInOrder() {
    // Cells that were put at a position may have taken the next place; with room left there is another.
    for (std::size_t index = m_cells.size();; index = (index + 1) % m_map.size()) {
        if (const auto [row, column] = positionOf(static_cast<int>(index)); !at(row, column))
            return append(row, column);
    }
}

TableCell& TableGrid::use(TableCell& cell) {
    // Must come before the reset, which changes the kind that tells a placeholder.
    if (cell.kind == TableCell::Kind::Placeholder)
        m_placeholders.erase(std::ranges::find(m_placeholders, &cell));
    cell.reset(TableCell::Kind::Nothing);
    if (contains(cell.row, cell.column)) {
        m_lastColumn = std::max(m_lastColumn, cell.column);
        m_lastRow = std::max(m_lastRow, cell.row);
    }
    return cell;
}

void TableGrid::addPlaceholders() {
    while (fillEmpty && hasRoom())
        m_placeholders.emplace_back(&appendInOrder())->kind = TableCell::Kind::Placeholder;
}

TableCell* TableGrid::takeFree() {
    if (hasRoom())
        return &use(appendInOrder());
    return m_placeholders.empty() ? nullptr : &use(*m_placeholders.front());
}

TableCell* TableGrid::takeAt(int row, int column) {
    if (!contains(row, column) || isFull())
        return nullptr;
    const TableCell* occupant = at(row, column);
    if (occupant && occupant->kind == TableCell::Kind::Placeholder)
        return takeFree();
    if (occupant) {
        // A new cell needs room, so the youngest placeholder gives up its own. The map still
        // points to it until rebuildMap runs below.
        if (!m_placeholders.empty()) {
            std::erase(m_cells, m_placeholders.back()->shared_from_this());
            m_placeholders.pop_back();
        }
        pushAside(row, column);
        rebuildMap();
    }
    return &use(append(row, column));
}

void TableGrid::pushAside(int row, int column) {
    const int lineLength = byRows ? m_columns : m_rows;
    const auto isBeyond = [&](const TableCell& cell) { return cell.row >= row && cell.column >= column; };
    // A cell that spills into the next line needs that whole line to make way.
    const bool spills = std::ranges::any_of(m_cells, [&](const auto& cell) {
        return isBeyond(*cell) && FillPosition(*cell, byRows).place == lineLength - 1;
    });
    for (const auto& cell : m_cells) {
        // Filling by rows with 3 columns, a cell taken at row 0, column 1 pushes only cells at or
        // below that row and at or right of that column. If one of them stands in column 2, it
        // wraps to the next row, so everything from the position on advances instead.
        if (spills ? indexOf(cell->row, cell->column) >= indexOf(row, column) : isBeyond(*cell))
            FillPosition(*cell, byRows).advance(lineLength);
    }
}

void TableGrid::remove(const TableCell& cell) {
    // Copied, because the cell may be destroyed by the erasure below.
    const auto gap = byRows ? std::pair{cell.row, cell.column} : std::pair{cell.column, cell.row};
    const int usedLength = (byRows ? m_lastColumn : m_lastRow) + 1;
    // Without placeholders, lines wrap at the used length: if column 2 of 5 is the last used, the
    // cell at row 1, column 0 goes back to row 0, column 2.
    const int lineLength = fillEmpty ? (byRows ? m_columns : m_rows) : usedLength;
    ++m_removals;
    std::erase_if(m_cells, [&](const auto& each) { return each.get() == &cell; });
    for (const auto& each : m_cells) {
        if (FillPosition position(*each, byRows); position.order() > gap)
            position.retreat(lineLength);
    }
    rebuildMap();
    addPlaceholders();
}

void TableGrid::swap(TableCell& one, TableCell& other) {
    std::swap(one.row, other.row);
    std::swap(one.column, other.column);
    rebuildMap();
}

// Shifts column by column whatever byRows says. Going forward, the cells after the old position up
// to the new one step back; going backward, those from the new one up to the old one step on. The
// moved cell matches neither range. A free target shifts nothing.
void TableGrid::move(TableCell& cell, int row, int column) {
    const std::pair from{cell.column, cell.row};
    const std::pair to{column, row};
    if (at(row, column)) {
        for (const auto& each : m_cells) {
            FillPosition position(*each, false);
            if (from < position.order() && position.order() <= to)
                position.retreat(m_rows);
            else if (to <= position.order() && position.order() < from)
                position.advance(m_rows);
        }
    }
    cell.row = row;
    cell.column = column;
    rebuildMap();
}

// If two cells share a position, the one made later is found there.
void TableGrid::rebuildMap() {
    m_map.assign(static_cast<std::size_t>(m_columns * m_rows), nullptr);
    m_lastColumn = m_lastRow = -1;
    for (const auto& cell : m_cells) {
        if (!contains(cell->row, cell->column))
            continue;
        m_map[slot(cell->row, cell->column)] = cell.get();
        if (cell->kind != TableCell::Kind::Placeholder) {
            m_lastColumn = std::max(m_lastColumn, cell->column);
            m_lastRow = std::max(m_lastRow, cell->row);
        }
    }
}

} // namespace tessarine::viewer
