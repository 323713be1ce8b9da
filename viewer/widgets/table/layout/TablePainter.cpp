/*
 * Draws one cell at a time from the boxes that the layout gives. `drawCell` goes from back to
 * front: background, content by kind, overlay, then the separators toward the neighbours. The
 * layout must be measured beforehand, since nothing here calls `measure`.
 */
#include "viewer/widgets/table/layout/TablePainter.h"

#include "viewer/widgets/basic/Look.h"

namespace tessarine::viewer {

void TablePainter::drawCell(TableCell& cell) const {
    const GRectf box = m_layout.innerBox(cell.row, cell.column);
    drawAt(m_render, m_style.background, m_layout.cellBox(cell.row, cell.column).centre() + m_style.backgroundShift);
    if (cell.kind == TableCell::Kind::Text)
        drawText(cell, box);
    else if (cell.kind == TableCell::Kind::Image)
        drawImage(cell, box);
    else if (cell.kind == TableCell::Kind::Reference && cell.object)
        drawReference(cell, *cell.object);
    drawAt(m_render, cell.overlay, box.centre());
    // An empty cell still gets its background and overlay, but no separators.
    if (cell.kind != TableCell::Kind::Nothing)
        drawSeparators(cell);
}

void TablePainter::drawText(TableCell& cell, GRectf box) const {
    m_layout.format(cell);
    // The cell's own color wins over both colors of the style, whether the cell is marked as
    // alternate or not.
    m_render.setColor(cell.color.value_or(cell.mark & TableCell::kAlternate ? m_style.alternateColor : m_style.color));
    cell.text.draw(m_render, {box.x, box.y});
    if (cell.mark & TableCell::kCrossed)
        drawStrike(cell, box);
}

void TablePainter::drawStrike(const TableCell& cell, GRectf box) const {
    // Without an image a plain line is drawn. Returning here also keeps a width of 0 out of the
    // division below.
    if (m_style.strikeImage.w() <= 0) {
        m_render.setRGB(cell.mark & TableCell::kAlternate ? m_style.alternateStrikeColor : m_style.strikeColor);
        cell.text.drawStrike(m_render, GVec2f{box.x, box.y} + m_style.strikeShift, m_style.strikeThickness);
        return;
    }
    const DrawScope scope(m_render);
    const GVec2f centre = box.centre() + m_style.strikeShift;
    m_render.translate(centre.x, centre.y);
    // Only the width is stretched to the text: a text of 120 and an image of 40 give a factor of
    // 3, and the height stays.
    m_render.scale(cell.text.size().x / m_style.strikeImage.w(), 1);
    m_style.strikeImage.draw(m_render);
}

void TablePainter::drawImage(TableCell& cell, GRectf box) const {
    const DrawScope scope(m_render);
    const float scale = m_layout.fitScale(cell);
    m_render.translate(box.centre().x, box.centre().y);
    m_render.scale(scale, scale);
    // Multiplied with the alpha already in force: 0.8 with a `crossedAlpha` of 0.5 gives 0.4.
    if (cell.mark & TableCell::kCrossed)
        m_render.setAlpha(m_render.alpha() * m_style.crossedAlpha);
    cell.image.colors = cell.color.value_or(kWhite);
    cell.image.draw(m_render);
}

// Borrows an object for one drawing. Its visibility, position and scale are saved before the
// message goes out, so changes that the object makes to them in answer are undone as well.
void TablePainter::drawReference(const TableCell& cell, GObject& object) const {
    const bool wasVisible = object.visible;
    const GVec2f position = object.position();
    const GVec2f ownScale{object.sx(), object.sy()};
    const float scale = m_layout.fitScale(cell);
    object.say(&cell.table, kCellDrawing, 0);
    // A hidden object is drawn too. Its position is set to zero because the translation below
    // already carries the place, and the scale is set before `objectPlace` measures the object.
    object.visible = true;
    object.setPosition({});
    object.setScale(scale, scale);

    const DrawScope scope(m_render);
    const GVec2f place = m_layout.objectPlace(cell);
    m_render.translate(place.x, place.y);
    object.draw(m_render);

    object.visible = wasVisible;
    object.setPosition(position);
    object.setScale(ownScale.x, ownScale.y);
}

// Looks only to the left and upward, so a border between two cells is drawn once, by the right or
// lower one. The neighbour must be in view and not empty, which leaves the outer edges of the
// shown cells without separators.
void TablePainter::drawSeparators(const TableCell& cell) const {
    const auto isShown = [this](const TableCell* other) {
        return other && other->kind != TableCell::Kind::Nothing && m_layout.isInView(*other);
    };
    const GRectf box = m_layout.cellBox(cell.row, cell.column);
    if (isShown(m_grid.at(cell.row, cell.column - 1)))
        drawAt(m_render, m_style.verticalSeparator, GVec2f{box.x, box.centre().y} + m_style.contentShift);
    if (isShown(m_grid.at(cell.row - 1, cell.column)))
        drawAt(m_render, m_style.horizontalSeparator, GVec2f{box.centre().x, box.y} + m_style.contentShift);
}

void TablePainter::drawCursor(const TableCell& cell) const {
    drawAt(m_render, m_style.cursor, m_layout.cellBox(cell.row, cell.column).centre() + m_style.cellMargin);
}

void TablePainter::drawOutlines() const {
    constexpr IGColor kBlue = IGColor::fromRgb(0x0000FF);
    // Goes by lines and not by cells, so places where the grid holds no cell are framed too.
    for (const int row : m_layout.rows.linesInView()) {
        for (const int column : m_layout.columns.linesInView()) {
            drawOutline(m_render, m_layout.innerBox(row, column), kBlack);
            drawOutline(m_render, m_layout.cellBox(row, column), kBlue);
        }
    }
}

void TablePainter::drawOutline(IGRender& render, GRectf box, IGColor color) {
    render.setHighlight(color);
    render.drawRectFrame(box.x, box.y, box.w, box.h);
}

} // namespace tessarine::viewer
