/*
 * Offers a press first to the page indicator, then to the scroller and the cell below it. A move
 * goes to the scroller, which decides whether it is a drag, and only a drag reaches the cells. A
 * release either taps a cell or lets the scroller pick a line, after which the table flies there.
 * Handlers may run scripts that replace cells or the scroller, so shared pointers keep those in
 * use alive.
 */
#include "viewer/widgets/table/input/TableInput.h"

#include "viewer/core/Engine.h"
#include "viewer/core/scene/Actions.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer {

void TableInput::readParams() {
    // The new scroller is made before the old one is replaced, and the old one lives on until its
    // press is handed over.
    const std::shared_ptr<Scrollig> former = std::exchange(m_scroller, Scrollig::create(m_table));
    if (former)
        m_scroller->goOnFrom(*former);
    m_indicator.emplace(m_table);
}

// Gives a share, so the cell outlasts its removal while its content handles an event. Points
// outside the cut box find nothing.
std::shared_ptr<TableCell> TableInput::cellAt(GVec2f point) const {
    TableCell* cell = m_table.cutBox().shows(point) ? m_table.layout().cellAtPoint(point) : nullptr;
    return cell ? cell->shared_from_this() : nullptr;
}

bool TableInput::passToContent(const TableCell& cell, Handler handler, const PointerEvent& local) {
    // A cell without an object counts as having handled the event.
    if (!cell.showsObject())
        return true;
    GObject& object = *cell.object;
    // The former value is put back at the end, so a nested call does not clear the flag for the
    // outer one.
    const bool wasBusy = std::exchange(m_busy, true);
    bool taken = false;
    if (cell.kind == TableCell::Kind::Object) {
        taken = object.pointerRoute().offer(handler, local);
    } else {
        // An object drawn by reference may be hidden, as templates are, so it is shown just while
        // it gets the event.
        const bool wasVisible = std::exchange(object.visible, true);
        // It is drawn without its position, which only an object that carries its children takes off again.
        const GVec2f place = object.carriesChildren ? object.position() : GVec2f();
        // With the pointer at 130 and the object's place at 100, it hears of 30, or of 50 if it
        // carries its children and has position 20.
        taken = object.pointerRoute().offer(handler,
                                            {local.pos - m_table.layout().objectPlace(cell) + place, local.pressed});
        object.visible = wasVisible;
    }
    m_busy = wasBusy;
    // What lies right below it is its row.
    return taken || (object.takesInput() && !object.keepsInput());
}

bool TableInput::press(const PointerEvent& event) {
    const PointerEvent local = m_table.toLocal(event);
    if (m_indicator->press(local.pos))
        return true;
    const bool onTable = m_table.hitTest(local.pos);
    // Called off the table as well, where it clears what the former press left behind.
    m_scroller->press(local.pos, onTable && event.pressed);
    if (onTable) {
        m_table.engine().press.hold(m_table);
        // Else what it lies in would be dragged.
        follow();
        m_table.state(GTable::State::Press);
    }
    const std::shared_ptr<TableCell> cell = cellAt(local.pos);
    m_touched = cell;
    return cell && passToContent(*cell, &GObject::mouseDn, local);
}

void TableInput::follow() {
    // A follower that is already set keeps its place.
    if (Press& press = m_table.engine().press; !press.follower && m_scroller->canScroll())
        press.follower = &m_table;
}

bool TableInput::move(const PointerEvent& event) {
    const PointerEvent local = m_table.toLocal(event);
    const Scrollig::Move move = m_scroller->move(local.pos);
    if (move == Scrollig::Move::NotPressed || move == Scrollig::Move::Waiting)
        return move == Scrollig::Move::Waiting;
    if (move == Scrollig::Move::Began)
        m_table.GObject::mouseDn(event);
    follow();
    m_table.state(GTable::State::Drag);
    const std::shared_ptr<TableCell> under = cellAt(local.pos);
    for (const auto& cell : m_table.layout().cellsInView()) {
        // Children hear of each drag wherever the pointer is; rows drawn by reference hear only
        // when they lie under it.
        if (cell->kind == TableCell::Kind::Object || cell == under)
            passToContent(*cell, &GObject::mouseMv, local);
    }
    return true;
}

bool TableInput::release(const PointerEvent& event) {
    const PointerEvent local = m_table.toLocal(event);
    // Held because the state changes and the tap may lead to readParams, which replaces the
    // member.
    const std::shared_ptr<Scrollig> scroller = m_scroller;
    const bool wasPressed = scroller->isPressed();
    bool tapped = false;
    if (wasPressed && m_table.isVisible() && scroller->isTap(local.pos)) {
        m_table.state(GTable::State::Press);
        tapped = tap(local);
    } else {
        for (const auto& cell : m_table.layout().cellsInView()) {
            // The release was no tap, so buttons in view are told that their press is lost.
            if (cell->showsObject() && cell->object->getType() == TypeCode::Button)
                cell->object->onPressLost();
        }
    }
    if (wasPressed) {
        // A tap rules out a flick, so the table just snaps.
        scroller->release(!tapped);
        m_table.fly();
    }
    return tapped;
}

bool TableInput::passTap(const PointerEvent& event) {
    // The cell may have been removed since the press; then there is nothing to tell.
    const std::shared_ptr<TableCell> cell = m_touched.lock();
    // What lay above the table may have taken the press.
    return cell && cell->kind == TableCell::Kind::Reference && cell->object &&
           cell->object->pointerRoute().knowsPress() && passToContent(*cell, &GObject::tap, m_table.toLocal(event));
}

void TableInput::letGo() {
    const std::shared_ptr<Scrollig> scroller = m_scroller;
    if (!scroller->isPressed())
        return;
    // The pointer's end was not seen here, so the drag ends without a flick.
    scroller->release(false);
    m_table.fly();
}

bool TableInput::tap(const PointerEvent& local) {
    const std::shared_ptr<TableCell> cell = cellAt(local.pos);
    if (!cell)
        return false;
    // A child that refuses the release ends the tap, while a row drawn by reference is selected
    // all the same.
    if (!passToContent(*cell, &GObject::mouseUp, local) && cell->kind == TableCell::Kind::Object)
        return false;
    if (!cell->showsObject() && !cell->linkGroup.empty())
        openUrl(m_table, cell->linkGroup);
    m_table.moveCursor(cell->column, cell->row, true);
    // Set before the "tapst" objects, so touchedCell already names this cell when they react.
    m_touched = cell;
    m_table.setStateObjects("tapst");
    return true;
}

} // namespace tessarine::viewer
