/*
 * Takes an event, adds the player's times to a copy of its parameters and hands the result to the
 * statistics, Facebook and the platform's provider, as the target bits ask. Facebook and the
 * provider may be missing and are then passed over. In debug mode the event also goes to a text
 * log.
 */
#include "viewer/social/statistics/Analytics.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/services/OnlineInterfaces.h"
#include "viewer/social/common/DebugFiles.h"
#include "viewer/social/common/Numbers.h"
#include "viewer/social/statistics/GStatistics.h"

namespace tessarine::viewer::social {
namespace {

// One shared bit is enough: 6 and 2 match, 4 and 2 do not.
bool includes(EventTargets targets, EventTargets wanted) {
    return (static_cast<int>(targets) & static_cast<int>(wanted)) != 0;
}

void appendToEventLog(const std::string& name, const IAnalytics::Parameters& parameters) {
    std::string line = formatText("\n%20s : ", name.c_str());
    for (const auto& [key, value] : parameters)
        line += formatText("%10s = %-10s, ", key.c_str(), value.c_str());
    appendToLogFile("flurry.log", line);
}

} // namespace

void Analytics::logEvent(const std::string& name, const Parameters& parameters, EventTargets targets, bool timed) {
    Parameters all = parameters;
    addPlayerTimes(all);
    if (m_engine.debugMode)
        appendToEventLog(name, all);
    auto* provider = m_engine.services.find<IAnalyticsProvider>();
    // False without a provider too, so this flag alone guards the call through the pointer below.
    const bool started = provider && provider->isSessionStarted();
    logMessage("\nGFlurry::log_event event_name = %s, params_count = %zu, timed = %d, _flurry_start=%d\n", name.c_str(),
               all.size(), timed, started);
    flushLog();

    if (includes(targets, EventTargets::Statistics))
        m_statistics.logEvent(name, all);
    if (IFacebook* facebook = m_engine.singletons.facebook; facebook && includes(targets, EventTargets::Both))
        facebook->logEventCustom(name, all);
    if (started && includes(targets, EventTargets::Service))
        provider->logEvent(name, all, timed);
}

void Analytics::addPlayerTimes(Parameters& parameters) const {
    const auto add = [&](const char* key, float seconds) {
        parameters.emplace_back(key, std::to_string(logScaled(seconds)));
    };
    GOptions* options = m_engine.options();
    // Without options there is no play time to read, so the program start time is the one value
    // added.
    if (!options)
        return add("t_log_ses", static_cast<float>(m_engine.programStartTime));
    options->updateInstallTime();
    // Hours are turned into seconds, so that both values have the same unit before `logScaled`.
    add("t_log_cal", options->playTime().hoursSinceInstall() * kSecondsPerHour);
    add("t_log_play", static_cast<float>(options->playTime().playedSeconds()));
}

} // namespace tessarine::viewer::social
