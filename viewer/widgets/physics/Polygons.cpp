/*
 * Turns a list of points into a polygon that Box2D can compute with. makePolygon() drops near
 * twins, wraps the rest in a convex hull, cuts that down to Box2D's corner limit and only then
 * checks its area, since each cut shrinks it. The hull runs counterclockwise, and the sign tests
 * of the later steps rely on that.
 */
#include "viewer/widgets/physics/Polygons.h"

#include <algorithm>
#include <span>
#include <tuple>

namespace tessarine::viewer {
namespace {

constexpr std::size_t kLeastCorners = 3;
constexpr float kLeastArea = 1e-5F;
/// A speck far from its body's origin has a moment of inertia that single precision rounds to nothing.
constexpr float kLeastAreaPerSquaredReach = 3e-5F;
/// The sine of the slightest turn that counts as a corner.
constexpr float kLeastTurn = 1e-4F;

// The first point of a cluster stays, and later ones are compared with kept points only: in a row
// spaced 0.6 slops apart, every second point survives.
std::vector<b2Vec2> withoutTwins(std::span<const b2Vec2> points) {
    std::vector<b2Vec2> kept;
    for (const b2Vec2 point : points) {
        if (std::ranges::none_of(kept, [&](b2Vec2 other) { return b2Distance(point, other) < b2_linearSlop; }))
            kept.push_back(point);
    }
    return kept;
}

// The angle is taken at `from`. Coinciding points give 0 > 0, so they never count as a turn.
bool turnsLeft(b2Vec2 from, b2Vec2 corner, b2Vec2 to) {
    return b2Cross(corner - from, to - from) > kLeastTurn * b2Distance(from, corner) * b2Distance(from, to);
}

std::vector<b2Vec2> convexHull(std::vector<b2Vec2> points) {
    std::ranges::sort(points, [](b2Vec2 a, b2Vec2 b) { return std::tie(a.x, a.y) < std::tie(b.x, b.y); });
    std::vector<b2Vec2> hull;
    for (int side = 0; side < 2 && !points.empty(); ++side) {
        const std::size_t start = hull.size();
        for (const b2Vec2 point : points) {
            // Counting from `start` stops the second side from eating corners of the first.
            while (hull.size() >= start + 2 && !turnsLeft(hull[hull.size() - 2], hull.back(), point))
                hull.pop_back();
            hull.push_back(point);
        }
        // The last point of a side is the first of the next, so it is dropped here.
        hull.pop_back();
        std::ranges::reverse(points);
    }
    return withoutTwins(hull);
}

bool isSolid(std::span<const b2Vec2> hull) {
    if (hull.size() < kLeastCorners)
        return false;
    float area = 0;
    float squaredReach = hull.front().LengthSquared();
    for (std::size_t i = 1; i < hull.size(); ++i) {
        // A fan of triangles from the first corner.
        area += b2Cross(hull[i - 1] - hull.front(), hull[i] - hull.front()) / 2;
        squaredReach = std::max(squaredReach, hull[i].LengthSquared());
    }
    // A corner 100 m from the origin asks for more than 0.3 square metres; near the origin
    // kLeastArea decides.
    return area > std::max(kLeastArea, kLeastAreaPerSquaredReach * squaredReach);
}

/// Cuts off the corners that matter least until Box2D takes the hull.
void simplify(std::vector<b2Vec2>& hull) {
    while (hull.size() > b2_maxPolygonVertices) {
        const auto areaOf = [&](std::size_t corner) {
            const b2Vec2 before = hull[(corner + hull.size() - 1) % hull.size()];
            // Twice the area of the triangle that the cut would remove; only comparisons use it,
            // so it is not halved.
            return b2Cross(hull[corner] - before, hull[(corner + 1) % hull.size()] - before);
        };
        std::size_t least = 0;
        for (std::size_t corner = 1; corner < hull.size(); ++corner)
            least = areaOf(corner) < areaOf(least) ? corner : least;
        hull.erase(hull.begin() + static_cast<std::ptrdiff_t>(least));
    }
}

} // namespace

b2PolygonShape makePolygon(const std::vector<b2Vec2>& points) {
    std::vector<b2Vec2> hull = convexHull(withoutTwins(points));
    simplify(hull);
    b2PolygonShape shape;
    if (isSolid(hull))
        shape.Set(hull.data(), static_cast<int>(hull.size()));
    else
        shape.SetAsBox(1, 1);
    return shape;
}

} // namespace tessarine::viewer
