/*
 * Moves a point along a straight line onto an ellipse and then once round it. The constructor
 * looks for the tangent point, `advance` uses up the approach before it lets the angle grow, and
 * `point` adds the two in the axes of the box and turns the sum into place.
 */
#include "viewer/games/hiddenobject/rules/EllipsePath.h"

#include <algorithm>
#include <numbers>

namespace tessarine::viewer::hidden {
namespace {

constexpr float kLap = 2 * std::numbers::pi_v<float>;

} // namespace

EllipsePath::EllipsePath(const Box& box, Speeds speeds, std::optional<GVec2f> start)
    : m_box(box), m_speeds(speeds),
      m_axes(GVec2f{std::abs(box.size.x), std::abs(box.size.y)} * (std::numbers::sqrt2_v<float> / 2)) {
    if (!start || speeds.line <= 0)
        return;
    const GVec2f from = (*start - box.centre).rotated(-box.radians);
    // Squeezed until the ellipse is the unit circle, the tangent touches it at a known angle from the point.
    const GVec2f squeezed{from.x / m_axes.x, from.y / m_axes.y};
    // An axis of zero leads to infinity or NaN, and this turns both away.
    if (const float distance = squeezed.length(); distance >= 1 && std::isfinite(distance)) {
        // At distance 2, acos(1/2) puts the tangent point 60 degrees further on.
        m_startAngle = std::atan2(squeezed.y, squeezed.x) + std::acos(1 / distance);
        m_approach = from - onEllipse(m_startAngle);
    }
}

void EllipsePath::advance(float dt) {
    const float seconds = dt / kMillisecondsPerSecond;
    if (const float left = m_approach.length(); left > 0) {
        // What a step has left over on arrival is dropped, not spent on the ellipse.
        m_approach = m_approach * std::max(1 - m_speeds.line * seconds / left, 0.0F);
        return;
    }
    const float meanRadius = (m_axes.x + m_axes.y) / 2;
    const bool canCircle = m_speeds.ellipse > 0 && meanRadius > 0 && std::isfinite(meanRadius);
    // A lap that can't be made ends at once, so that nobody waits for it forever.
    m_turned = canCircle ? std::min(m_turned + m_speeds.ellipse * seconds / meanRadius, kLap) : kLap;
}

GVec2f EllipsePath::point() const {
    return m_box.centre + (onEllipse(m_startAngle + m_turned) + m_approach).rotated(m_box.radians);
}

bool EllipsePath::isOver() const {
    return m_turned >= kLap;
}

} // namespace tessarine::viewer::hidden
