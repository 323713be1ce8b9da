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
    /// False in a game that names no statistics server. Every operation then does nothing.
    [[nodiscard]] virtual bool isEnabled() const = 0;
    /// Records the name of a split test's branch, once.
    virtual void addSplitter(const std::string& name) = 0;
    /// Queues every stored packet that was not sent yet. False when the queue is full.
    virtual bool addInQueuePackets() = 0;
    /// Closes the session, sends what may be sent and saves the rest.
    virtual void suspendSession() {}
    /// Starts a session and sends what may be sent.
    virtual void resumeSession() {}
    /// Runs in every frame of the game, also while errors stop the other services.
    virtual void advance(int /*elapsedMs*/) {}
    virtual void onChangeScreen(int /*screenId*/) {}
};

/// Who gets an analytics event, as bits: the platform's analytics service and the usage statistics.
enum class EventTargets { Service = 1, Statistics = 2, Both = 3 };

/// Named events. Send them with `Engine::logEvent`.
class IAnalytics {
public:
    using Parameters = std::vector<std::pair<std::string, std::string>>;
    virtual ~IAnalytics() = default;
    virtual void logEvent(const std::string& name, const Parameters& parameters, EventTargets targets, bool timed) = 0;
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
