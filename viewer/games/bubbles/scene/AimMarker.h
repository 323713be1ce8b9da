#pragma once

#include "viewer/games/bubbles/scene/ShooterSettings.h"

namespace tessarine::viewer::bubbles {

/// The mark that appears beside a finger that aims for a while, which would otherwise hide where it points.
class AimMarker {
public:
    void press(GVec2f point, const GData& params) {
        m_point = point;
        m_offset = readFloat(params, "aimoffset", 0, -kFurthest, kFurthest);
        m_untilShown = params.getInt("aimtm", kNever);
        m_untilArmed = params.getInt("aimmvtm", kNever);
    }
    void drag(GVec2f point) {
        m_point = point;
        m_shown |= m_armed;
    }
    void release() { *this = {}; }
    void advance() {
        m_shown |= m_untilShown >= 0 && (m_untilShown -= kStepMs) < 1;
        m_armed |= m_untilArmed >= 0 && (m_untilArmed -= kStepMs) < 1;
    }

    /// Beyond the pointer as seen from the gun; nothing while it is hidden.
    [[nodiscard]] std::optional<GVec2f> position(GVec2f gun) const {
        if (!m_shown)
            return std::nullopt;
        const float distance = (m_point - gun).length();
        return distance > 0 ? m_point + (m_point - gun) * (m_offset / distance) : m_point;
    }

private:
    static constexpr int kNever = -1;

    GVec2f m_point;
    float m_offset = 0;
    int m_untilShown = kNever;
    int m_untilArmed = kNever;
    bool m_shown = false;
    /// The next move shows it.
    bool m_armed = false;
};

} // namespace tessarine::viewer::bubbles
