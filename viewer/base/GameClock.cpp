/*
 * Supplies a steady millisecond count and a calendar time shifted by m_offset.
 */
#include "viewer/base/GameClock.h"

namespace tessarine::viewer {

std::int64_t SystemGameClock::milliseconds() const {
    // The added 1 keeps the first millisecond above 0.
    return 1 +
           std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - m_start).count();
}

std::int64_t SystemGameClock::now() const {
    return std::chrono::system_clock::to_time_t(std::chrono::system_clock::now()) + m_offset;
}

std::tm localTime(std::int64_t seconds) {
    const auto time = static_cast<std::time_t>(seconds);
    // The result lies in a shared buffer that later calls overwrite, hence the copy.
    const std::tm* local = std::localtime(&time);
    return local ? *local : std::tm{};
}

} // namespace tessarine::viewer
