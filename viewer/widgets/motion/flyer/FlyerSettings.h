#pragma once

#include "viewer/base/GData.h"
#include "viewer/base/Math.h"

namespace tessarine::viewer {

/// How a flyer's particles are born, move and die. Lengths are pixels, times milliseconds and angles degrees.
struct FlyerSettings {
    FlyerSettings() = default;
    explicit FlyerSettings(const GData& element);

    int poolSize = 0;
    /// Births since the start; negative for no limit.
    int total = 0;
    float interval = 1;
    /// Births per millisecond at most; no limit unless above 0.
    float maxRate = 0;

    float fadeInTime = 0;
    /// Negative for ever.
    float lifeTime = -1;
    float fadeOutTime = 0;
    float endAlpha = 0;

    /// Particles are born in this circle, or without a radius in the rectangle.
    float radius = 0;
    GVec2f halfSize;
    float speedMin = 0;
    float speedMax = 0;
    float angleMin = 0;
    float angleMax = 0;
    float spin = 0;

    GVec2f constantForce;
    float pull = 0;
    float horizontalSpring = 0;
    float spring = 0;
    float shake = 0;
    /// The part of the speed that a second takes.
    float friction = 0;
    /// Both for each axis.
    float speedLimit = 0;
    float stepLimit = 0;
};

} // namespace tessarine::viewer
