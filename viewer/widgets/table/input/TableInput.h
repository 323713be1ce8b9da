#pragma once

#include "viewer/widgets/table/cells/TableCell.h"
#include "viewer/widgets/table/input/PageIndicator.h"
#include "viewer/widgets/table/input/Scrollig.h"

namespace tessarine::viewer {

/// Shares the pointer out between a table's page indicator, its scroller and the contents of its cells. Events are in
/// the coordinates of the table's parent, and true means that the table has handled one.
class TableInput {
public:
    explicit TableInput(GTable& table) : m_table(table) { readParams(); }

    void readParams();
    bool press(const PointerEvent& event);
    bool move(const PointerEvent& event);
    bool release(const PointerEvent& event);
    /// To the row that was pressed, if it is drawn by reference. Those that are children hear of taps as anywhere.
    bool passTap(const PointerEvent& event);
    /// The release has come elsewhere.
    void letGo();

    /// A share of it, since the scripts that it sets off may make a new one.
    [[nodiscard]] std::shared_ptr<Scrollig> scroller() const { return m_scroller; }
    [[nodiscard]] const PageIndicator& indicator() const { return *m_indicator; }
    /// The one that was pressed or tapped last.
    [[nodiscard]] const TableCell* touchedCell() const { return m_touched.lock().get(); }
    /// While an event is inside a cell's content.
    [[nodiscard]] bool isBusy() const { return m_busy; }
    void liftProtection() { m_busy = false; }

private:
    using Handler = bool (GObject::*)(const PointerEvent&);

    [[nodiscard]] std::shared_ptr<TableCell> cellAt(GVec2f point) const;
    bool passToContent(const TableCell& cell, Handler handler, const PointerEvent& local);
    /// Once it can scroll, a drag must hear of its end, whatever lies under the pointer then.
    void follow();
    bool tap(const PointerEvent& local);

    GTable& m_table;
    std::shared_ptr<Scrollig> m_scroller;
    std::optional<PageIndicator> m_indicator;
    std::weak_ptr<TableCell> m_touched;
    bool m_busy = false;
};

} // namespace tessarine::viewer
