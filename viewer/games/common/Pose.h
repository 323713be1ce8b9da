#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// Where an object is and how it is seen, which its parameters need not say. `init` reads them again when a script has
/// set one, and an object that the game has moved would leap back.
class Pose {
public:
    explicit Pose(const GObject& object)
        : m_position(object.position()), m_scale{object.sx(), object.sy()}, m_z(object.z), m_angle(object.angle),
          m_alpha(object.alpha()), m_visible(object.visible) {}

    void restore(GObject& object) const {
        object.setPosition(m_position);
        object.setScale(m_scale.x, m_scale.y);
        object.z = m_z;
        object.angle = m_angle;
        object.setAlpha(m_alpha);
        object.visible = m_visible;
    }

private:
    GVec2f m_position;
    GVec2f m_scale;
    float m_z;
    float m_angle;
    float m_alpha;
    bool m_visible;
};

} // namespace tessarine::viewer
