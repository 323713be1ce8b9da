/*
 * Passes what happens in the economy on to the analytics, the game service, the statistics and the
 * log. The functions keep no state of their own and reach their receivers through the engine at
 * each call. Where the game service or the statistics are absent, the call does nothing.
 */
#include "viewer/economy/common/Reports.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/services/OnlineInterfaces.h"
#include "viewer/economy/common/Numbers.h"

namespace tessarine::viewer::economy {

void report(const Engine& engine, const std::string& event, const std::vector<EventValue>& values,
            EventTargets targets) {
    IAnalytics::Parameters parameters;
    for (const EventValue& value : values)
        parameters.emplace_back(value.key, value.text);
    engine.logEvent(event, parameters, targets);
}

std::string paddedLevel(int level) {
    // Pads but does not cut: 7 becomes 007, while 1234 stays 1234 and no longer sorts in line with
    // the rest.
    return formatText("%03d", level);
}

int sessionLength(const Engine& engine) {
    return logScale(engine.clock.now() - engine.activeSinceTime);
}

void reportAchievement(const Engine& engine, const Achievement& achievement) {
    if (IGameCenter* gameCenter = engine.singletons.gameCenter; gameCenter && !achievement.name.empty())
        gameCenter->reportAchievement(achievement.name, achievement.percent);
}

void reportSplit(const Engine& engine, const std::string& name) {
    if (auto* statistics = engine.services.find<IStatistics>(); statistics && statistics->isEnabled()) {
        statistics->addSplitter(name);
        statistics->addInQueuePackets();
    }
}

void logStateRequest(const GObject& object, std::string_view state, const GObject* sender) {
    // The logged code is the state's position among the object's state names. An unknown name
    // gives a negative position and is not logged.
    if (const int code = positionOf(object.stateNames(), state, &StateName::name); code >= 0) {
        logMessage("\n\n %s::state from %d to %d \tthrough object %s\t(%d);\n\n", object.getClassName(),
                   object.getState(), code, sender ? sender->getNameOrUnknown() : "unknown",
                   sender ? sender->id() : kNoId);
    }
}

void warnDesigner(const std::string& warning) {
    logMessage("\n\n !!!!WARNING - %s \n\n", warning.c_str());
    consoleLog("!!!!WARNING - %s", warning.c_str());
}

} // namespace tessarine::viewer::economy
