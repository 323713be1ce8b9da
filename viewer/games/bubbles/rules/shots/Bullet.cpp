/*
 * Pops bubbles along a zigzag that is laid out before the bullet moves. `begin` turns the aim into
 * corner points, and each `step` then walks toward the next corner, calling `hit` at short
 * intervals. A fixed bubble ends the flight as Blocked and the last corner ends it as Spent;
 * either way `stop` hides the bullet. Before `begin` the path is empty, and `step` would report
 * Spent at once.
 */
#include "viewer/games/bubbles/rules/shots/Bullet.h"

namespace tessarine::viewer::bubbles {
namespace {

/// For a bullet that is aimed almost level.
constexpr int kMostBounces = 1000;
constexpr int kPopSpread = 5;

} // namespace

void Bullet::begin(GVec2f target, const BulletSettings& settings) {
    m_field.clearMarks();
    layPath(target - m_bubble.position, settings.bounces < 0 ? kMostBounces : std::min(settings.bounces, kMostBounces));
    // Point 0 is where the bullet already stands.
    m_nextPoint = 1;
    m_stepLength = settings.speed * kStepMs;
    m_flying = true;
}

// Each pass ends at the nearer of wall and top, so 0 bounces still give one segment. With left 10,
// right 110, top 10 and a start at {60, 100}, the direction {50, -45} meets the wall after 1 and
// the top after 2: the corner is {110, 55}, and the mirrored second pass ends at {60, 10}. A
// direction that does not rise leaves only the start.
void Bullet::layPath(GVec2f direction, int bounces) {
    const Geometry& geometry = m_field.geometry();
    const auto top = static_cast<float>(geometry.top + geometry.rowHeight / 2);
    const auto left = static_cast<float>(geometry.left + geometry.cellWidth / 2);
    const auto right = static_cast<float>(geometry.left + geometry.width() - geometry.cellWidth / 2);
    m_path.assign(1, m_bubble.position);
    for (; bounces >= 0 && direction.y < 0 && m_path.back().y > top; --bounces) {
        const GVec2f from = m_path.back();
        // In multiples of the direction.
        const float toTop = (top - from.y) / direction.y;
        const float toWall = direction.x == 0 ? toTop : ((direction.x < 0 ? left : right) - from.x) / direction.x;
        m_path.push_back(toTop <= toWall ? GVec2f{from.x + direction.x * toTop, top}
                                         : from + direction * std::max(toWall, 0.0F));
        direction.x = -direction.x;
    }
}

Bullet::Step Bullet::step() {
    Step step;
    if (m_nextPoint < m_path.size()) {
        const GVec2f from = m_bubble.position;
        const GVec2f way = m_path[m_nextPoint] - from;
        const float length = way.length();
        // A step ends at a corner even if some of its length is left over. A length of 0 skips the
        // loop and so the division by it.
        const float travel = std::min(m_stepLength, length);
        const auto stride = static_cast<float>(m_field.geometry().quarterRadius());
        for (float done = 0; done < travel && step.outcome == Outcome::Flying;) {
            done = std::min(done + stride, travel);
            m_bubble.position = from + way * (done / length);
            hit(m_bubble.position, step);
        }
        m_nextPoint += travel == length;
    }
    if (step.outcome == Outcome::Flying && m_nextPoint >= m_path.size())
        step.outcome = Outcome::Spent;
    if (step.outcome != Outcome::Flying)
        stop();
    return step;
}

void Bullet::stop() {
    if (std::exchange(m_flying, false))
        m_bubble.setState(GBSBubble::State::Hidden);
}

void Bullet::hit(GVec2f point, Step& step) {
    // One row more than the bullet reaches, for the bubbles that wobble.
    constexpr int kRowsAround = 2;
    const Geometry& geometry = m_field.geometry();
    const int middle = truncateToInt((point.y - geometry.ceiling() - m_field.mesh().shift()) / geometry.rowHeight);
    for (int row = std::max(middle - kRowsAround, 0); row <= std::min(middle + kRowsAround, geometry.rows - 1); ++row) {
        for (GBSBubble& bubble : m_field.cells().subspan(geometry.indexOf({row, 0}), geometry.columns)) {
            const GVec2f offset = bubble.position - point;
            // The boxes of successive points overlap, so a bubble that is already popping is
            // skipped and counts once.
            if (bubble.color <= 0 || bubble.isPopping() || std::abs(offset.x) >= geometry.cellWidth ||
                std::abs(offset.y) >= geometry.rowHeight)
                continue;
            // The scan goes on, so other bubbles around this point still pop.
            if (bubble.isFixed()) {
                step.outcome = Outcome::Blocked;
                continue;
            }
            // A joker counts toward its goal as it bursts.
            if (bubble.kind != BSFunc::Joker && bubble.kind != BSFunc::JokerGhost)
                bubble.kind = BSFunc::Plain;
            bubble.pop(m_random.below(kPopSpread));
            ++step.popped;
        }
    }
}

} // namespace tessarine::viewer::bubbles
