#pragma once

#include "viewer/base/Math.h"

#include <utility>

namespace tessarine::viewer::hidden {

/// Tells the clicks that found nothing from those that found something, dragged the view or zoomed it.
class ClickJudge {
public:
    /// The press is not judged before `delay` milliseconds have passed.
    void press(GVec2f point, float delay) {
        m_pressPoint = point;
        m_pressed = true;
        m_delay = delay;
    }
    /// A move of at least `tolerance` from the press makes the click a drag.
    void move(GVec2f point, float tolerance) {
        const float way = (point - m_pressPoint).lengthSquared();
        m_moved |= m_pressed && way > 0 && way >= tolerance * tolerance;
    }
    void release(GVec2f point) {
        m_pressed = false;
        m_clicked = true;
        m_clickPoint = point;
    }
    void doubleTouch() { m_doubled = true; }
    /// The click in progress has hit an object.
    void noteHit() {
        m_hit = true;
        m_moved = m_doubled = false;
    }

    /// Judges the click that has ended since the last call, if there is one.
    [[nodiscard]] bool takeMiss(float dt, bool dragsCount) {
        if (m_delay > 0) {
            m_delay -= dt;
            return false;
        }
        if (!std::exchange(m_clicked, false))
            return false;
        const bool isMiss = !m_hit && (dragsCount || (!m_moved && !m_doubled));
        m_hit = m_moved = m_doubled = false;
        return isMiss;
    }
    [[nodiscard]] GVec2f clickPoint() const { return m_clickPoint; }

private:
    GVec2f m_pressPoint;
    GVec2f m_clickPoint;
    float m_delay = 0;
    bool m_pressed = false;
    bool m_clicked = false;
    bool m_hit = false;
    bool m_moved = false;
    bool m_doubled = false;
};

} // namespace tessarine::viewer::hidden
