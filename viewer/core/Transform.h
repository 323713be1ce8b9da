#pragma once

#include "viewer/base/Math.h"

namespace tessarine::viewer {

/// Where an object lies, how it is turned and how large it is, in the coordinates of what carries it. Those are called
/// the parent's here, and the outermost are the screen's.
class Transform {
public:
    /// What moves, turns and grows this one, or null.
    [[nodiscard]] virtual const Transform* carrier() const = 0;
    [[nodiscard]] GVec2f position() const { return {x, y}; }
    void setPosition(GVec2f point) {
        x = point.x;
        y = point.y;
    }
    void move(float dx, float dy) { setPosition({x + dx, y + dy}); }
    /// Moves the origin onto a point in another object's coordinates.
    void setScreenPos(const Transform& reference, GVec2f point);
    [[nodiscard]] float sx() const { return m_scale.x; }
    [[nodiscard]] float sy() const { return m_scale.y; }
    /// A scale of 0 becomes 0.001, so that the transform can be undone.
    virtual void setScaleX(float value);
    virtual void setScaleY(float value);
    void setScale(float scaleX, float scaleY) {
        setScaleX(scaleX);
        setScaleY(scaleY);
    }
    /// As a window that is closed by shrinking.
    [[nodiscard]] bool hasShrunkAway() const;
    [[nodiscard]] float getAbsScaleX() const;
    [[nodiscard]] float getAbsScaleY() const;
    /// From 0 to 360.
    [[nodiscard]] virtual float getAbsAngle() const;
    /// From the parent's coordinates into this object's.
    [[nodiscard]] virtual GVec2f globalToLocal(GVec2f point) const;
    [[nodiscard]] GVec2f screenToLocal(GVec2f point) const;
    [[nodiscard]] GVec2f screenToParent(GVec2f point) const;
    [[nodiscard]] GVec2f localToParent(GVec2f point) const;
    [[nodiscard]] GVec2f localToScreen(GVec2f point = {}) const { return parentToScreen(localToParent(point)); }
    [[nodiscard]] GVec2f parentToScreen(GVec2f point) const;

    float x = 0;
    float y = 0;
    /// Degrees, clockwise.
    float angle = 0;

protected:
    Transform() = default;
    ~Transform() = default;
    [[nodiscard]] static float usableScale(float value);

private:
    GVec2f m_scale{1, 1};
};

} // namespace tessarine::viewer
