#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

class GTable;

/// The row of dots under a table, one for each page of columns.
class PageIndicator {
public:
    explicit PageIndicator(GTable& table);

    void draw(IGRender& render) const;
    /// Flies the table to the page of the dot at a point; false when there is none.
    bool press(GVec2f point) const;

private:
    [[nodiscard]] int pageWidth() const;
    [[nodiscard]] int activePage() const;
    /// Those whose first column holds a cell.
    [[nodiscard]] std::vector<int> shownPages() const;
    /// A page's dot, when so many are shown.
    [[nodiscard]] GRectf dotBox(int page, std::size_t shown) const;

    GTable& m_table;
    GClip m_active;
    GClip m_inactive;
    GVec2f m_shift;
    int m_gap;
};

} // namespace tessarine::viewer
