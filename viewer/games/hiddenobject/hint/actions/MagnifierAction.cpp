/*
 * Lays a glass and its lens over the scene and, on each tick, lifts the unfound targets beneath
 * the glass to a depth between the two. begin() checks the context, stores the glass's parent and
 * the lens's depth, and moves both parts among the target's siblings. timer() keeps the lens on
 * the glass and renews the lift. end() undoes all this from what begin() has stored.
 */
#include "viewer/games/hiddenobject/hint/actions/MagnifierAction.h"

#include "viewer/base/Log.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"

namespace tessarine::viewer::hidden {
namespace {

/// By their upright boxes, centred on their positions; edges count.
bool overlap(const GObject& one, const GObject& other) {
    const auto reach = [](const GObject& object) {
        // A mirrored object may have a negative scale, so its size is taken without the sign: 40
        // wide at scale -0.5 reaches 10 to each side.
        return GVec2f{std::abs(object.sx()) * object.w, std::abs(object.sy()) * object.h} * 0.5F;
    };
    const GVec2f sum = reach(one) + reach(other);
    return std::abs(one.x - other.x) <= sum.x && std::abs(one.y - other.y) <= sum.y;
}

} // namespace

MagnifierAction::MagnifierAction(GHiddenHint& hint, const GData& element)
    : GAction(hint), m_start{element.getFloat("x0"), element.getFloat("y0")},
      m_time(element.getFloat("time", kUsualShowTimeMs)), m_showsAll(element.getInt("hint_all") != 0) {}

GAction::Progress MagnifierAction::begin(const HintContext& context) {
    GObject* glass = context.display;
    if (glass && glass->children().empty())
        glass->log("GObject::object> wrong index i=%d", 0);
    if (!glass || glass->children().empty() || !glass->parent() || !context.target)
        return Progress::Failed;
    m_targets = {context.target};
    setTargets(context.candidates);
    if (!m_showsAll)
        logMessage("Target hidden object name = %s", context.target->getNameOrUnknown());

    m_glass = glass;
    m_glassHome = glass->parent();
    m_lens = glass->children().front();
    // A gap of two leaves a depth for the lifted objects: with the glass at 10 the lens goes to
    // 12, and liftWhatIsUnder() asks for 11.
    m_lensDepth = std::exchange(m_lens->z, glass->z + 2);
    // Only among its own siblings can a hidden object come between the two.
    for (GObject* part : {glass, m_lens.get()}) {
        if (GObject* scene = context.target->parent(); part->parent() != scene)
            scene->insert(*part);
        part->setPosition(m_start);
    }
    m_watch.restart();
    return Progress::Running;
}

void MagnifierAction::setTargets(const std::vector<GHiddenObject*>& objects) {
    if (m_showsAll)
        m_targets.assign(objects.begin(), objects.end());
}

bool MagnifierAction::timer(float dt) {
    if (!m_glass || !m_lens || !m_glass->parent())
        return true;
    m_lens->setPosition(m_glass->position());
    liftWhatIsUnder();
    // With a negative time the result stays false, whatever the stopwatch says.
    return m_watch.passes(m_time, dt) && m_time >= 0;
}

void MagnifierAction::liftWhatIsUnder() {
    std::vector<GObject*> under;
    for (GObject* target : m_targets) {
        if (target && !target->as<GHiddenObject>()->wasFound() && overlap(*target, *m_glass))
            under.push_back(target);
    }
    // The glass is told only when the lift changes between empty and not empty, not on each tick
    // that an object stays under it.
    const bool wasOver = m_lift.isUp();
    m_lift.raise(under, m_glass->z + 1, *m_glass->parent());
    if (wasOver != m_lift.isUp())
        tell(m_glass, wasOver ? "beg" : "over");
}

void MagnifierAction::end() {
    // Comes before the check, so that the lifted objects are let down even if the glass or the
    // lens has gone.
    m_lift.lower();
    if (!m_glass || !m_lens)
        return;
    if (m_glassHome && m_glass->parent() != m_glassHome)
        m_glassHome->insert(*m_glass);
    m_glass->insert(*m_lens);
    m_lens->z = m_lensDepth;
    m_glass->sortChildren();
}

} // namespace tessarine::viewer::hidden
