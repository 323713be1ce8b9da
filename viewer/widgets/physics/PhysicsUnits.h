#pragma once

#include "viewer/base/Math.h"

#include <algorithm>

#include <box2d/b2_math.h>

namespace tessarine::viewer {

/// Box2D aborts on numbers that overflow, so every quantity from a scene is kept within this size.
inline constexpr float kLargestQuantity = 1e5F;

[[nodiscard]] inline float limitedQuantity(float value, float least = -kLargestQuantity) {
    return value >= least ? std::min(value, kLargestQuantity) : least;
}

/// Converts between pixels, whose y points down, and Box2D's metres, whose y points up.
struct PhysicsUnits {
    /// Pixels per metre; above 0.
    float scale = 10;

    [[nodiscard]] b2Vec2 toMetres(GVec2f pixels) const {
        return {limitedQuantity(pixels.x / scale), limitedQuantity(-pixels.y / scale)};
    }
    [[nodiscard]] GVec2f toPixels(b2Vec2 metres) const { return {scale * metres.x, -scale * metres.y}; }
    [[nodiscard]] static float toBodyAngle(float degrees) { return -limitedQuantity(degrees) * kRadiansPerDegree; }
    [[nodiscard]] static float toObjectAngle(float radians) { return -radians / kRadiansPerDegree; }
};

} // namespace tessarine::viewer
