#pragma once

#include <vector>

#include <box2d/b2_polygon_shape.h>

namespace tessarine::viewer {

/// The convex hull of the first eight points; the unit box when they enclose nothing that Box2D can compute with.
[[nodiscard]] b2PolygonShape makePolygon(std::vector<b2Vec2> points);

} // namespace tessarine::viewer
