#pragma once

#include "viewer/core/services/IGService.h"
#include "viewer/core/services/ServiceInterfaces.h"
#include "viewer/social/statistics/StatisticsStore.h"

#include <optional>

namespace tessarine::viewer {
class Engine;
} // namespace tessarine::viewer

namespace tessarine::viewer::social {

/// Records sessions, events and split names, and sends them to the server that "[Statistics] Url" names. Without that
/// setting it does nothing at all.
class GStatistics final : public IGService, public IStatistics {
public:
    static constexpr int kSendIntervalMs = 180'000;
    static constexpr int kRetryIntervalMs = 300'000;

    explicit GStatistics(Engine& engine) : m_engine(engine) {}
    ~GStatistics() override { flush(); }

    /// A value that is no number is sent as a digest of its text.
    void logEvent(const std::string& name, const IAnalytics::Parameters& parameters);

    bool isEnabled() const override;
    void addSplitter(const std::string& name) override;
    bool addInQueuePackets() override;
    void suspendSession() override;
    void resumeSession() override;
    void advance(int elapsedMs) override;
    void onChangeScreen(int screenId) override;

private:
    /// Loads the store and starts the first session, once. False while the client is disabled.
    bool ensureStarted();
    /// Gives the event that the first session reports: "install", "update" or none.
    [[nodiscard]] const char* recordVersion(int version);
    void startSession(const char* versionEvent, bool first);
    void closeSession();
    GData& addSessionPacket(PacketType type, std::string_view typeName);
    void addEvent(const std::string& name, const IAnalytics::Parameters& parameters);
    [[nodiscard]] bool addInQueuePacket(const GDataPtr& packet);
    void sendNow();
    void scheduleSending(int elapsedMs);
    void purge();
    /// Writes the store if it has changed; once in a frame is enough, however many events it had.
    void flush();

    Engine& m_engine;
    std::optional<StatisticsStore> m_store;
    std::optional<GroupBinaryPacketQueue> m_queue;
    /// Events from before the options were loaded, which know the version.
    std::vector<std::pair<std::string, IAnalytics::Parameters>> m_earlyEvents;
    std::int64_t m_sessionMs = 0;
    std::int64_t m_applicationMs = 0;
    std::int64_t m_countdownMs = kSendIntervalMs;
    bool m_purgeDue = false;
    bool m_changed = false;
};

} // namespace tessarine::viewer::social
