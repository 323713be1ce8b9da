/*
 * Lays the dotted aim line from the gun along the path that the query predicts. `rotate`, `aimAt`
 * and `follow` change the angle or the start and then call `changePos`, which rebuilds the dots.
 * The two generations place them differently, and `pulse` changes their sizes between rebuilds.
 * `init` only resets the aim, so dots appear after a later rebuild.
 */
#include "viewer/games/bubbles/rules/shots/GBSCursor.h"

#include "viewer/games/bubbles/rules/TimedLog.h"

#include <numbers>

namespace tessarine::viewer::bubbles {
namespace {

constexpr int kMostSegments = 256;

float wholeLength(GVec2f vector) {
    return GVec2f{std::trunc(vector.x), std::trunc(vector.y)}.length();
}

} // namespace

float tableSine(int degrees) {
    // The sines of 30 and 90 degrees must not fall short of their exact values.
    constexpr double kUnit = 256 + 1e-9;
    // Cutting off the fraction turns 181.02 at 45 degrees into 181.
    return static_cast<float>(std::trunc(kUnit * std::sin(degrees * std::numbers::pi / kHalfTurn)));
}

void GBSCursor::init(GVec2f gun, const CursorSettings& settings) {
    m_gun = gun;
    m_settings = settings;
    m_angle = kStraightUp;
    m_direction = {0, -1};
    m_visible = false;
    m_dots.clear();
}

void GBSCursor::rotate(int delta) {
    // Short of level on both sides, so the direction always points up; 1 degree still has a table
    // sine of 4.
    m_angle = std::clamp(m_angle + delta, 1, kHalfTurn - 1);
    m_direction = {tableSine(m_angle + kStraightUp), -tableSine(m_angle)};
    changePos();
}

void GBSCursor::aimAt(GVec2f point) {
    const GVec2f aim = point - m_gun;
    if (aim.y >= 0)
        return;
    // Cutting off the difference rounds toward the former angle: an aim at 60.4 degrees becomes 61
    // when coming from 90, but 60 when coming from 30. The direction below keeps the exact aim.
    m_angle += truncateToInt(std::atan2(-aim.y, aim.x) / kRadiansPerDegree - static_cast<float>(m_angle));
    m_angle = std::clamp(m_angle, 1, kHalfTurn - 1);
    m_direction = GBSPathQuery::launchDirection(aim);
    changePos();
}

void GBSCursor::follow(GVec2f bubble) {
    m_gun = bubble;
    changePos();
}

void GBSCursor::changePos() {
    const TimedLog timed(m_field.isSecond() ? "GBS2Cursor::ChangePos" : "GBSCursor::ChangePos");
    const ShotPath& path = m_query.walk(m_gun, m_direction);
    m_formerDots.swap(m_dots);
    m_dots.clear();
    const int extra = m_settings.extraSegments;
    // Without extra segments this leaves 1, the first.
    int segmentsLeft = extra < 0 ? kMostSegments : std::min(extra, kMostSegments) + 1;
    GVec2f from = m_gun;
    const auto layTo = [&](GVec2f to) {
        if (segmentsLeft-- > 0)
            m_field.isSecond() ? layFromStart(from, to) : layFromEnd(from, to);
        from = to;
    };
    // Turns at bouncers are left out, so the line runs straight from edge to edge.
    for (const ShotPath::Turn& turn : path.turns) {
        if (turn.atEdge)
            layTo(turn.point);
    }
    if (path.landing)
        layTo(path.end);
}

// With a radius of 16 and a length of 100, dots lie 0, 24, 48, 72 and 96 before the end.
void GBSCursor::layFromEnd(GVec2f from, GVec2f to) {
    const auto gap = static_cast<float>(3 * m_field.geometry().radius / 2);
    const float length = wholeLength(to - from);
    for (int i = 0; i < m_settings.dots && static_cast<float>(i) * gap <= length; ++i)
        m_dots.push_back({to + (from - to) * (static_cast<float>(i) * gap / std::max(length, 1.0F))});
}

void GBSCursor::layFromStart(GVec2f from, GVec2f to) {
    const float length = wholeLength(to - from);
    const float dotted = m_settings.length > 0 ? std::min(m_settings.length, length) : length;
    const auto count = static_cast<float>(m_settings.dots);
    // Makes the growing gaps add up to the dotted length. Five dots over 100 with a growth of 0.5
    // start at 10, and the gaps 10, 15, 20, 25 and 30 reach 100.
    const float firstGap = 2 * dotted / (count * std::max((count - 1) * m_settings.gapGrowth + 2, 1.0F));
    float distance = 0;
    for (float i = 0; i < count; ++i) {
        distance += firstGap * (1 + i * m_settings.gapGrowth);
        // A dot takes the scale of the former one with the same index, so moving the aim does not
        // restart the wave.
        const float scale = m_dots.size() < m_formerDots.size()
                                ? m_formerDots[m_dots.size()].scale
                                : std::lerp(m_settings.maxScale, m_settings.minScale, i / std::max(count - 1, 1.0F));
        m_dots.push_back({from + (to - from) * (distance / std::max(length, 1.0F)), scale});
    }
}

void GBSCursor::pulse() {
    const float range = m_settings.maxScale - m_settings.minScale;
    for (Dot& dot : m_dots) {
        // The divisor is at least one step, so a dot grows by no more than the range and one
        // subtraction brings it back.
        dot.scale += range * kStepMs / static_cast<float>(std::max(m_settings.pulseMs, kStepMs));
        if (dot.scale > m_settings.maxScale)
            dot.scale -= range;
    }
}

} // namespace tessarine::viewer::bubbles
