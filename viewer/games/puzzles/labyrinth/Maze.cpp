/*
 * Decides how far a walker gets between walls. Longer ways are divided into samples, each drawn
 * back into the area by keepInside() and then tested with isWall(). moveObject() turns the walker
 * and goes a whole way at once, while follow() feels its way along walls in small steps and leaves
 * the angle alone. Both hand a walker that already stands in a wall to pushOut(). The maze itself
 * stays unchanged; position, angle and the right to be pushed out lie in the walker.
 */
#include "viewer/games/puzzles/labyrinth/Maze.h"

#include <algorithm>

namespace tessarine::viewer::labyrinth {
namespace {

constexpr float kSampleDistance = 10;
constexpr int kFewestSamples = 10;
constexpr int kMostSamples = 10'000;
constexpr int kMostSamplesInAWall = 100'000;
constexpr int kFollowedSteps = 10;

/// Into how many parts a way is divided. The end of each is looked at.
int sampleCount(GVec2f way) {
    // A way of 250 gets 25 samples; one of 30 gets the fewest, ten, which lie 3 apart.
    return std::clamp(truncateToInt(std::ceil(way.length() / kSampleDistance)), kFewestSamples, kMostSamples);
}

// The last part is the way itself, free of rounding. A sample above the count lies beyond the end,
// which pushOut() makes use of.
GVec2f partOf(GVec2f way, int sample, int count) {
    return sample == count ? way : way * (static_cast<float>(sample) / static_cast<float>(count));
}

void face(Walker& walker, GVec2f way) {
    constexpr float kQuarterTurn = 90;
    // With y growing downward, (1, 0) gives -90, (1, 1) gives -45 and (-1, 0) gives 90. A zero way
    // leaves the angle as it is.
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
    const int count = sampleCount(way);
    for (int sample = 1; sample <= count; ++sample) {
        if (isWall(walker, keepInside(walker.position + partOf(way, sample, count))))
            return false;
    }
    return true;
}

Maze::Move Maze::moveObject(Walker& walker, GVec2f way) const {
    // Catches NaN and infinity, also from a squared length that overflows, before they get into
    // the position.
    if (!std::isfinite(way.lengthSquared()))
        return Move::Refused;
    face(walker, way);
    return isWall(walker, walker.position) ? pushOut(walker, way) : walk(walker, way);
}

Maze::Move Maze::follow(Walker& walker, GVec2f goal) const {
    if (!std::isfinite((goal - walker.position).lengthSquared()))
        return Move::Refused;
    if (isWall(walker, walker.position))
        return pushOut(walker, goal - walker.position);
    Move move = Move::Refused;
    for (int steps = 0; steps < kFollowedSteps; ++steps) {
        const std::optional<GVec2f> next = stepNearer(walker, goal);
        if (!next)
            break;
        walker.position = *next;
        move = Move::Made;
    }
    return move;
}

/// No longer than a pixel, so that the thinnest wall holds.
std::optional<GVec2f> Maze::stepNearer(const Walker& walker, GVec2f goal) const {
    const GVec2f way = goal - walker.position;
    const float length = way.length();
    if (length == 0)
        return std::nullopt;
    const GVec2f straight = way * (1 / std::max(length, 1.0F));
    const auto turned = [&](float degrees) { return straight.rotated(degrees * kRadiansPerDegree); };
    // Straight on is preferred, then along one axis, then aslant. For a goal 30 across and 40 down
    // the list begins with (0.6, 0.8), (1, 0) and (0, 1).
    const GVec2f steps[] = {straight,
                            {std::clamp(way.x, -1.0F, 1.0F), 0},
                            {0, std::clamp(way.y, -1.0F, 1.0F)},
                            turned(45),
                            turned(-45),
                            turned(70),
                            turned(-70)};
    for (const GVec2f step : steps) {
        const GVec2f next = keepInside(walker.position + step);
        // Strictly nearer, so that the walker cannot go to and fro and a caller's loop comes to an
        // end.
        if ((goal - next).lengthSquared() < way.lengthSquared() && !isWall(walker, next))
            return next;
    }
    return std::nullopt;
}

/// Before a wall is looked for there: a place outside has none, but may lead back into one.
GVec2f Maze::keepInside(GVec2f position) const {
    if (!m_area)
        return position;
    return {std::clamp(position.x, m_area->x, m_area->right()), std::clamp(position.y, m_area->y, m_area->bottom())};
}

Maze::Move Maze::walk(Walker& walker, GVec2f way) const {
    const int count = sampleCount(way);
    GVec2f reached = walker.position;
    for (int sample = 1; sample <= count; ++sample) {
        const GVec2f next = keepInside(walker.position + partOf(way, sample, count));
        // A wall in the first tenth of the way refuses the move; a later one leaves the walker at
        // the last free sample. With 25 samples, a wall at the second refuses, and one at the
        // third lets it go as far as the second.
        if (!isWall(walker, next))
            reached = next;
        else if (sample * kFewestSamples > count)
            break;
        else
            return Move::Refused;
    }
    walker.position = reached;
    return Move::Made;
}

Maze::Move Maze::pushOut(Walker& walker, GVec2f way) const {
    // A zero way would test the same place again and again.
    if (!walker.mayUnstick || way == GVec2f{})
        return Move::Trapped;
    const int count = sampleCount(way);
    // Goes on past the end of the way at the same spacing: for a way of 30, sample 20 lies 60 off.
    for (int sample = 1; sample < kMostSamplesInAWall; ++sample) {
        if (const GVec2f next = keepInside(walker.position + partOf(way, sample, count)); !isWall(walker, next)) {
            walker.position = next;
            // Used up only by success, so a trapped walker may try again in another direction.
            walker.mayUnstick = false;
            return Move::PushedOut;
        }
    }
    return Move::Trapped;
}

} // namespace tessarine::viewer::labyrinth
