/*
 * Leads pointer events through an object to what it holds. `offer` leaves it to `Press` whether
 * the object's handler runs, and `offerToChildren` tries the children from last to first until one
 * takes the event. The wheel goes the same way, but also stops at a child that merely covers the
 * point.
 */
#include "viewer/core/PointerRoute.h"

#include "viewer/core/Engine.h"

namespace tessarine::viewer {

bool PointerRoute::offer(Handler handler, const PointerEvent& event) {
    return !m_object.isScrolledAway && m_object.engine().press.offer(m_object, m_press, handler, event);
}

bool PointerRoute::offerToChildren(Handler handler, const PointerEvent& event) {
    // What was pressed in view hears of the moves and the release outside too.
    const bool isSeen = !m_object.hasFadedOut() && m_object.cutBox().shows(event.pos);
    return m_object.anyChild(GObject::Order::LastToFirst, [&](GObject& child) {
        return (isSeen || m_object.engine().press.isWithin(child)) && child.pointerRoute().offer(handler, event);
    });
}

bool PointerRoute::offerWheel(Handler handler, const PointerEvent& event) {
    // The cut box and the children are both asked with this point, so it has to be in the
    // coordinates that the children use.
    const PointerEvent inside = m_object.carriesChildren ? m_object.toLocal(event) : event;
    if (!m_object.takesInput() || !m_object.cutBox().shows(inside.pos))
        return false;
    bool isUsed = false;
    m_object.anyChild(GObject::Order::LastToFirst, [&](GObject& child) {
        isUsed = child.pointerRoute().offer(handler, inside);
        // It may have no use for the wheel itself.
        return isUsed || child.pointerRoute().coversAt(inside.pos);
    });
    return isUsed;
}

bool PointerRoute::offerToHit(Handler handler, const PointerEvent& event, void (*onHit)(GObject&)) {
    // `onHit` runs even for an object that doesn't keep its input; the answer is then false, as if
    // nothing had been hit.
    return m_object.routePointer(handler, event, m_object.takesInput(), [&](GVec2f point) {
        if (!onHit || !m_object.hitTest(point))
            return false;
        onHit(m_object);
        return m_object.keepsInput();
    });
}

bool PointerRoute::knowsPress() const {
    return m_object.engine().press.isKnown(m_press);
}

bool PointerRoute::isPressForeign(GVec2f point) const {
    // The first test looks at where the press began, the second at where the event is now. Both
    // places must lie on the object.
    return m_object.engine().press.wasAbove(m_object, m_press) && m_object.hitTest(point);
}

bool PointerRoute::coversAt(GVec2f point) const {
    if (!m_object.takesInput() || m_object.isMarker || m_object.isScrolledAway)
        return false;
    const GVec2f local = m_object.globalToLocal(point);
    const GVec2f inside = m_object.carriesChildren ? local : point;
    // An object that passes presses on can still cover the point through a child.
    return (m_object.keepsInput() && m_object.hitTest(local)) ||
           m_object.anyChild(GObject::Order::LastToFirst,
                             [inside](GObject& child) { return child.pointerRoute().coversAt(inside); });
}

} // namespace tessarine::viewer
