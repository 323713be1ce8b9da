#pragma once

#include "viewer/base/Math.h"

#include <optional>

namespace tessarine::viewer::hidden {

/// One lap around a box on the ellipse through its corners, entered along a tangent if a starting point is given.
class EllipsePath {
public:
    struct Box {
        GVec2f centre;
        GVec2f size;
        float radians = 0;
    };
    /// In pixels per second.
    struct Speeds {
        float line = 0;
        float ellipse = 0;
    };

    EllipsePath() = default;
    /// A starting point within the ellipse has no tangent and is ignored.
    EllipsePath(const Box& box, Speeds speeds, std::optional<GVec2f> start);

    void advance(float dt);
    [[nodiscard]] GVec2f point() const;
    [[nodiscard]] bool isOver() const;

private:
    [[nodiscard]] GVec2f onEllipse(float angle) const {
        return {m_axes.x * std::cos(angle), m_axes.y * std::sin(angle)};
    }

    Box m_box;
    Speeds m_speeds;
    GVec2f m_axes;
    /// From the tangent point back to where the approach is now, before the turn of the box.
    GVec2f m_approach;
    float m_startAngle = 0;
    float m_turned = 0;
};

} // namespace tessarine::viewer::hidden
