#pragma once

#include <chrono>

namespace tessarine::viewer {

/// Tells when the next frame is due, so that there are as many as the display shows. Where a swap waits for the
/// display, the frame is begun early enough for it; where it does not (a software driver, an unchanged frame), nothing
/// runs ahead.
class FramePacer {
public:
    explicit FramePacer(int framesPerSecond)
        : m_period(std::chrono::duration_cast<Clock::duration>(kAhead * std::chrono::seconds(1) / framesPerSecond)) {}

    /// 0 when it is due.
    [[nodiscard]] int millisecondsLeft() const {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(m_due - kLead - Clock::now());
        return left.count() > 0 ? static_cast<int>(left.count()) : 0;
    }
    /// A late frame is followed by one at the usual distance, not by a quick one.
    void begin() { m_due = std::max(m_due, Clock::now()) + m_period; }

private:
    using Clock = std::chrono::steady_clock;
    /// Less than the display's own period, whose rate is known in whole numbers only: a frame that drifts behind it
    /// would be missed from time to time.
    static constexpr double kAhead = 0.99;
    static constexpr std::chrono::milliseconds kLead{2};

    Clock::duration m_period;
    Clock::time_point m_due;
};

} // namespace tessarine::viewer
