#pragma once

#include "viewer/core/services/ServiceInterfaces.h"

#include <cstdint>
#include <string_view>

namespace tessarine::viewer {
class Engine;
}

// What the economy tells the analytics, the game service and the log. A game may have none of them.

namespace tessarine::viewer::economy {

/// One parameter of an analytics event.
struct EventValue {
    EventValue(std::string key, std::string text) : key(std::move(key)), text(std::move(text)) {}
    EventValue(std::string key, std::int64_t number) : EventValue(std::move(key), std::to_string(number)) {}

    std::string key;
    std::string text;
};

void report(const Engine& engine, const std::string& event, const std::vector<EventValue>& values,
            EventTargets targets = EventTargets::Both);
/// With three digits, so that levels sort as texts.
[[nodiscard]] std::string paddedLevel(int level);
/// How long ago the game was started or resumed, on the logarithmic scale.
[[nodiscard]] int sessionLength(const Engine& engine);

/// An achievement and the progress to report for it.
struct Achievement {
    std::string name;
    int percent = 100;
};

/// Nothing for one without a name.
void reportAchievement(const Engine& engine, const Achievement& achievement);
/// Records the branch of a split test, and sends what the statistics have stored.
void reportSplit(const Engine& engine, const std::string& name);
/// Logs that an object is asked for a state by name, if it has that state.
void logStateRequest(const GObject& object, std::string_view state, const GObject* sender);
/// Goes to the log and to the debug overlay.
void warnDesigner(const std::string& warning);

} // namespace tessarine::viewer::economy
