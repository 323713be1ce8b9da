/*
 * Moves portions into and out of a table and judges, from positions on the screen, when one should
 * shrink, go in or come out. A call to use() has to come first, since it sets the table, the
 * direction and the count that the rest depend on. Without a table, portions that are put in are
 * still counted and given their state, but none is claimed or shrunk.
 */
#include "viewer/games/puzzles/patchwork/Tray.h"

namespace tessarine::viewer::patchwork {
namespace {

constexpr float kPullDistance = 20;
/// A portion of which no more than this share is on the screen counts as lost.
constexpr float kLostShare = 0.2F;

// Being out along one axis is enough. For a portion 100 wide on a screen from 0 to 800, that means
// a left edge at 780 or beyond, or at -80 or before. It needs a parent, which claims() checks
// first.
bool isLost(Portion& portion) {
    const GVec2f extent{portion.extent().x * portion.turnScale.x, portion.extent().y * portion.turnScale.y};
    const GVec2f corner = portion.parent()->localToScreen(portion.position() - extent * 0.5F);
    const GObject& root = portion.getRoot();
    const auto isBeyond = [](float start, float size, float screenStart, float screenSize) {
        return screenStart >= start + (1 - kLostShare) * size || screenStart + screenSize <= start + kLostShare * size;
    };
    return isBeyond(corner.x, extent.x * portion.getAbsScaleX(), root.x, root.w * root.sx()) ||
           isBeyond(corner.y, extent.y * portion.getAbsScaleY(), root.y, root.h * root.sy());
}

} // namespace

void Tray::use(GTable* table) {
    m_table = table;
    m_count = 0;
    // A grid with as many columns as rows counts as vertical.
    m_vertical = table && table->grid().columns() <= table->grid().rows();
}

void Tray::putIn(Portion& portion) {
    // A table that centres its contents goes by their box, and a portion is drawn around its middle.
    portion.px = portion.w / 2;
    portion.py = portion.h / 2;
    if (GTable* table = m_table; table && !portion.isDestroyed()) {
        const TableCell* under =
            isOver(portion) ? table->layout().cellAtPoint(table->screenToLocal(portion.localToScreen())) : nullptr;
        // A portion over a cell goes there. Otherwise the count picks the place: with 3 already in
        // a vertical table, row 3 of column 0. If the table refuses that, a cell is added.
        if (under)
            table->setObjectCell(under->row, under->column, portion);
        else if (!table->setObjectCell(m_vertical ? m_count : 0, m_vertical ? 0 : m_count, portion))
            table->addObjectCell(portion);
        table->layout().placeObjects();
    }
    ++m_count;
    portion.state(Portion::State::InTable);
}

void Tray::takeOut(Portion& portion) {
    // Keeps the count from falling for a portion that is not in the table.
    if (!portion.isInTable())
        return;
    --m_count;
    if (GTable* table = m_table) {
        table->liftCellProtection();
        table->delCellOf(table->findObjectCell(portion));
    }
    portion.setScale(1, 1);
    portion.visible = true;
}

float Tray::fitScale(const Portion& portion) const {
    if (!m_table)
        return 1;
    const TableLayout& layout = m_table->layout();
    const GVec2f window = GVec2f{m_table->w, m_table->h} - layout.style.margin * 2;
    const auto fit = [](float room, int cells, float cellMargin, float size) {
        const float cell = room / static_cast<float>(std::max(cells, 1));
        // A room of 300 for 3 cells with a margin of 5 and a size of 150 gives (100 - 10) / 150 =
        // 0.6. What is no larger than the bare cell keeps its scale.
        return cell < size && size > 0 ? (cell - 2 * cellMargin) / size : 1;
    };
    return std::min(fit(window.x, layout.columns.visible, layout.style.cellMargin.x, portion.w),
                    fit(window.y, layout.rows.visible, layout.style.cellMargin.y, portion.h));
}

GRectf Tray::windowOnScreen() const {
    const TableLayout& layout = m_table->layout();
    const GVec2f start = m_table->localToScreen(layout.origin());
    const GVec2f end =
        m_table->localToScreen(layout.origin() + GVec2f{m_table->w, m_table->h} - layout.style.margin * 2);
    return {start.x, start.y, end.x - start.x, end.y - start.y};
}

void Tray::shrinkIfNear(Portion& portion) const {
    if (!m_table || !portion.joined.empty())
        return;
    const GRectf window = windowOnScreen();
    const GVec2f at = portion.localToScreen();
    // Measured only across the table's direction, and negative between its two edges.
    const float distance = m_vertical ? std::max(window.x - at.x, at.x - window.right())
                                      : std::max(window.y - at.y, at.y - window.bottom());
    portion.nearTable = distance < 0 || distance < m_settings.tableReach;
    const float least = m_settings.focusScale * fitScale(portion);
    // The scale runs evenly from the least at the edge to 1 at full reach, so the size does not
    // jump there: with a least of 0.5 and a reach of 200, a distance of 100 gives 0.75.
    const float scale = !portion.nearTable ? 1
                        : distance < 0     ? least
                                           : least + (1 - least) * distance / m_settings.tableReach;
    portion.turnScale = {scale, scale};
}

bool Tray::isOver(const Portion& portion) const {
    return m_table && windowOnScreen().strictlyContains(portion.localToScreen());
}

bool Tray::claims(Portion& portion) const {
    return m_table && portion.parent() && portion.joined.empty() && (isOver(portion) || isLost(portion));
}

bool Tray::letsGo(GVec2f pull) const {
    const bool scrolls = m_table && (m_vertical ? m_table->grid().lastRow() >= m_table->layout().rows.visible
                                                : m_table->grid().lastColumn() >= m_table->layout().columns.visible);
    // A pull across the table frees a portion in any case, but one along it only while the table
    // has nothing to scroll.
    return std::abs(m_vertical ? pull.x : pull.y) > kPullDistance ||
           (!scrolls && std::abs(m_vertical ? pull.y : pull.x) > kPullDistance);
}

} // namespace tessarine::viewer::patchwork
