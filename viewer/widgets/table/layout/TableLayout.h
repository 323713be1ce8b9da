#pragma once

#include "viewer/widgets/table/cells/TableGrid.h"
#include "viewer/widgets/table/layout/TableAxis.h"
#include "viewer/widgets/table/layout/TableStyle.h"

namespace tessarine::viewer {

/// Where the cells of a table lie, in the table's coordinates.
class TableLayout {
public:
    TableLayout(GObject& table, const TableGrid& grid) : style(table), m_table(table), m_grid(grid) {}

    /// Takes note of a change. The sizes, which cost a walk over all cells, wait for `measure`.
    void invalidate();
    /// Brings the sizes up to date. All that follows relies on it.
    void measure();

    /// Makes the table's font the chosen one.
    IGFontManager& selectFont() const;
    /// Lays a cell's text out in its inner box.
    void format(TableCell& cell);

    /// The top left corner of the window.
    [[nodiscard]] GVec2f origin() const { return style.margin - GVec2f{m_table.px, m_table.py}; }
    [[nodiscard]] GRectf cellBox(int row, int column) const;
    [[nodiscard]] GRectf innerBox(int row, int column) const;
    /// Where the object of a cell goes: in the middle by its pivot, or by what it takes up if "Centre" is asked for.
    [[nodiscard]] GVec2f objectPlace(const TableCell& cell) const;
    [[nodiscard]] bool isInView(const TableCell& cell) const {
        return columns.isInView(cell.column) && rows.isInView(cell.row);
    }
    /// Row by row.
    [[nodiscard]] TableGrid::Cells cellsInView() const;
    /// The cells that show a child of the table.
    [[nodiscard]] const TableGrid::Cells& childCells() const { return m_childCells; }
    [[nodiscard]] float fitScale(const TableCell& cell) const;

    /// Of the cells in view.
    [[nodiscard]] TableCell* cellAtPoint(GVec2f point) const;
    /// Kept within the window, for things that fly into the cell.
    [[nodiscard]] GVec2f cellCentre(const TableCell& cell) const;
    /// The place of a character in a text cell, and the middle of any other.
    [[nodiscard]] GVec2f cellContentPoint(TableCell& cell, std::size_t charIndex);
    /// Moves the children that stand in cells to their places, and hides those out of view.
    void placeObjects() const;

    TableStyle style;
    TableAxis columns;
    TableAxis rows;

private:
    void measureAxis(TableAxis& axis, int count, int TableCell::*line, float GVec2f::*direction);

    GObject& m_table;
    const TableGrid& m_grid;
    TableGrid::Cells m_childCells;
    GVec2f m_measuredSize;
    bool m_measured = false;
};

} // namespace tessarine::viewer
