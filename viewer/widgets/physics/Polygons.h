#pragma once

#include <vector>

#include <box2d/b2_polygon_shape.h>

namespace tessarine::viewer {

/// The convex hull of the points, with eight corners at most; the unit box when they enclose nothing that Box2D can
/// compute with.
[[nodiscard]] b2PolygonShape makePolygon(const std::vector<b2Vec2>& points);

} // namespace tessarine::viewer
