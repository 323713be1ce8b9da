#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer::hidden {

/// A straight flight of an object at an even speed, during which it spins.
class Flight {
public:
    /// Both per millisecond.
    struct Speeds {
        float travel = 0;
        float spin = 0;

        /// From "vf" and "vr", which are per second.
        [[nodiscard]] static Speeds of(const GObject& owner) {
            constexpr float kUsualTravel = 10;
            return {owner.getParamFloat("vf", kUsualTravel) / kMillisecondsPerSecond,
                    owner.getParamFloat("vr", kFullTurn) / kMillisecondsPerSecond};
        }
    };

    Flight() = default;
    /// From where the object is to a point of its parent. Without a speed the flight takes no time.
    Flight(const GObject& object, GVec2f target, Speeds speeds)
        : m_from(object.position()), m_to(target), m_startAngle(object.angle), m_spin(speeds.spin),
          m_duration(speeds.travel > 0 ? (m_to - m_from).length() / speeds.travel : 0) {}

    [[nodiscard]] bool isOverAt(float elapsed) const { return !(elapsed < m_duration); }
    /// Before the end: puts the object where it is by then, and gives the part of the way that lies behind it.
    float place(GObject& object, float elapsed) const {
        const float done = elapsed / m_duration;
        object.setPosition(m_from + (m_to - m_from) * done);
        object.angle = m_startAngle + m_spin * elapsed;
        return done;
    }
    [[nodiscard]] float startAngle() const { return m_startAngle; }

private:
    GVec2f m_from;
    GVec2f m_to;
    float m_startAngle = 0;
    float m_spin = 0;
    float m_duration = 0;
};

} // namespace tessarine::viewer::hidden
