#pragma once

#include <cstdint>
#include <optional>

namespace tessarine::viewer {

class OptionsStore;

/// Keeps the options' values on time: since the installation, played so far, and the date. Times are seconds since
/// 1970.
class PlayTime {
public:
    void update(OptionsStore& options, std::int64_t programStart, std::int64_t now);
    /// Leaves out the time since the last update, in which the game was paused.
    void resume(std::int64_t now);
    /// Counts a launch, and the days in a row that had one.
    static void countLaunch(OptionsStore& options, std::int64_t now);

    /// Both as of the last update.
    [[nodiscard]] std::int64_t playedSeconds() const { return m_played; }
    [[nodiscard]] float hoursSinceInstall() const { return m_hours; }

private:
    float m_hours = 0;
    std::int64_t m_played = 0;
    std::optional<std::int64_t> m_stamp;
};

} // namespace tessarine::viewer
