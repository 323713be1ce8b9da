/*
 * Moves the hint's picture along a path around the target. `begin` builds the path from the
 * target's shape, and `timer` advances it and places the picture until the path is over or the
 * picture is gone.
 */
#include "viewer/games/hiddenobject/hint/actions/EllipseAction.h"

#include "viewer/base/Log.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"

namespace tessarine::viewer::hidden {

EllipseAction::EllipseAction(GHiddenHint& hint, const GData& element) : GAction(hint) {
    constexpr float kUsualSpeed = 150;
    m_speeds = {element.getFloat("v_line", kUsualSpeed), element.getFloat("v_ellipse", kUsualSpeed)};
    // Without "approach" `m_start` stays empty, which differs from a start at 0, 0.
    if (element.getInt("approach") != 0)
        m_start = GVec2f{element.getFloat("x0"), element.getFloat("y0")};
}

GAction::Progress EllipseAction::begin(const HintContext& context) {
    if (!context.display)
        logMessage("\nGAction1::begin Hint Object = NULL");
    const GObject* target = context.target;
    if (!context.display || !target)
        return Progress::Failed;
    m_display = context.display;
    m_display->visible = m_display->isMarker = true;
    m_space = target->parent();
    // The shape is read once, so the path does not follow a target that moves later. Its size
    // includes the scale: a width of 40 at scale 1.5 counts as 60.
    m_path = EllipsePath(
        {target->position(), {target->w * target->sx(), target->h * target->sy()}, target->angle * kRadiansPerDegree},
        m_speeds, m_start);
    place();
    return Progress::Running;
}

void EllipseAction::place() const {
    if (m_display && m_space)
        m_display->setScreenPos(*m_space, m_path.point());
}

bool EllipseAction::timer(float dt) {
    m_path.advance(dt);
    place();
    return !m_display || m_path.isOver();
}

} // namespace tessarine::viewer::hidden
