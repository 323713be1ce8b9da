/*
 * Keeps sessions, events and split names as packets in a store and passes them to a queue for
 * sending. `ensureStarted` creates the queue and the store on first use and opens the first
 * session. New packets go into the store, are encoded into the queue by `addInQueuePackets`, and
 * are sent from `advance`, or at once when a session starts or is suspended. `m_changed` asks for
 * a save and `m_purgeDue` for a purge, and both are acted on later.
 */
#include "viewer/social/statistics/GStatistics.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/media/GameConfig.h"
#include "viewer/social/common/Md5.h"
#include "viewer/social/common/Numbers.h"
#include "viewer/social/common/SaveRecord.h"

namespace tessarine::viewer::social {
namespace {

using QueueState = GroupBinaryPacketQueue::State;

constexpr std::size_t kLongestAppId = 255;

// Text made up of digits, signs, commas and points is read as a number; one other character makes
// it a digest. So "12" is a number, while "1e3" and "level2" become digests.
std::int64_t numberOf(std::string_view value) {
    return value.find_first_not_of("+,-.0123456789") == value.npos ? strToInt64(value) : md5Number(value);
}

} // namespace

bool GStatistics::isEnabled() const {
    return m_store || !m_engine.config.getIcfValue("Statistics", "Url").empty();
}

bool GStatistics::ensureStarted() {
    if (m_store || !isEnabled())
        return m_store.has_value();
    const GameConfig& config = m_engine.config;
    GOptions* options = m_engine.options();
    const int version = clampToInt(Standing::of({options ? &options->getData() : nullptr}, {}).version);
    const std::string title = config.getIcfValue("Game", "AppTitle");
    m_queue.emplace(m_engine.createHttp(), config.getIcfValue("Statistics", "Url"),
                    StatisticsSender{std::string(utf8Prefix(title, kLongestAppId)), version, {}});
    // The queue was made first, so wherever `m_store` is set, `m_queue` can be used. From here on
    // `ensureStarted` returns true at once, so the call that `sendNow` leads to does not start a
    // second session.
    GData& root = m_store.emplace(m_engine.host.userFolder() / "tvmstat.db").root();
    root.setAttr("devOS", m_engine.host.deviceOs());
    root.setAttr("devPlatform", m_engine.host.deviceModel());
    root.setAttr("devStore", config.getIcfValue("Game", "Market"));

    // The window starts active, so no activation will come for this session.
    startSession(recordVersion(version), true);
    for (const auto& [name, parameters] : std::exchange(m_earlyEvents, {}))
        addEvent(name, parameters);
    sendNow();
    return true;
}

const char* GStatistics::recordVersion(int version) {
    GData& root = m_store->root();
    // Must be asked before `version` is written, or a first install would pass for an update. If
    // the store holds 3 and the game is 4, `version` and `insUpID` change, while `trackID` keeps
    // the value from the install.
    const bool installed = root.has("version");
    if (installed && root.getInt("version") == version)
        return nullptr;
    root.setValueInt("version", version);
    root.setValueInt64("insUpID", m_engine.clock.now() * kMillisecondsPerSecond);
    if (!installed)
        root.setAttr("trackID", root.getStr("insUpID"));
    return installed ? "update" : "install";
}

void GStatistics::startSession(const char* versionEvent, bool first) {
    GData& root = m_store->root();
    root.setValueInt("prevSessionClosed", 0);
    // Raised before the first packet, as each packet copies the number: after session 7, the start
    // packet already carries 8.
    root.setValueUInt64("currSessionID", root.getUInt64("currSessionID") + 1);
    m_sessionMs = 0;
    addSessionPacket(PacketType::SessionStart, "PT_START_SESSION");
    if (versionEvent)
        addEvent(versionEvent, {{"version", root.getStr("version")}});
    addEvent("startSession", {{"first", first ? "1" : "0"}});
}

void GStatistics::closeSession() {
    addEvent("closeSession", {});
    addSessionPacket(PacketType::SessionClose, "PT_CLOSE_SESSION")
        .setValueInt64("longTime", m_sessionMs / kMillisecondsPerSecond);
    m_store->root().setValueInt("prevSessionClosed", 1);
    m_sessionMs = 0;
    purge();
}

void GStatistics::resumeSession() {
    // `ensureStarted` opens the first session itself; going on would open another.
    if (!m_store) {
        ensureStarted();
        return;
    }
    startSession(nullptr, false);
    sendNow();
}

void GStatistics::suspendSession() {
    if (!ensureStarted())
        return;
    closeSession();
    sendNow();
    flush();
}

void GStatistics::onChangeScreen(int) {
    if (!ensureStarted())
        return;
    m_engine.logEvent("screensView", {}, EventTargets::Service);
    addInQueuePackets();
    purge();
    m_changed = true;
}

GData& GStatistics::addSessionPacket(PacketType type, std::string_view typeName) {
    GData& packet = m_store->addPacket(type, typeName);
    const std::string now = std::to_string(m_engine.clock.now() * kMillisecondsPerSecond);
    packet.setAttr("sesID", m_store->root().getStr("currSessionID"));
    packet.setAttr("insUpID", m_store->root().getStr("insUpID"));
    packet.setAttr("dtimeUTC", now);
    packet.setAttr("dtimeLocal", now);
    m_changed = true;
    return packet;
}

void GStatistics::addEvent(const std::string& name, const IAnalytics::Parameters& parameters) {
    GData& packet = addSessionPacket(PacketType::Event, "PT_EVENT");
    packet.setAttr("name", name);
    packet.setValueInt64("longTimeApp", m_applicationMs / kMillisecondsPerSecond);
    packet.setValueInt64("parCnt", std::ssize(parameters));
    for (const auto& [key, value] : parameters) {
        GData& parameter = packet.addChild("pr");
        parameter.setAttr("name", key);
        parameter.setValueInt64("value", numberOf(value));
    }
}

void GStatistics::logEvent(const std::string& name, const IAnalytics::Parameters& parameters) {
    // Starting before the options are loaded would record a version worked out without them, so
    // the event waits in memory. `ensureStarted` adds it later, after the session's own packets.
    if (!m_store && !m_engine.singletons.options && isEnabled()) {
        m_earlyEvents.emplace_back(name, parameters);
    } else if (ensureStarted()) {
        addEvent(name, parameters);
        addInQueuePackets();
    }
}

void GStatistics::addSplitter(const std::string& name) {
    if (!ensureStarted() || !m_store->addSplitter(name, m_store->root().getStr("insUpID")))
        return;
    m_store->addPacket(PacketType::Splitter, "PT_SPLITTER").setAttr("name", name);
    m_changed = true;
}

bool GStatistics::addInQueuePackets() {
    if (!ensureStarted() || m_queue->isOverLimit())
        return false;
    logMessage("\nGStatistics::addInQueuePackets()");
    GDataPtr packet = m_store->firstNewPacket();
    // The loop relies on a queued or dropped packet leaving the new state; otherwise the same one
    // would come back for ever.
    while (packet && addInQueuePacket(packet))
        packet = m_store->firstNewPacket();
    return true;
}

bool GStatistics::addInQueuePacket(const GDataPtr& packet) {
    using Added = GroupBinaryPacketQueue::Added;
    const int id = packet->getInt("id");
    logMessage("\nGStatistics::addInQueuePacket packet id=%d", id);
    if (m_queue->isOverLimit()) {
        logMessage("\nGStatistics::addInQueuePacket packet id=%d not added queue is full", id);
        return false;
    }
    // The record is fixed here: attributes set on the packet after this are not in it.
    const std::string record = encodePacket(*packet, m_store->root());
    const Added added = m_queue->add(packet, record);
    const char* outcome = added == Added::Yes         ? "added in queue "
                          : added == Added::QueueFull ? "not added queue is full"
                                                      : "fits no body and is dropped";
    logMessage("\nGStatistics::addInQueuePacket packet id=%d with size %zu %s", id, record.size(), outcome);
    // A packet that fits no body is marked broken, so that it does not block those behind it. When
    // the queue is full the packet keeps its state and can be tried again.
    if (added != Added::QueueFull)
        setPacketState(*packet, added == Added::Yes ? PacketState::Queued : PacketState::Broken);
    return added != Added::QueueFull;
}

void GStatistics::sendNow() {
    addInQueuePackets();
    m_queue->send();
}

void GStatistics::advance(int elapsedMs) {
    if (!ensureStarted())
        return;
    m_applicationMs += elapsedMs;
    m_sessionMs += elapsedMs;
    scheduleSending(elapsedMs);
    flush();
}

void GStatistics::scheduleSending(int elapsedMs) {
    const QueueState state = m_queue->state();
    if (state == QueueState::AllSent || state == QueueState::Failed) {
        // `elapsedMs` is added because it is taken off again below in the same call: 180000 + 16 -
        // 16 leaves the full interval.
        m_countdownMs = std::int64_t{state == QueueState::AllSent ? kSendIntervalMs : kRetryIntervalMs} + elapsedMs;
        if (state == QueueState::AllSent)
            m_purgeDue = m_changed = true;
        m_queue->becomeIdle();
    }
    // A full queue does not wait for the countdown, unless the last send failed; then the retry
    // interval must run out first.
    if (m_queue->state() == QueueState::Idle && m_queue->isOverLimit() && !m_queue->lastSendFailed())
        sendNow();
    // The countdown also runs during a send. Once it is shorter than a frame, an idle queue is
    // tried each frame until it has a body to send.
    if (m_queue->state() != QueueState::Idle || m_countdownMs >= elapsedMs) {
        m_countdownMs -= elapsedMs;
        return;
    }
    // Every frame comes here until there is something to send, and a game that is left alone must not fill its log.
    if (m_store->firstNewPacket())
        addInQueuePackets();
    m_queue->send();
}

void GStatistics::purge() {
    // Falls due when the queue has sent everything, but is done at a screen change or the end of a
    // session.
    if (std::exchange(m_purgeDue, false))
        m_store->purge();
}

void GStatistics::flush() {
    // `m_changed` is set only where the store exists, so the store needs no test here, even from
    // the destructor. The two times are saved along with some other change, not by themselves.
    if (!std::exchange(m_changed, false))
        return;
    m_store->root().setValueInt64("currSessionTime", m_sessionMs / kMillisecondsPerSecond);
    m_store->root().setValueInt64("applicationTime", m_applicationMs / kMillisecondsPerSecond);
    m_store->save();
}

} // namespace tessarine::viewer::social
