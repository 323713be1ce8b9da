/*
 * Sets objects to a common depth and later restores depths and child order. `raise` saves both
 * before it sorts the container, and `lower` uses them up, so calling it again does nothing.
 */
#include "viewer/games/hiddenobject/hint/actions/Lift.h"

namespace tessarine::viewer::hidden {

void Lift::raise(const std::vector<GObject*>& objects, float depth, GObject& container) {
    // Otherwise the raised depths of an earlier lift would be saved as the original ones.
    lower();
    if (objects.empty())
        return;
    m_depth = depth;
    m_container = &container;
    m_order.assign(container.children().begin(), container.children().end());
    for (GObject* object : objects)
        m_lifted.push_back({object, std::exchange(object->z, depth)});
    container.sortChildren();
}

void Lift::lower() {
    // An object that was found meanwhile has the depth of its flight, and stays in front.
    std::vector<GObject*> inFlight;
    for (const GObjectInfo& info : std::exchange(m_lifted, {})) {
        if (info.object && info.object->z == m_depth)
            info.object->z = info.z;
        else
            inFlight.push_back(info.object);
    }
    std::vector<GObject*> order(m_order.begin(), m_order.end());
    m_order.clear();
    // Objects in flight are now listed twice, so their last `addChild` comes after all others.
    // Entries that are null are skipped below.
    order.insert(order.end(), inFlight.begin(), inFlight.end());
    for (GObject* child : order) {
        if (child && m_container && child->parent() == m_container)
            m_container->addChild(*child);
    }
}

} // namespace tessarine::viewer::hidden
