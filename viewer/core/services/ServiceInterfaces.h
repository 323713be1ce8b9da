#pragma once

#include "viewer/core/ClassInfo.h"

#include <string>
#include <utility>
#include <vector>

// What the core and the player ask of services that other folders provide. A service derives from `IGService` and one
// of these, and is found with `engine.services.find<Interface>()`. A game runs without any of them.

namespace tessarine::viewer {

class GObject;

/// Usage statistics.
class IStatistics {
public:
    virtual ~IStatistics() = default;
    /// Closes the session, sends what may be sent and saves the rest.
    virtual void suspendSession() = 0;
    /// Starts a session and sends what may be sent.
    virtual void resumeSession() = 0;
    /// Runs in every frame of the game, also while errors stop the other services.
    virtual void advance(int elapsedMs) = 0;
    virtual void onChangeScreen(int screenId) = 0;
};

/// Named events for an analytics provider.
class IAnalytics {
public:
    using Parameters = std::vector<std::pair<std::string, std::string>>;
    virtual ~IAnalytics() = default;
    virtual void logEvent(const std::string& name, const Parameters& parameters) = 0;
};

/// An object and the state it is to enter when something has happened.
struct StateTarget {
    int objectId = kNoId;
    std::string state;
};

/// A script's request for a content pack.
struct DownloadInfo {
    std::string pack;
    StateTarget started;
    StateTarget loaded;
    StateTarget failed;
};

/// Takes requests for content packs.
class IDownloads {
public:
    virtual ~IDownloads() = default;
    virtual void request(DownloadInfo info) = 0;
    virtual void setProgressObject(int objectId) = 0;
};

/// Hears of every state that a machine enters in debug mode, and may hold the game there.
class IBreakPoints {
public:
    virtual ~IBreakPoints() = default;
    virtual void onBreakPoint(GObject& machine) = 0;
};

} // namespace tessarine::viewer
