/*
 * Lets one object stand in for every row of a table. The table announces a cell through say(),
 * which remembers the table and fills the children from that row, and draw() then paints them.
 * Pointer events fill the children again, from the touched row. Both paths put button disguises on
 * for the length of one call.
 */
#include "viewer/widgets/table/lists/RowTemplate.h"

#include "viewer/core/DrawScope.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/basic/GButton.h"
#include "viewer/widgets/table/GTable.h"
#include "viewer/widgets/table/layout/TablePainter.h"

#include <list>

namespace tessarine::viewer {

StateNames RowTemplate::stateNames() const {
    static constexpr StateName kStates[] = {{0, "idle"}};
    return kStates;
}

void RowTemplate::readParams() {
    visible = false;
}

void RowTemplate::timer(float dt) {
    forEachChild([dt](GObject& child) { child.timer(dt); });
}

void RowTemplate::draw(IGRender& render) {
    if (!visible)
        return;
    // drawnRow() may be -1 here, so an override of disabledButton() has to accept that, although
    // inTouchedRow() passes no negative row.
    const GButton::Disguise disabled(getParamObject<GButton>(disabledButton(drawnRow())), GButton::State::Disable);
    std::list<GButton::Disguise> released;
    // The rows share their buttons, so a press would show in each of them. With row 2 touched, row
    // 5 draws a held button as Up and row 2 keeps its look.
    if (drawnRow() >= 0 && drawnRow() != touchedRow()) {
        for (const std::string_view key : rowButtons()) {
            if (auto* button = getParamObject<GButton>(key); button && button->isHeldOrHovered())
                released.emplace_back(button, GButton::State::Up);
        }
    }
    const DrawScope scope(render);
    render.setAlpha(render.alpha() * rowAlpha());
    GObject::draw(render);
}

int RowTemplate::say(GObject* from, Message message, int) {
    if (message == TablePainter::kCellDrawing && from && from->as<GTable>()) {
        m_table = from;
        if (drawnRow() >= 0)
            fill(drawnRow());
    }
    return 0;
}

GTable* RowTemplate::table() const {
    return static_cast<GTable*>(m_table.get());
}

int RowTemplate::drawnRow() const {
    return table() ? table()->currentCellIndex() : -1;
}

int RowTemplate::touchedRow() const {
    return table() ? table()->touchedCellIndex() : -1;
}

template <typename Handler>
bool RowTemplate::inTouchedRow(Handler handler) {
    if (!visible)
        return false;
    // The children still hold the row that was filled last. After drawing rows 0 to 4, a press in
    // row 1 would act on row 4 without this.
    const int row = touchedRow();
    if (row >= 0)
        fill(row);
    const GButton::Disguise disabled(row >= 0 ? getParamObject<GButton>(disabledButton(row)) : nullptr,
                                     GButton::State::Disable);
    return handler();
}

bool RowTemplate::mouseDn(const PointerEvent& event) {
    return inTouchedRow([&] { return GObject::mouseDn(event); });
}

bool RowTemplate::mouseMv(const PointerEvent& event) {
    return inTouchedRow([&] { return GObject::mouseMv(event); });
}

bool RowTemplate::mouseUp(const PointerEvent& event) {
    return inTouchedRow([&] { return GObject::mouseUp(event); });
}

bool RowTemplate::tap(const PointerEvent& event) {
    return inTouchedRow([&] { return GObject::tap(event); });
}

} // namespace tessarine::viewer
