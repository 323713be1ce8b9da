/*
 * Turns the grid, the style and the table's size into places for cells. `invalidate` updates the
 * last lines at once but only marks the sizes as stale; `measure` then recomputes them, and the
 * boxes, hit tests and object places are derived from the two axes. Laying out a text can itself
 * make the sizes stale again when an axis is not fixed, so `measure` has to run again before the
 * boxes are relied on.
 */
#include "viewer/widgets/table/layout/TableLayout.h"

#include "viewer/core/Engine.h"
#include "viewer/core/scene/Extent.h"
#include "viewer/media/fonts/IGFontManager.h"

#include <algorithm>

namespace tessarine::viewer {

void TableLayout::invalidate() {
    m_measured = false;
    columns.last = m_grid.lastColumn();
    rows.last = m_grid.lastRow();
    columns.lastWithCell = m_grid.fillEmpty ? m_grid.columns() - 1 : columns.last;
    rows.lastWithCell = m_grid.fillEmpty ? m_grid.rows() - 1 : rows.last;
    if (style.fit == TableStyle::Fit::Spread) {
        // With three lines in use and room set up for five, `visible` becomes 3, so fixed lines
        // share the window in thirds. `initialVisible` must be at least 1, as `std::clamp` needs
        // its bounds in order.
        for (TableAxis* axis : {&columns, &rows})
            axis->visible = std::clamp(axis->last + 1, 1, axis->initialVisible);
    }
}

void TableLayout::measure() {
    const GVec2f size{m_table.w, m_table.h};
    if (m_measured && m_measuredSize == size)
        return;
    m_measuredSize = size;
    // Columns go first, because the height of a wrapped text, which the rows may need, depends on
    // the width of its column.
    measureAxis(columns, m_grid.columns(), &TableCell::column, &GVec2f::x);
    measureAxis(rows, m_grid.rows(), &TableCell::row, &GVec2f::y);
    m_childCells.clear();
    std::ranges::copy_if(m_grid.cells(), std::back_inserter(m_childCells), [](const auto& cell) {
        return cell->kind == TableCell::Kind::Object || cell->kind == TableCell::Kind::Template;
    });
    // Set last, because `format` may have cleared it while the axes were being measured.
    m_measured = true;
}

// The two member pointers choose the direction, so one body serves both columns and rows. Custom
// sizes win and are cut or filled with 0 to `count`. Otherwise fixed lines share the window
// evenly: 110 with 5 visible and a fraction of 0.5 gives 20 each. Lines that are not fixed grow
// from 0 to their largest cell plus a margin on both sides.
void TableLayout::measureAxis(TableAxis& axis, int count, int TableCell::*line, float GVec2f::*direction) {
    axis.window = m_measuredSize.*direction - 2 * (style.margin.*direction);
    std::vector<float> sizes = axis.customSizes;
    const bool computed = sizes.empty();
    sizes.resize(static_cast<std::size_t>(count),
                 computed && axis.fixed ? axis.window / (static_cast<float>(axis.visible) + axis.fraction) : 0);
    if (computed && !axis.fixed) {
        for (const auto& cell : m_grid.cells()) {
            // A cell outside the grid has no entry in `sizes`.
            if (!m_grid.contains(cell->row, cell->column))
                continue;
            // Only a text that has been broken into lines tells how high it is.
            if (cell->kind == TableCell::Kind::Text)
                format(*cell);
            float& size = sizes[static_cast<std::size_t>((*cell).*line)];
            size = std::max(size, cell->contentSize().*direction + 2 * (style.cellMargin.*direction));
        }
    }
    axis.setSizes(sizes);
    const bool centred = style.fit == TableStyle::Fit::Centre && axis.last < axis.initialVisible - 1;
    axis.centring = centred ? axis.range() / 2 : 0;
}

IGFontManager& TableLayout::selectFont() const {
    IGFontManager& fonts = m_table.engine().fonts;
    fonts.select(style.font, style.fontSize);
    return fonts;
}

void TableLayout::format(TableCell& cell) {
    const GVec2f box = GVec2f{columns.size(cell.column), rows.size(cell.row)} - style.cellMargin * 2;
    const CellText::Format format{.box = box,
                                  .horizontal = style.horizontal,
                                  .vertical = style.vertical,
                                  .wrap = columns.fixed,
                                  .lineSkip = style.lineSkip,
                                  .font = style.font,
                                  .fontSize = style.fontSize};
    // Sizes of an axis that is not fixed can depend on this text, so a true result asks for a new
    // measuring.
    if (cell.text.format(format, selectFont()) && !(columns.fixed && rows.fixed))
        m_measured = false;
}

GRectf TableLayout::cellBox(int row, int column) const {
    return {origin().x + columns.position(column), origin().y + rows.position(row), columns.size(column),
            rows.size(row)};
}

GRectf TableLayout::innerBox(int row, int column) const {
    const GRectf box = cellBox(row, column);
    const GVec2f corner = GVec2f{box.x, box.y} + style.cellMargin + style.contentShift;
    return {corner.x, corner.y, box.w - 2 * style.cellMargin.x, box.h - 2 * style.cellMargin.y};
}

TableGrid::Cells TableLayout::cellsInView() const {
    TableGrid::Cells found;
    const std::vector<int> columnsInView = columns.linesInView();
    for (const int row : rows.linesInView()) {
        for (const int column : columnsInView) {
            // Places without a cell are skipped. The shared pointers keep the cells alive for as
            // long as the caller holds the list.
            if (TableCell* cell = m_grid.at(row, column))
                found.push_back(cell->shared_from_this());
        }
    }
    return found;
}

// Compares the upright box around the turned content with the inner box, and never enlarges.
// Content of 100 by 40 at 90 degrees needs 40 by 100, so room of 50 by 50 gives 0.5.
float TableLayout::fitScale(const TableCell& cell) const {
    if (!style.shrinksContent)
        return 1;
    const float sine = std::abs(std::sin(m_table.angle * kRadiansPerDegree));
    const float cosine = std::abs(std::cos(m_table.angle * kRadiansPerDegree));
    const GVec2f size = cell.contentSize();
    const GRectf room = innerBox(cell.row, cell.column);
    const auto scale = [](float needed, float available) {
        return needed > available && needed > 0 ? available / needed : 1;
    };
    return std::min(scale(sine * size.y + cosine * size.x, room.w), scale(sine * size.x + cosine * size.y, room.h));
}

TableCell* TableLayout::cellAtPoint(GVec2f point) const {
    point = point - origin();
    // A point that lies on no line is looked up as -1.
    return m_grid.at(rows.lineAt(point.y).value_or(-1), columns.lineAt(point.x).value_or(-1));
}

// Uses the unwrapped position, so a cell scrolled out of view yields a point on the edge of the
// window on its side. The margin is taken off before the clamping and comes back with `origin`.
GVec2f TableLayout::cellCentre(const TableCell& cell) const {
    const auto middle = [](const TableAxis& axis, int line, float margin) {
        return std::max(std::min(axis.unwrappedPosition(line) + axis.size(line) / 2 - margin, axis.window), 0.0F);
    };
    return origin() + GVec2f{middle(columns, cell.column, style.margin.x), middle(rows, cell.row, style.margin.y)};
}

GVec2f TableLayout::cellContentPoint(TableCell& cell, std::size_t charIndex) {
    const GRectf box = innerBox(cell.row, cell.column);
    if (cell.kind != TableCell::Kind::Text)
        return box.centre();
    // The character places come from the laid out text, so the layout has to match the present box
    // first.
    format(cell);
    return GVec2f{box.x, box.y} + cell.text.charPosition(charIndex, selectFont());
}

GVec2f TableLayout::objectPlace(const TableCell& cell) const {
    const GObject& object = *cell.object;
    const GVec2f centre = innerBox(cell.row, cell.column).centre();
    // The way from the object's pivot to the middle of what it takes up. Taking it off the cell's
    // centre puts that middle there, while the pivot itself may lie elsewhere.
    const GVec2f middle = object.localToParent(extentOf(object).centre()) - object.position();
    return {style.horizontal == CellText::Align::Centre ? centre.x - middle.x : centre.x,
            style.vertical == CellText::Align::Centre ? centre.y - middle.y : centre.y};
}

void TableLayout::placeObjects() const {
    for (const auto& cell : m_childCells) {
        GObject* object = cell->object;
        if (!object)
            continue;
        // Set for cells out of view too, so this loop must not be narrowed to the cells in view.
        object->isScrolledAway = !isInView(*cell);
        // The scale comes before the place, because `objectPlace` measures the object through its
        // own transform.
        if (cell->kind == TableCell::Kind::Object)
            object->setScale(fitScale(*cell), fitScale(*cell));
        if (cell->hiding == TableCell::Hiding::No)
            object->setPosition(objectPlace(*cell));
    }
}

} // namespace tessarine::viewer
