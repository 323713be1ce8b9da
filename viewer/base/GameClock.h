#pragma once

#include <chrono>
#include <cstdint>
#include <ctime>

namespace tessarine::viewer {

/// The time as the game sees it.
class GameClock {
public:
    virtual ~GameClock() = default;
    /// A steady count from some moment before the clock was made; always above 0.
    [[nodiscard]] virtual std::int64_t milliseconds() const = 0;
    /// Seconds since 1970.
    [[nodiscard]] virtual std::int64_t now() const = 0;
};

/// The computer's clock, which can be set to another date for trying out timed events.
class SystemGameClock final : public GameClock {
public:
    [[nodiscard]] std::int64_t milliseconds() const override;
    [[nodiscard]] std::int64_t now() const override;
    /// Runs on from this many seconds since 1970.
    void startAt(std::int64_t seconds) { m_offset += seconds - now(); }

private:
    std::chrono::steady_clock::time_point m_start = std::chrono::steady_clock::now();
    std::int64_t m_offset = 0;
};

/// The local calendar time of a count of seconds since 1970; all zero for one that no calendar holds.
[[nodiscard]] std::tm localTime(std::int64_t seconds);

} // namespace tessarine::viewer
