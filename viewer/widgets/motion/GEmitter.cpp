/*
 * Turns the emitter's parameters into a list of local points and hands out copies, moved through
 * screen space into a target's coordinates.
 */
#include "viewer/widgets/motion/GEmitter.h"

namespace tessarine::viewer {

void GEmitter::readParams() {
    m_points.clear();
    // The default point sits at the emitter's origin and comes before the listed ones, unless
    // useDef is false.
    if (getParamBool("useDef", true))
        m_points.push_back({{}, getParamFloat("defAngl"), getParamFloat("defVel"), this});
    for (const GDataPtr& point : params().findGroup("point")) {
        m_points.push_back(
            {{point->getFloat("pX"), point->getFloat("pY")}, point->getFloat("pAngl"), point->getFloat("pVel"), this});
    }
}

void GEmitter::collectPoints(std::vector<GEmitterPoint>& list, const GObject* target) const {
    if (!visible)
        return;
    for (GEmitterPoint point : m_points) {
        if (target)
            point.pos = target->screenToLocal(localToScreen(point.pos));
        list.push_back(point);
    }
}

} // namespace tessarine::viewer
