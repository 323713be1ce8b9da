/*
 * Edits the points of a curve while keeping their times in ascending order with distinct whole
 * parts. Moving and inserting both leave the choice of a time to one helper, which looks at the
 * two neighbours.
 */
#include "levelcomposer/editors/core/curves/GraphCurve.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace tessarine::level {
namespace {

/// The time nearest to `x` whose whole part lies between those of the two others; nothing when there is none.
std::optional<float> timeBetween(float x, float previous, float next) {
    // Between 10 and 20 the whole parts 11 to 19 are free: 25 becomes 19, and 14.6 stays as it is.
    // Between 10 and 11 there is none.
    const float first = std::trunc(previous) + 1;
    const float last = std::trunc(next) - 1;
    if (first > last)
        return std::nullopt;
    return std::trunc(x) > last ? last : std::max(x, first);
}

} // namespace

void GraphCurve::movePoint(int index, GraphPoint to, float lastTime) {
    constexpr float kFarAway = std::numeric_limits<float>::max();
    // The neighbours are applied after the time range and the bounds, so they have the last word
    // on the time.
    to.x = std::clamp(to.x, 0.F, lastTime);
    if (bounds) {
        to.x = std::max(std::min(to.x, bounds->right), bounds->left);
        to.y = std::max(std::min(to.y, bounds->top), bounds->bottom);
    }
    const float previous = index > 0 ? points[index - 1].x : -kFarAway;
    const float next = index + 1 < size() ? points[index + 1].x : kFarAway;
    const std::optional<float> time = timeBetween(to.x, previous, next);
    // Stored neighbours may lie outside the time axis.
    const bool fits = time && *time >= 0 && *time <= lastTime;
    // Without a fitting time the point still takes the new height. The index must be that of an
    // existing point.
    points[index] = {fits ? *time : points[index].x, to.y};
}

int GraphCurve::insertPoint(GraphPoint point) {
    // Leaves a point on either side of the new one, so `next - 1` and `next` below both exist.
    if (points.empty() || point.x <= points.front().x || point.x >= points.back().x)
        return kNoPoint;
    const auto next = std::ranges::upper_bound(points, point.x, {}, &GraphPoint::x);
    // With points at 0, 50 and 100, a click at 50.5 finds 100 as the next one and gives time 51 at
    // index 2.
    const std::optional<float> time = timeBetween(point.x, (next - 1)->x, next->x);
    if (!time)
        return kNoPoint;
    const auto index = static_cast<int>(next - points.begin());
    points.insert(next, {*time, point.y});
    return index;
}

bool GraphCurve::removePoint(int index) {
    if (index <= 0 || index >= size() - 1)
        return false;
    points.erase(points.begin() + index);
    return true;
}

} // namespace tessarine::level
