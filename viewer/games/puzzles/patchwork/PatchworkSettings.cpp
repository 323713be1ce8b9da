/*
 * Turns a patchwork's parameters into typed settings, with defaults for some of them, and then
 * settles combinations that exclude each other. The two free functions work as a pair: stepAt()
 * gives the distance for one frame, and approach() applies it without overshooting.
 */
#include "viewer/games/puzzles/patchwork/PatchworkSettings.h"

#include <algorithm>
#include <limits>

namespace tessarine::viewer::patchwork {
namespace {

// A value outside 0 to 1, or one that is not a number, counts as 0.5, which rounds up to 128.
std::uint8_t alphaByte(float opacity) {
    constexpr float kFull = 255;
    return static_cast<std::uint8_t>(std::ceil((opacity >= 0 && opacity <= 1 ? opacity : 0.5F) * kFull));
}

} // namespace

PatchworkSettings::PatchworkSettings(const GData& params)
    : cut(static_cast<Cut>(params.getInt("iType"))), mix(static_cast<Mix>(params.getInt("mvType"))),
      place(static_cast<Place>(params.getInt("place"))), flySpeed(params.getFloat("velFly", 500)),
      rotationSpeed(params.getFloat("rotVel", 20)), turnOverSpeed(params.getFloat("overtVel", 180)),
      shadows(params.getBool("shV", true)), contours(params.getBool("cntV", true)),
      shadowOffset(params.getFloat("shOffs", 5)), liftedShadowOffset(params.getFloat("shOffsF", 10)),
      shadowAlpha(alphaByte(params.getFloat("shAlpha", 0.5F))),
      jumpsToPointer(params.getBool("takeTp")), takeOffset{params.getFloat("takeShX"), params.getFloat("takeShY")},
      rotates(params.getBool("rot")), rotationStep(params.getFloat("rotAng")),
      gestureIsDoubleTap(params.getInt("overtEv") != 0), turnsSideways(!params.getBool("overtAxis")),
      focusScale(params.getFloat("focSc", 1.1F)), tableReach(params.getFloat("magnTbl", 200)),
      staysInArea(params.getBool("isGField")) {
    // What comes out of the table has yet to be moved to its place, and what rotates in its place must stay there.
    if (place == Place::Table)
        mix = Mix::Displace;
    // Has to come after the table has forced displacement, so that it only affects a patchwork on
    // the screen.
    if (staysInPlace())
        jumpsToPointer = staysInArea = false;
}

// A step that does not divide the turn leaves a rest: 50 gives 7 steps, so random angles end at
// 300.
int PatchworkSettings::stepsPerTurn() const {
    return rotationStep > 0 ? truncateToInt(kFullTurn / rotationStep) : 0;
}

float PatchworkSettings::randomAngle(Random& random) const {
    return static_cast<float>(random.below(stepsPerTurn())) * rotationStep;
}

float stepAt(float speed, float dt) {
    // At 500 a second, 16 milliseconds give 8. Infinity makes approach() land on the target in one
    // call.
    return speed > 0 ? speed / kMillisecondsPerSecond * dt : std::numeric_limits<float>::infinity();
}

float approach(float value, float target, float step) {
    return value < target ? std::min(value + step, target) : std::max(value - step, target);
}

} // namespace tessarine::viewer::patchwork
