/*
 * Writes the age of the installation, the played time and the local date into the options, and
 * counts launches. update() keeps a running total of seconds: its first call starts from the saved
 * minutes, and later ones add what has passed since m_stamp. resume() moves that stamp, so a pause
 * is not added. countLaunch() needs no object and works on the stored values alone.
 */
#include "viewer/core/options/PlayTime.h"

#include "viewer/base/GameClock.h"
#include "viewer/core/options/OptionsStore.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

constexpr std::int64_t kMinute = 60;
constexpr std::int64_t kHour = 60 * kMinute;

// Built from the local year and day of the year, so that 23:50 and 00:10 are one day apart. A
// tm_year of 124 with tm_yday 59 gives the 60th day of 2024.
std::chrono::sys_days localDay(std::int64_t seconds) {
    using namespace std::chrono;
    constexpr int kFirstYear = 1900;
    const std::tm time = localTime(seconds);
    return sys_days(year(time.tm_year % 10000 + kFirstYear) / January / 1) + days(time.tm_yday);
}

} // namespace

// With a program start of 1000, a saved "cur_time" of 1600 and now at 1660, a first call adds 60
// seconds, not 660.
void PlayTime::update(OptionsStore& options, std::int64_t programStart, std::int64_t now) {
    GData& clock = options.getData();
    const std::int64_t installed = std::max<std::int64_t>(options.getInt64("r_install", programStart), 0);
    clock.setValueInt64("r_install", installed);
    const std::int64_t age = std::max<std::int64_t>(now - installed, 0);
    clock.setValueInt64("r_hours", age / kHour);
    m_hours = static_cast<float>(age) / kHour;

    // Whole minutes are stored, so up to 59 seconds are lost between two runs.
    if (m_played < 1)
        m_played = std::max(options.getInt("r_playtime"), 0) * kMinute;
    // After a reload the time up to the last saved update is in "r_playtime" already.
    const std::int64_t counted = std::max(std::min(options.getInt64("cur_time", programStart), now), programStart);
    // The clock may have been set back.
    m_played += std::max<std::int64_t>(now - m_stamp.value_or(counted), 0);
    m_stamp = now;
    clock.setValueInt64("r_playtime", m_played / kMinute);

    const std::tm local = localTime(now);
    clock.setValueInt("cur_day", local.tm_mday);
    clock.setValueInt("cur_mon", local.tm_mon);
    // Must come after `counted` has read the former value.
    clock.setValueInt64("cur_time", now);
    clock.setValueInt("cur_hours", local.tm_hour);
    clock.setValueInt("cur_mins", local.tm_min);
    clock.setValueInt("cur_weekd", local.tm_wday);
}

void PlayTime::resume(std::int64_t now) {
    if (m_stamp)
        m_stamp = now;
}

void PlayTime::countLaunch(OptionsStore& options, std::int64_t now) {
    options.setInt64("r_launches", std::int64_t{options.getInt("r_launches")} + 1);
    const std::int64_t gap = (localDay(now) - localDay(options.getInt64("r_lastlaunch", 0))).count();
    // The same day keeps the row, the next one adds 1, and any other gap starts at 1 again. A
    // first launch is measured from 1970, so it gives 1.
    options.setInt64("r_days", gap == 0 || gap == 1 ? options.getInt("r_days", 1) + gap : 1);
    options.setInt64("r_lastlaunch", now);
}

} // namespace tessarine::viewer
