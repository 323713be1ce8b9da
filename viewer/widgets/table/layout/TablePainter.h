#pragma once

#include "viewer/widgets/table/layout/TableLayout.h"

namespace tessarine::viewer {

/// Draws the cells of a table for one frame.
class TablePainter {
public:
    /// What a table says to an object just before it draws it in a cell; the object asks for `currentCellIndex`.
    static constexpr Message kCellDrawing{17};

    TablePainter(IGRender& render, TableLayout& layout, const TableGrid& grid)
        : m_render(render), m_layout(layout), m_style(layout.style), m_grid(grid) {}

    /// With its background and separators. Children of the table draw themselves.
    void drawCell(TableCell& cell) const;
    void drawCursor(const TableCell& cell) const;
    /// The debug frames of every position in view.
    void drawOutlines() const;
    static void drawOutline(IGRender& render, GRectf box, IGColor color);

private:
    void drawText(TableCell& cell, GRectf box) const;
    void drawStrike(const TableCell& cell, GRectf box) const;
    void drawImage(TableCell& cell, GRectf box) const;
    void drawReference(const TableCell& cell, GObject& object) const;
    void drawSeparators(const TableCell& cell) const;

    IGRender& m_render;
    TableLayout& m_layout;
    const TableStyle& m_style;
    const TableGrid& m_grid;
};

} // namespace tessarine::viewer
