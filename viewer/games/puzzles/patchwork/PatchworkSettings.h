#pragma once

#include "viewer/base/GData.h"
#include "viewer/base/Math.h"
#include "viewer/base/Random.h"

namespace tessarine::viewer::patchwork {

/// What a designer has said about a patchwork.
struct PatchworkSettings {
    enum class Cut { ByTemplate, ByChildren };
    enum class Mix { Displace, Rotate };
    enum class Place { Table, Screen };

    explicit PatchworkSettings(const GData& params);

    /// How many rotation steps make a full turn; 0 when the step is of no use.
    [[nodiscard]] int stepsPerTurn() const;
    [[nodiscard]] float randomAngle(Random& random) const;
    /// The portions rotate and turn over where they lie, and never move.
    [[nodiscard]] bool staysInPlace() const { return mix == Mix::Rotate; }
    /// The coordinate that shrinks while something turns over.
    [[nodiscard]] float GVec2f::*turnAxis() const { return turnsSideways ? &GVec2f::x : &GVec2f::y; }

    Cut cut;
    /// On the screen.
    Mix mix;
    Place place;
    /// In pixels and in degrees a second.
    float flySpeed;
    float rotationSpeed;
    float turnOverSpeed;
    bool shadows;
    bool contours;
    float shadowOffset;
    float liftedShadowOffset;
    std::uint8_t shadowAlpha;
    /// A portion that is picked up jumps to the pointer plus `takeOffset`.
    bool jumpsToPointer;
    GVec2f takeOffset;
    /// The gesture rotates portions. Otherwise they are upright while they are dragged.
    bool rotates;
    float rotationStep;
    bool gestureIsDoubleTap;
    bool turnsSideways;
    float focusScale;
    /// From this distance a portion shrinks toward its size in the table.
    float tableReach;
    bool staysInArea;
};

/// How far something moves in `dt` milliseconds at a speed a second. Without a speed it is there at once.
[[nodiscard]] float stepAt(float speed, float dt);
/// Never past the target.
[[nodiscard]] float approach(float value, float target, float step);

} // namespace tessarine::viewer::patchwork
