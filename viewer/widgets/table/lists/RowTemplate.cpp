#include "viewer/widgets/table/lists/RowTemplate.h"

#include "viewer/core/DrawScope.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/widgets/basic/GButton.h"
#include "viewer/widgets/table/GTable.h"
#include "viewer/widgets/table/layout/TablePainter.h"

#include <list>

namespace tessarine::viewer {

StateNames RowTemplate::stateNames() const {
    static constexpr std::string_view kNames[] = {"idle"};
    return kNames;
}

bool RowTemplate::init() {
    if (!GObject::init())
        return false;
    visible = false;
    return true;
}

void RowTemplate::timer(float dt) {
    forEachChild([dt](GObject& child) { child.timer(dt); });
}

void RowTemplate::draw(IGRender& render) {
    if (!visible)
        return;
    std::list<GButton::Disguise> released;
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

bool RowTemplate::fillTouched() {
    if (visible && touchedRow() >= 0)
        fill(touchedRow());
    return visible;
}

} // namespace tessarine::viewer
