#pragma once

#include "viewer/core/services/IGService.h"
#include "viewer/core/services/ServiceInterfaces.h"

namespace tessarine::viewer {
class Engine;
} // namespace tessarine::viewer

namespace tessarine::viewer::social {

class GStatistics;

/// A platform's own analytics, among the engine's services. The desktop has none.
class IAnalyticsProvider {
public:
    virtual ~IAnalyticsProvider() = default;
    [[nodiscard]] virtual bool isSessionStarted() const = 0;
    virtual void logEvent(const std::string& name, const IAnalytics::Parameters& parameters, bool timed) = 0;
    virtual void endTimedEvent(const std::string& name) = 0;
};

/// Every analytics event of the game passes through here. It adds how long the player has had and played the game, and
/// hands the event to its targets.
class Analytics final : public IGService, public IAnalytics {
public:
    Analytics(Engine& engine, GStatistics& statistics) : m_engine(engine), m_statistics(statistics) {}

    void logEvent(const std::string& name, const Parameters& parameters, EventTargets targets, bool timed) override;

private:
    void addPlayerTimes(Parameters& parameters) const;

    Engine& m_engine;
    GStatistics& m_statistics;
};

} // namespace tessarine::viewer::social
