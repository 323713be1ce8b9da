/*
 * Compares the options of this device with the copy in the game service's cloud and moves a
 * player's game in either direction. Answers of the service enter through handle(); a loaded copy
 * goes on to cloudDataCame(), which remembers it, compares it with the current player's game and
 * keeps it in m_pending where it is due to replace that game. It is then applied at the next
 * onScreenChange(), or by accept() after a question. In the other direction, saveToCloud() sends
 * nothing until the cloud's content has been seen. Until setUp() has stored a service, neither
 * loads nor saves start.
 */
#include "viewer/social/gamecenter/PlatformCloudSave.h"

#include "viewer/base/Log.h"
#include "viewer/base/SaveFile.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/social/common/GameChanges.h"

#include <cerrno>

namespace tessarine::viewer::social {
namespace {

constexpr const char* kStateFile = "cloud_state.dat";
constexpr std::int64_t kSaveIntervalSeconds = 120;
constexpr std::int64_t kDebugSaveIntervalSeconds = 60;

} // namespace

std::filesystem::path PlatformCloudSave::userFile(const char* name) const {
    return m_owner.engine().host.userFolder() / name;
}

void PlatformCloudSave::setUp(IGCService* service) {
    m_majorPath = m_owner.getParamStr("cloud_major");
    if (m_majorPath.empty() || !m_owner.engine().options())
        return;
    m_service = service;
    // Counts as a save, so the first real one has to wait for a full interval.
    m_lastSave = m_owner.engine().clock.now();
    // A number other than 1 (Apply) and 2 (Off), such as 7, ends up as Ask, so an unknown state
    // leads to a question.
    m_state = static_cast<CloudState>(toInt(readFile(userFile(kStateFile)).valueOr({})));
    if (m_state != CloudState::Apply && m_state != CloudState::Off)
        m_state = CloudState::Ask;
    logMessage("\nGGameCenter::init -> cloudState = %d", static_cast<int>(m_state));
}

// Writes the file only on a change. The member is set before that, so after a failed write the new
// state still holds for this run.
void PlatformCloudSave::setCloudState(CloudState state) {
    if (std::exchange(m_state, state) == state)
        return;
    logMessage("\nGGameCenter::setCloudState -> %d", static_cast<int>(state));
    if (!writeSave(userFile(kStateFile), std::to_string(static_cast<int>(state)))) {
        logWithConsole("Error %d saving cloud file!", errno);
        flushLog();
    }
}

// The state has to change first, because applyCloudData() does nothing unless it is Apply.
void PlatformCloudSave::accept() {
    setCloudState(CloudState::Apply);
    applyCloudData(true);
}

void PlatformCloudSave::switchOff() {
    setCloudState(CloudState::Off);
    m_pending = nullptr;
}

// Leaves Off before loading, since startCloudLoad() refuses in that state. A load that does not
// start gets no answer from the service, so the error is announced here.
void PlatformCloudSave::askAgain() {
    setCloudState(CloudState::Ask);
    if (!startCloudLoad())
        m_owner.setStateObjects("clouderrst");
}

// cloudDataCame() stores the current player in m_player, so the comparison is not repeated until
// the player changes again.
void PlatformCloudSave::followPlayer() {
    if (const GOptions* options = m_owner.engine().options(); m_copy && options && options->currentPlayer() != m_player)
        cloudDataCame(m_copy);
}

void PlatformCloudSave::onScreenChange() {
    followPlayer();
    if (!m_pending || m_isAsked || m_state != CloudState::Apply)
        return;
    // The player may have come further while it waited.
    cloudDataCame(m_copy);
    // The new comparison may have dropped the pending copy or turned it into a question.
    if (m_pending && !m_isAsked)
        applyCloudData(true);
}

bool PlatformCloudSave::startCloudLoad() {
    if (!m_service || m_state == CloudState::Off || !m_owner.engine().host.isOnline())
        return false;
    m_loadRequested = true;
    m_lastLoad = m_owner.engine().clock.now();
    m_service->loadCloudCopy();
    return true;
}

std::int64_t PlatformCloudSave::interval() const {
    return m_owner.engine().debugMode ? kDebugSaveIntervalSeconds : kSaveIntervalSeconds;
}

void PlatformCloudSave::saveToCloud() {
    const Engine& engine = m_owner.engine();
    if (!m_service || m_state == CloudState::Off || !engine.host.isOnline())
        return;
    // An unseen copy could hold a better game, so this loads instead of saving. After a load that
    // started at 1000 and failed, nothing happens at 1120 (120 > 120 is false), and the next one
    // can start at 1121.
    if (!m_known.seen) {
        if (!m_loadRequested && (!m_lastLoad || engine.clock.now() - *m_lastLoad > interval()))
            startCloudLoad();
        return;
    }
    followPlayer();
    if (!m_known.mayBeReplaced())
        return;
    logMessage("\nGGameCenter::saveToCloud. cloudMajorField = %s, cloudState = %d", m_majorPath.c_str(),
               static_cast<int>(m_state));
    if (engine.clock.now() - m_lastSave <= interval())
        return;
    // Set before the file is read, so a file that does not parse also waits for an interval until
    // the next attempt.
    m_lastSave = engine.clock.now();
    GOptions& options = *engine.options();
    countChanges(PlayerGame::ofThis(options), options, m_majorPath);
    (void)options.save(&m_owner, CloudSave::No, "changes counted");
    const GDataPtr game = parseRecord(GData::readFile(userFile(GOptions::kFile), true).valueOr({}));
    if (!game)
        return;
    // One copy serves all players, so the last one is consulted before the new one takes its
    // place. m_player is up to date here because followPlayer() has run.
    if (m_copy)
        keepBetterPlayers({game.get(), m_player}, *m_copy, m_majorPath);
    logMessage("\nGGameCenter::saveToCloud -> data\n");
    m_service->saveCloudCopy(game->toXml());
    // Taken as the cloud's content at once, without waiting for the service's answer.
    m_copy = game;
}

void PlatformCloudSave::handle(const CloudEvent& event) {
    const bool hasServerData = event.serverData.has_value();
    switch (event.kind) {
    case CloudEvent::Kind::Load:
        logMessage("\nGameCenter::timer <CLOUD_LOAD>. statusCode = %d, serverData = %d \n", event.status,
                   hasServerData);
        return onLoad(event);
    case CloudEvent::Kind::Update:
        return logMessage("\nGameCenter::timer <CLOUD_UPDATE>. statusCode = %d, serverData = %d \n", event.status,
                          hasServerData);
    case CloudEvent::Kind::Conflict:
        logMessage("\nGameCenter::timer <CLOUD_CONFLICT>. statusCode = %d, localData = %d,\n serverData = %d \n",
                   event.status, event.localData.has_value(), hasServerData);
        return resolveCloudSave(event);
    case CloudEvent::Kind::Resolve:
        return logMessage("\nGameCenter::timer <CLOUD_RESOLVE>. statusCode = %d \n", event.status);
    case CloudEvent::Kind::Delete:
        return logMessage("\nGameCenter::timer <CLOUD_DELETE>. statusCode = %d\n", event.status);
    }
}

// Any answer ends the request, which lets saveToCloud() load again after an error. Where the cloud
// has no copy, there is nothing to ask the player about, so the state becomes Apply.
void PlatformCloudSave::onLoad(const CloudEvent& event) {
    m_loadRequested = false;
    if (event.status == CloudEvent::kStatusNoCopy) {
        m_known = {.seen = true};
        m_copy = nullptr;
        setCloudState(CloudState::Apply);
        m_owner.setStateObjects("cloudnost");
    } else if (event.status != CloudEvent::kStatusOk) {
        m_owner.setStateObjects("clouderrst");
    } else if (!event.discard) {
        cloudDataCame(parseRecord(event.serverData.value_or("")));
    }
}

// The result is built from the bare pointer, so the record has to stay alive while it is used.
PlayerGame PlatformCloudSave::gameIn(const GDataPtr& record) const {
    const GOptions* options = m_owner.engine().options();
    return {record.get(), record && options ? counterpartIn(*record, *options) : 0};
}

Standing PlatformCloudSave::ownStanding() const {
    GOptions* options = m_owner.engine().options();
    return options ? Standing::ofThisGame(*options, m_majorPath) : Standing();
}

void PlatformCloudSave::cloudDataCame(const GDataPtr& record) {
    const Standing local = ownStanding();
    const Standing copy = Standing::of(gameIn(record), m_majorPath);
    logMessage("\nGGameCenter::cloudDataCame -> ver = %lld, val = %d, newver = %lld, newval = %d",
               static_cast<long long>(local.version), local.progress, static_cast<long long>(copy.version),
               copy.progress);
    m_copy = record;
    GOptions* options = m_owner.engine().options();
    if (!options)
        return;
    m_player = options->currentPlayer();
    m_known = KnownRecord::compare(gameIn(record), *options, m_majorPath);
    m_pending = m_known.isDue && m_state != CloudState::Off ? record : nullptr;
    if (record && m_known.mayBeReplaced()) {
        outlive(PlayerGame::ofThis(*options), gameIn(record));
        (void)options->save(&m_owner, CloudSave::No, "copy seen");
    }
    // m_isAsked keeps its old value on this path and means something only while m_pending is set.
    if (!m_pending)
        return;
    // Where only the player can choose, he is asked as long as somebody hears the question.
    m_isAsked = m_state == CloudState::Ask || (m_known.isContested && m_owner.params().findChild("cloudst"));
    logMessage("\nGGameCenter::cloudDataCame -> %s", m_isAsked ? "waiting for user" : "apply on next changeScreen");
    if (m_isAsked)
        m_owner.setStateObjects("cloudst");
}

// Picks one side, merges the other into it and sends the result back under the conflict's token.
// An event without the token or without either side's data is dropped.
void PlatformCloudSave::resolveCloudSave(const CloudEvent& conflict) {
    if (conflict.discard || !conflict.conflictToken || !conflict.localData || !conflict.serverData)
        return;
    const GDataPtr local = parseRecord(*conflict.localData);
    const GDataPtr server = parseRecord(*conflict.serverData);
    const Standing game = ownStanding();
    const bool takeServer =
        prefersSecond("GGameCenter::resolveCloudSave", gameIn(local), gameIn(server), Sent::First, game, m_majorPath);
    logMessage("\nGGameCenter::resolveCloudSave -> useIndex = %d", takeServer ? 2 : 1);
    const GDataPtr chosen = takeServer ? server : local;
    if (Standing::of(gameIn(server), m_majorPath).isNewerThan(game)) {
        // It stays for a newer game to settle.
        m_known.isNewer = true;
        return;
    }
    if (!chosen)
        return;
    if (GOptions* options = m_owner.engine().options()) {
        // This refers to the chosen record itself, so the merging has to come before toXml()
        // below.
        const PlayerGame kept = gameIn(chosen);
        if (const GDataPtr& other = takeServer ? local : server) {
            keepBetterPlayers(kept, *other, m_majorPath);
            if (takeServer)
                joinBought(kept, gameIn(other));
            else
                settle(kept, gameIn(other), *options, m_majorPath);
        }
        // The player may have bought more since the other one went up, and may never play here again.
        if (takeServer)
            joinBought(kept, PlayerGame::ofThis(*options));
        keepDeviceValues(*chosen, *options);
    }
    if (m_service)
        m_service->resolveCloudConflict(*conflict.conflictToken, chosen->toXml());
    // From here on the record is treated like a loaded copy, except that it is applied at once,
    // not at the next change of screen, if no question is needed.
    cloudDataCame(chosen);
    if (m_pending && !m_isAsked)
        applyCloudData(false);
}

void PlatformCloudSave::applyCloudData(bool reload) {
    Engine& engine = m_owner.engine();
    GOptions* options = engine.options();
    if (m_state != CloudState::Apply || !m_pending || !options)
        return logMessage("\nGGameCenter::applyCloudData -> no data to apply");
    if (engine.debugMode) {
        (void)m_pending->save(userFile("options_new.xml"));
        (void)options->save(&m_owner, CloudSave::No, "", "options_orig.xml");
    }
    // When writing fails, m_pending stays, so accept() or, where nobody was asked, the next
    // onScreenChange() can try again.
    if (!writeOptionsFile(*options, *takeOver(gameIn(m_pending), *options))) {
        m_owner.setStateObjects("clouderrst");
        return;
    }
    m_pending = nullptr;
    m_known = {.seen = true};
    if (!reload)
        return rereadOptions(*options);
    logMessage("\nGGameCenter::applyCloudData -> Reload");
    engine.navigation.needReload = true;
}

} // namespace tessarine::viewer::social
