#pragma once

#include "viewer/core/ClassInfo.h"

#include <utility>

namespace tessarine::viewer {

/// Tells a saved game when to save what the player has used of his time or bought for it: whenever he may not return to
/// it, with the options, and from time to time, since a killed game hears nothing of its end.
class UseWatch {
public:
    [[nodiscard]] static bool isDue(Broadcast message) {
        return message == Broadcast::Leave || message == Broadcast::Close || message == Broadcast::Pause ||
               message == Broadcast::Save;
    }
    /// For each tick of the game.
    [[nodiscard]] bool isDue(float dt) {
        constexpr float kPeriodMs = 10'000;
        m_sinceSave += dt;
        return m_sinceSave >= kPeriodMs && std::exchange(m_sinceSave, 0.0F) > 0;
    }

private:
    float m_sinceSave = 0;
};

} // namespace tessarine::viewer
