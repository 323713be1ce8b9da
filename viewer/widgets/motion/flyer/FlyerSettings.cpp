/*
 * Reads a flyer's settings from its scene element, scaling the scene's numbers to the simulation's
 * units and filling in defaults. The pool size, speeds and friction are clamped in the
 * initialisers; the body then replaces an unusable interval and puts the two speeds in order.
 */
#include "viewer/widgets/motion/flyer/FlyerSettings.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr int kDefaultCount = 10;
constexpr int kMostParticles = 100'000;
constexpr float kDefaultInterval = 10;
constexpr float kDefaultRadius = 100;
constexpr float kDefaultSpeed = 100;
constexpr float kDefaultStep = 100;

// What the numbers of a scene are divided by.
constexpr float kSpeedUnit = 1e3F;
constexpr float kForceUnit = 1e5F;
// A hundred times the unit of the other spring, so the same number in a scene gives a hundredth of
// the value.
constexpr float kHorizontalSpringUnit = 1e8F;
constexpr float kSpringUnit = 1e6F;
constexpr float kShakeUnit = 1e4F;

} // namespace

// The pool holds 1 to 100,000 particles whatever the scene asks for. A missing max or tmLife
// becomes -1, which stands for no limit.
FlyerSettings::FlyerSettings(const GData& element)
    : poolSize(std::clamp(element.getInt("num", kDefaultCount), 1, kMostParticles)),
      total(element.getInt("tot", kDefaultCount)), interval(element.getFloat("nms")),
      maxRate(element.getFloat("max", -1)), fadeInTime(element.getFloat("tmBorn")),
      lifeTime(element.getFloat("tmLife", -1)), fadeOutTime(element.getFloat("tmDie")),
      endAlpha(element.getFloat("eAl")),
      radius(element.getFloat("r", kDefaultRadius)), halfSize{element.getFloat("rx"), element.getFloat("ry")},
      speedMin(std::max(element.getFloat("v1") / kSpeedUnit, 0.0F)),
      speedMax(std::max(element.getFloat("v2", kDefaultSpeed) / kSpeedUnit, 0.0F)), angleMin(element.getFloat("av1")),
      angleMax(element.getFloat("av2", kFullTurn)),
      spin(element.getFloat("vw") / kSpeedUnit), constantForce{element.getFloat("fx") / kForceUnit,
                                                               element.getFloat("fy") / kForceUnit},
      pull(element.getFloat("fr") / kForceUnit), horizontalSpring(element.getFloat("fl") / kHorizontalSpringUnit),
      spring(element.getFloat("fc") / kSpringUnit), shake(element.getFloat("fs") / kShakeUnit),
      friction(std::clamp(element.getFloat("ff") / kPercent, 0.0F, 1.0F)),
      speedLimit(element.getFloat("vMax", kDefaultSpeed) / kSpeedUnit),
      stepLimit(element.getFloat("dMax", kDefaultStep)) {
    if (interval <= 0)
        interval = kDefaultInterval;
    // With v1 at 300 and no v2, the speeds are 0.3 and 0.1 and trade places, so the minimum does
    // not exceed the maximum.
    if (speedMin > speedMax)
        std::swap(speedMin, speedMax);
}

} // namespace tessarine::viewer
