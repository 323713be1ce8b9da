/*
 * Sends a tail and the light from one randomly picked object to the next, with a bolt at each.
 * `begin` picks the targets and starts the first jump, `timer` carries it on, and `strike` leaves
 * the bolt and starts the next jump. After the last one `timer` waits for the bolt time and then
 * reports the end. The stopwatch is restarted for each jump and for that wait.
 */
#include "viewer/games/hiddenobject/hint/actions/GChainLightingHintAction.h"

#include "viewer/games/hiddenobject/Pick.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"

#include <algorithm>

namespace tessarine::viewer::hidden {
namespace {

constexpr int kUsualFewest = 3;
constexpr int kUsualMost = 6;

} // namespace

// A "max" below "min" is raised to it: 4 and 2 give exactly 4. This needs `m_fewest` to be
// declared before `m_most`.
GChainLightingHintAction::GChainLightingHintAction(GHiddenHint& hint, const GData& element)
    : GAction(hint), m_tail(objectOf(element, "tail")), m_boltTemplate(objectOf(element, "ptr")),
      m_speed(element.getFloat("vel", kUsualSparkSpeed)),
      m_jumpTimeWithoutTail(element.getFloat("dt", kUsualSparkTimeMs)),
      m_boltTime(element.getFloat("tm", kUsualSparkTimeMs)), m_start{element.getFloat("x"), element.getFloat("y")},
      m_fewest(std::max(element.getInt("min", kUsualFewest), 1)),
      m_most(std::max(element.getInt("max", kUsualMost), m_fewest)), m_loops(element.getBool("loop")) {}

GAction::Progress GChainLightingHintAction::begin(const HintContext& context) {
    // With 3 and 6, `below(4)` adds 0 to 3, so from 3 to 6 targets are asked for.
    m_targets =
        pickSome<Handle<GObject>>(context.candidates, m_fewest + random().below(m_most - m_fewest + 1), random());
    if (m_targets.empty())
        return Progress::Failed;
    m_bolts.clear();
    m_index = 0;
    // `beginJump` takes the former goal as its start, so the first jump needs the start point
    // here.
    m_to = m_start;
    beginJump();
    tell(m_tail, "beg");
    return Progress::Running;
}

void GChainLightingHintAction::beginJump() {
    m_watch.restart();
    m_from = m_to;
    const GObject* target = m_targets[m_index];
    // `m_to` then equals `m_from`, and the next jump sets out from the same place.
    if (!m_tail || !target)
        return;
    m_to = m_tail->screenToParent(target->localToScreen());
    m_tail->isMarker = true;
    m_tail->setPosition(m_from);
    aimLight(target->localToScreen());
}

bool GChainLightingHintAction::timer(float dt) {
    m_bolts.advance(dt);
    if (m_index >= m_targets.size())
        return m_watch.passes(m_boltTime, dt);
    const float duration = m_tail ? travelTime(m_to - m_from, m_speed) : m_jumpTimeWithoutTail;
    const bool arrived = m_watch.passes(duration, dt);
    // On arrival the share is exactly 1, so the tail does not overshoot and a duration of 0 is not
    // divided by.
    const float share = arrived ? 1 : m_watch.elapsed() / duration;
    if (m_tail)
        m_tail->setPosition(m_from + (m_to - m_from) * share);
    moveLight(share);
    if (arrived)
        strike();
    return false;
}

void GChainLightingHintAction::strike() {
    if (const GObject* target = m_targets[m_index]; target && m_boltTemplate)
        m_bolts.spawnEffect(m_boltTemplate, *target, {}, m_boltTemplate->angle, m_boltTime);
    // With "loop" the index never stays behind the last target, so `timer` never returns true and
    // the hint has to be ended from outside.
    if (++m_index == m_targets.size() && m_loops)
        m_index = 0;
    if (m_index < m_targets.size())
        return beginJump();
    m_watch.restart();
    tell(m_tail, "stop_birth");
}

void GChainLightingHintAction::end() {
    m_bolts.clear();
    tell(m_tail, "end");
    tell(m_boltTemplate, "end");
}

} // namespace tessarine::viewer::hidden
