#include "viewer/games/puzzles/labyrinth/Maze.h"

#include <algorithm>

namespace tessarine::viewer::labyrinth {
namespace {

constexpr float kSampleDistance = 10;
constexpr float kLargestFraction = 0.1F;
/// Keeps the sum of the fractions growing in single precision, however long a way is.
constexpr float kSmallestFraction = 1e-4F;
constexpr int kMostSamplesInAWall = 100'000;

float sampleFraction(GVec2f way) {
    const float length = way.length();
    return length > 0 ? std::clamp(kSampleDistance / length, kSmallestFraction, kLargestFraction) : kLargestFraction;
}

void face(Walker& walker, GVec2f way) {
    constexpr float kQuarterTurn = 90;
    if (way.x != 0)
        walker.angle = std::atan(way.y / way.x) / kRadiansPerDegree + (way.x > 0 ? -kQuarterTurn : kQuarterTurn);
    else if (way.y != 0)
        walker.angle = way.y > 0 ? 0 : 2 * kQuarterTurn;
}

} // namespace

bool Maze::isWall(const Walker& walker, GVec2f position) const {
    if (!m_isSolid)
        return false;
    if (walker.outline.empty())
        return m_isSolid(position);
    return std::ranges::any_of(walker.outline, [&](GVec2f point) {
        return m_isSolid({std::trunc(position.x + point.x), std::trunc(position.y + point.y)});
    });
}

bool Maze::isPathClear(const Walker& walker, GVec2f way) const {
    const float fraction = sampleFraction(way);
    for (float t = fraction; t <= 1; t += fraction) {
        if (isWall(walker, keepInside(walker.position + way * t)))
            return false;
    }
    return true;
}

Maze::Move Maze::moveObject(Walker& walker, GVec2f way) const {
    if (!std::isfinite(way.lengthSquared()))
        return Move::Refused;
    face(walker, way);
    return isWall(walker, walker.position) ? pushOut(walker, way) : walk(walker, way);
}

/// Before a wall is looked for there: a place outside has none, but may lead back into one.
GVec2f Maze::keepInside(GVec2f position) const {
    if (!m_area)
        return position;
    return {std::clamp(position.x, m_area->x, m_area->right()), std::clamp(position.y, m_area->y, m_area->bottom())};
}

Maze::Move Maze::walk(Walker& walker, GVec2f way) const {
    const float fraction = sampleFraction(way);
    GVec2f reached = walker.position;
    for (float t = fraction; t <= 1; t += fraction) {
        const GVec2f sample = keepInside(walker.position + way * t);
        if (!isWall(walker, sample))
            reached = sample;
        else if (t > kLargestFraction)
            break;
        else
            return Move::Refused;
    }
    walker.position = reached;
    return Move::Made;
}

Maze::Move Maze::pushOut(Walker& walker, GVec2f way) const {
    if (!walker.mayUnstick || way == GVec2f{})
        return Move::Trapped;
    const float fraction = sampleFraction(way);
    float t = fraction;
    for (int samples = 0; samples < kMostSamplesInAWall; ++samples, t += fraction) {
        if (const GVec2f sample = keepInside(walker.position + way * t); !isWall(walker, sample)) {
            walker.position = sample;
            walker.mayUnstick = false;
            return Move::PushedOut;
        }
    }
    return Move::Trapped;
}

} // namespace tessarine::viewer::labyrinth
