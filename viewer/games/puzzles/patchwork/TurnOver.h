#pragma once

#include "viewer/games/puzzles/patchwork/PatchworkSettings.h"

namespace tessarine::viewer::patchwork {

/// The turning over of something flat: it shrinks to a line, changes its side, and grows again.
class TurnOver {
public:
    enum class Event { None, SideChanged, Ended };

    /// Changes `scale` along the axis of the turn, from `full` and back to it.
    Event advance(GVec2f& scale, float full, const PatchworkSettings& settings, float dt) {
        constexpr float kDegreesToALine = 90;
        const float step = stepAt(settings.turnOverSpeed, dt) / kDegreesToALine;
        float& size = scale.*settings.turnAxis();
        size += m_growing ? step : -step;
        if (m_growing ? size <= full : size >= 0)
            return Event::None;
        size = m_growing ? full : 0;
        m_growing = !m_growing;
        return m_growing ? Event::SideChanged : Event::Ended;
    }
    [[nodiscard]] bool isGrowing() const { return m_growing; }

private:
    bool m_growing = false;
};

} // namespace tessarine::viewer::patchwork
