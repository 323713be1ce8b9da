/*
 * Flies a tail and the light to the target in a straight line, then shows a pointer there for a
 * set time. `timer` goes from `Flying` through `Arrived` to `Pointing`, and only the last can end
 * the hint. The stopwatch measures first the flight and then the pointing.
 */
#include "viewer/games/hiddenobject/hint/actions/GFlyingSparkHintAction.h"

#include "viewer/games/hiddenobject/object/GHiddenObject.h"

namespace tessarine::viewer::hidden {

GFlyingSparkHintAction::GFlyingSparkHintAction(GHiddenHint& hint, const GData& element)
    : GAction(hint), m_tail(objectOf(element, "tail")), m_pointer(objectOf(element, "ptr")),
      m_speed(element.getFloat("vel", kUsualSparkSpeed)),
      m_pointingTime(element.getFloat("tm", kUsualSparkTimeMs)), m_start{element.getFloat("x"), element.getFloat("y")} {
}

GAction::Progress GFlyingSparkHintAction::begin(const HintContext& context) {
    m_target = context.target;
    if (!m_target)
        return Progress::Failed;
    const GVec2f onScreen = m_target->localToScreen();
    // The goal is fixed here, so the flight does not follow a target that moves. Without a tail
    // the way only sets how long the light takes.
    m_destination = m_tail ? m_tail->screenToParent(onScreen) : onScreen;
    m_phase = Phase::Flying;
    m_watch.restart();
    for (GObject* marker : {m_tail.get(), m_pointer.get()}) {
        if (marker)
            marker->isMarker = true;
    }
    if (m_tail)
        m_tail->setPosition(m_start);
    tell(m_tail, "beg");
    aimLight(onScreen);
    return Progress::Running;
}

bool GFlyingSparkHintAction::timer(float dt) {
    if (m_phase == Phase::Pointing)
        return m_watch.passes(m_pointingTime, dt);
    m_phase == Phase::Flying ? fly(dt) : point();
    return false;
}

void GFlyingSparkHintAction::fly(float dt) {
    const float duration = travelTime(m_destination - m_start, m_speed);
    // `Arrived` lasts until the next call, so the tail is placed at its goal in one step and the
    // pointer appears in the following one.
    if (m_watch.passes(duration, dt))
        m_phase = Phase::Arrived;
    const float share = m_phase == Phase::Arrived ? 1 : m_watch.elapsed() / duration;
    if (m_tail)
        m_tail->setPosition(m_start + (m_destination - m_start) * share);
    moveLight(share);
}

void GFlyingSparkHintAction::point() {
    m_phase = Phase::Pointing;
    m_watch.restart();
    tell(m_tail, "stop_birth");
    // Uses the target's present place, not the stored goal. If the target is gone, the pointer
    // begins where it was.
    if (m_pointer && m_target)
        m_pointer->setScreenPos(*m_target, {});
    tell(m_pointer, "beg");
}

void GFlyingSparkHintAction::end() {
    tell(m_tail, "end");
    tell(m_pointer, "end");
}

} // namespace tessarine::viewer::hidden
