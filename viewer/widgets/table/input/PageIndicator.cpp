/*
 * Draws a centred row of dots below a table and turns a press on one into a flight to its page. A
 * page is as many columns as are visible at once, and it has a dot only if row 0 holds a cell in
 * its first column. Drawing and pressing share shownPages and dotBox, so the areas that react
 * match the dots drawn.
 */
#include "viewer/widgets/table/input/PageIndicator.h"

#include "viewer/core/Engine.h"
#include "viewer/widgets/basic/Look.h"
#include "viewer/widgets/table/GTable.h"
#include "viewer/widgets/table/layout/TablePainter.h"

#include <algorithm>

namespace tessarine::viewer {

PageIndicator::PageIndicator(GTable& table)
    : m_table(table), m_active(table.clip),
      m_inactive(table.clip), m_shift{static_cast<float>(table.getParamInt("indXShift")),
                                      static_cast<float>(table.getParamInt("indYShift"))},
      m_gap(table.getParamInt("indWShift") / 2) {
    readLook(m_active, table, "indResOn");
    // Falls back on the active dot's image, which must therefore be read first.
    m_inactive.setRes(table.getParamInt("indResOff") > 0 ? table.getParamInt("indResOff") : m_active.res());
}

int PageIndicator::pageWidth() const {
    return m_table.layout().columns.visible;
}

int PageIndicator::activePage() const {
    const TableAxis& columns = m_table.layout().columns;
    // The last page may overlap the one before it, and a loop counts on past its end.
    const bool atEnd = !columns.loop && columns.first > 0 && columns.first + columns.visible > columns.last;
    // With last 6 and 3 visible, first 4 is at the end and gives 6 / 3 = page 2, where 4 / 3 would
    // give 1. In a loop of 7, first 8 counts as 1, so page 0.
    return (atEnd ? columns.last : columns.first % std::max(columns.count(), 1)) / pageWidth();
}

std::vector<int> PageIndicator::shownPages() const {
    std::vector<int> pages;
    // Without an image for the active dot there are no pages to show, and so nothing to press.
    for (int page = 0; m_active.res() > 0 && page * pageWidth() <= m_table.layout().columns.lastWithCell; ++page) {
        if (m_table.getCell(0, page * pageWidth()))
            pages.push_back(page);
    }
    return pages;
}

GRectf PageIndicator::dotBox(int page, std::size_t shown) const {
    const float pitch = static_cast<float>(m_gap) + m_active.w();
    // In a table 300 wide, three dots with a pitch of 20 start at 120, before the shift and origin
    // are added.
    const GVec2f corner =
        m_shift + m_table.layout().origin() + GVec2f{(m_table.w - pitch * static_cast<float>(shown)) / 2, m_table.h};
    return {corner.x + pitch * static_cast<float>(page), corner.y, pitch, m_active.h()};
}

void PageIndicator::draw(IGRender& render) const {
    const std::vector<int> pages = shownPages();
    for (const int page : pages) {
        const GRectf box = dotBox(page, pages.size());
        drawAt(render, page == activePage() ? m_active : m_inactive, box.centre());
        if (m_table.engine().showFrames)
            TablePainter::drawOutline(render, box, kBlack);
    }
}

bool PageIndicator::press(GVec2f point) const {
    const std::vector<int> pages = shownPages();
    const auto page = std::ranges::find_if(pages, [&](int each) { return dotBox(each, pages.size()).contains(point); });
    if (page == pages.end())
        return false;
    if (*page != activePage()) {
        // With 7 columns and 3 visible, page 2 starts at column 4 instead of 6, so the window
        // stays full.
        int first = std::max(std::min(*page * pageWidth(), m_table.grid().columns() - pageWidth()), 0);
        // Goes back further while the window's last column has no cell in row 0.
        while (first > 0 && !m_table.getCell(0, first + pageWidth() - 1))
            --first;
        m_table.setFirstCol(first);
        m_table.updateTargets();
        m_table.fly();
    }
    // A press on the active dot is used up too, though nothing moves.
    return true;
}

} // namespace tessarine::viewer
