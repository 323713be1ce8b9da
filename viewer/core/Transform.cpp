/*
 * Carries points between an object's own coordinates, its parent's and the screen's, by recursion
 * along `carrier()` until that is null. Going outward, each level applies its own scale, turn and
 * position before its carrier's; going inward, the outermost carrier undoes its level first.
 * Nothing is cached here, so a change to a carrier shows in the next call.
 */
#include "viewer/core/Transform.h"

#include <cmath>

namespace tessarine::viewer {
namespace {

constexpr float kSmallestScale = 0.001F;

} // namespace

float Transform::usableScale(float value) {
    return value == 0 ? kSmallestScale : value;
}

void Transform::setScreenPos(const Transform& reference, GVec2f point) {
    setPosition(screenToParent(reference.localToScreen(point)));
}

void Transform::setScaleX(float value) {
    m_scale.x = usableScale(value);
}

void Transform::setScaleY(float value) {
    m_scale.y = usableScale(value);
}

bool Transform::hasShrunkAway() const {
    // A scale set to 0 is kept as 0.001 and so counts as shrunk. One axis is enough, and a
    // mirrored scale such as -1 does not count.
    return std::abs(sx()) <= kSmallestScale || std::abs(sy()) <= kSmallestScale;
}

float Transform::getAbsScaleX() const {
    const Transform* around = carrier();
    return around ? m_scale.x * around->getAbsScaleX() : m_scale.x;
}

float Transform::getAbsScaleY() const {
    const Transform* around = carrier();
    return around ? m_scale.y * around->getAbsScaleY() : m_scale.y;
}

float Transform::getAbsAngle() const {
    const Transform* around = carrier();
    // The remainder keeps its sign: 350 and 30 give 20, but 10 and -40 give -30, which becomes
    // 330.
    const float sum = std::fmod(around ? angle + around->getAbsAngle() : angle, float{kFullTurn});
    return sum < 0 ? sum + kFullTurn : sum;
}

GVec2f Transform::globalToLocal(GVec2f point) const {
    // Undoes localToParent in reverse order. The divisions rely on the setters never leaving a
    // scale at 0.
    point = point - position();
    if (angle != 0)
        point = point.rotated(-angle * kRadiansPerDegree);
    return {point.x / m_scale.x, point.y / m_scale.y};
}

GVec2f Transform::screenToLocal(GVec2f point) const {
    return globalToLocal(screenToParent(point));
}

GVec2f Transform::screenToParent(GVec2f point) const {
    const Transform* around = carrier();
    return around ? around->screenToLocal(point) : point;
}

GVec2f Transform::localToParent(GVec2f point) const {
    // Scaled before it is turned, as the object is drawn.
    return GVec2f{point.x * m_scale.x, point.y * m_scale.y}.rotated(angle * kRadiansPerDegree) + position();
}

GVec2f Transform::parentToScreen(GVec2f point) const {
    const Transform* around = carrier();
    return around ? around->localToScreen(point) : point;
}

} // namespace tessarine::viewer
