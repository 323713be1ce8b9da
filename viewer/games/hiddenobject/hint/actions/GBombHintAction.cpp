/*
 * Shakes the stage while it reports randomly picked objects as found, one by one. `begin` picks
 * them and notes where the stage rests, `timer` shakes and spaces out the blasts, and `end` puts
 * the stage back. One stopwatch serves the waits before, between and after the blasts, so each
 * blast restarts it.
 */
#include "viewer/games/hiddenobject/hint/actions/GBombHintAction.h"

#include "viewer/games/hiddenobject/Messages.h"
#include "viewer/games/hiddenobject/Pick.h"
#include "viewer/games/hiddenobject/hint/GHiddenHint.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"

#include <algorithm>

namespace tessarine::viewer::hidden {
namespace {

constexpr int kUsualCount = 5;
constexpr int kUsualReach = 10;

} // namespace

// `m_count` is set from `m_wanted`, which must stay declared before it. The reach is clamped so
// that the range in `shake` is at least 1 and at most `Random::kMax + 1`.
GBombHintAction::GBombHintAction(GHiddenHint& hint, const GData& element)
    : GAction(hint), m_wanted(element.getInt("num", kUsualCount)), m_count(m_wanted),
      m_reach(std::clamp(element.getInt("dev", kUsualReach), 0, Random::kMax / 2)),
      m_shakeInterval(element.getFloat("dtm")), m_timeBefore(element.getFloat("btm")),
      m_timeBetween(element.getFloat("etm")), m_timeAfter(element.getFloat("wtm")) {}

GAction::Progress GBombHintAction::begin(const HintContext& context) {
    m_targets = pickSome<Handle<GHiddenObject>>(context.candidates, m_count, random());
    if (m_targets.empty())
        return Progress::Failed;
    m_count = static_cast<int>(m_targets.size());
    m_stage = &m_targets.front()->getStage();
    m_rest = m_stage->position();
    m_blasts = 0;
    m_sinceShake = 0;
    m_watch.restart();
    return Progress::Running;
}

bool GBombHintAction::timer(float dt) {
    shake(dt);
    if (m_blasts == m_targets.size())
        return m_watch.passes(m_timeAfter, dt);
    if (m_watch.passes(m_blasts == 0 ? m_timeBefore : m_timeBetween, dt))
        blast();
    return false;
}

void GBombHintAction::shake(float dt) {
    if ((m_sinceShake += dt) < m_shakeInterval || !m_stage)
        return;
    // Keeps the surplus: with an interval of 50 and 60 gone by, 10 count toward the next shake.
    m_sinceShake -= m_shakeInterval;
    // A reach of 10 gives `below(21) - 10`, from -10 to 10. The offset is added to the resting
    // place, so shakes do not add up.
    const auto offset = [this] { return static_cast<float>(random().below(2 * m_reach + 1) - m_reach); };
    m_stage->setPosition(m_rest + GVec2f{offset(), offset()});
}

void GBombHintAction::blast() {
    m_watch.restart();
    // The index moves on even if the object is gone, so such a target uses up its turn and the
    // hint can still end.
    GHiddenObject* target = m_targets[m_blasts++];
    if (!target)
        return;
    target->say(&hint(), kFound, 0);
    if (GHiddenObject* partner = target->linkedObject())
        partner->say(&hint(), kFound, 0);
}

void GBombHintAction::end() {
    if (m_stage)
        m_stage->setPosition(m_rest);
}

} // namespace tessarine::viewer::hidden
