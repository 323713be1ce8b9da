#pragma once

#include "viewer/base/Math.h"

#include <algorithm>
#include <utility>

namespace tessarine::viewer::hidden {

/// Tells the clicks that found nothing from those that found something, dragged the view or zoomed it.
class ClickJudge {
public:
    /// The press of that number is not judged before `delay` milliseconds have passed.
    void press(GVec2f point, int number, float delay) {
        m_pressPoint = point;
        m_press = number;
        m_delay = delay;
        // The one before may have ended elsewhere.
        if (!m_clicked)
            m_moved = m_doubled = false;
    }
    /// A move of at least `tolerance` from the press makes the click a drag.
    void move(GVec2f point, float tolerance) {
        const float way = (point - m_pressPoint).lengthSquared();
        m_moved |= way > 0 && way >= tolerance * tolerance;
    }
    void release(GVec2f point) {
        m_clicked = true;
        m_clickPoint = point;
    }
    void doubleTouch() { m_doubled = true; }
    /// The press of that number, or what came of it, has hit an object. After its end the number is that of the next.
    void noteHit(int number) {
        m_hitPress = std::min(number, m_press);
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
        const bool isMiss = m_hitPress < m_press && (dragsCount || (!m_moved && !m_doubled));
        m_moved = m_doubled = false;
        return isMiss;
    }
    [[nodiscard]] GVec2f clickPoint() const { return m_clickPoint; }

private:
    GVec2f m_pressPoint;
    GVec2f m_clickPoint;
    float m_delay = 0;
    int m_press = 0;
    int m_hitPress = 0;
    bool m_clicked = false;
    bool m_moved = false;
    bool m_doubled = false;
};

} // namespace tessarine::viewer::hidden
