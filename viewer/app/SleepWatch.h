#pragma once

#include "viewer/base/GameClock.h"
#include "viewer/core/services/IGService.h"

#include <functional>

namespace tessarine::viewer {

/// Notices that the computer has slept, which counts as time away from the game.
class SleepWatch : public IGService {
public:
    SleepWatch(const GameClock& clock, std::function<void()> wake) : m_clock(clock), m_wake(std::move(wake)) {}

    void onResume() override { m_lastSeen = m_clock.now(); }
    void update(int elapsedMs) override {
        constexpr std::int64_t kShortestSleep = 60;
        const std::int64_t now = m_clock.now();
        // The frame's own time has been counted.
        if (now - std::exchange(m_lastSeen, now) - elapsedMs / 1000 >= kShortestSleep)
            m_wake();
    }

private:
    const GameClock& m_clock;
    const std::function<void()> m_wake;
    /// In seconds since 1970.
    std::int64_t m_lastSeen = m_clock.now();
};

} // namespace tessarine::viewer
