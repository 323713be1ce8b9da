/*
 * Keeps the game on this device and the player's record on the backend in step, through load, save
 * and resolve requests. A load brings one record, which is compared with the local game and then
 * applied, offered to the player or left alone, or two, of which one has to be chosen first. What
 * is known of each player's record decides whether a save may replace it. Requests note who asked
 * in m_asker, since another may be playing when the answer comes. m_offer holds a single loaded
 * record, m_conflict two unread ones, and m_choice the outcome between them.
 */
#include "viewer/social/cloud/SaveSync.h"

#include "viewer/base/GDataFormats.h"
#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/Installation.h"
#include "viewer/core/scene/OwnSettings.h"
#include "viewer/social/cloud/PlayerProfile.h"
#include "viewer/social/common/GameChanges.h"

namespace tessarine::viewer::social {
namespace {

/// Which change of this device the player's last patch was, until the backend is known to have heard of it. All saves
/// that hold that change tell it, so the next load shows whether one got through.
constexpr const char* kPatchChange = "cloud.patched";
/// In its place, an older game has kept a "1" for all players.
constexpr const char* kOldPatchFlag = "was_parse_patch";

constexpr const char* kUserId = "ParseUserID";
constexpr const char* kUserName = "username";
constexpr const char* kNobody = "user";

/// The record's player has the index that another device gave him.
PlayerGame gameIn(const GDataPtr& record) {
    // Without a record the tree is null and the player is 0.
    return {record.get(), record ? record->getInt("cur_player") : 0};
}

bool hasUntoldPatch(const GOptions& options) {
    return options.getPlayerInt(kPatchChange) != 0 || options.getBool(kOldPatchFlag);
}

/// Who starts afresh gets a new element, and keeps his name.
bool isSamePlayer(const GData& former, const GData& current) {
    return former.tag() == current.tag() ||
           (former.tag() == OptionsStore::kGonePlayer && former.getStr("name") == current.getStr("name"));
}

std::string oneLine(const GData* tree) {
    return tree ? writeXml(*tree, XmlLayout::OneLine) : std::string();
}

} // namespace

SaveSync::SaveSync(CloudContext& cloud)
    : m_cloud(cloud), m_known(cloud.object.engine().services.registerService<KnownRecords>()) {
    // A question that was open has gone with the layout that asked it.
    forgetUnsettled();
}

// An entry that is dropped here starts out unseen when it is looked up again, so mustLoadFirst
// asks for a load.
void SaveSync::forgetUnsettled() const {
    std::erase_if(m_known.records, [](const auto& each) { return !each.second.mayBeReplaced(); });
}

void SaveSync::readSettings() {
    m_gameName = m_cloud.object.getParamStr("gamename");
    m_majorPath = m_cloud.object.getParamStr("cloud_major");
    m_autoApply = m_cloud.object.getParamInt("auto_apply", 1) != 0;
}

void SaveSync::addEvent(std::string name, IAnalytics::Parameters parameters) {
    m_events.push_back({std::move(name), std::move(parameters)});
}

void SaveSync::writeGame(JsonWriter& body, bool withMarket) const {
    m_cloud.writeGameVersion(body.object("game").text("name", m_gameName));
    if (withMarket)
        body.text("market", m_cloud.market);
    body.end();
}

// A player without a user id is entered by his index, so player 2 moves from "2" to "abc" once
// that id is stored. An id therefore has to be stored before anything is learnt about its record.
KnownRecord& SaveSync::knownTo(const CloudPlayer& player) const {
    return m_known.records[player.userId.empty() ? std::to_string(player.index) : player.userId];
}

// The whole entry is replaced, so marks such as isStale and isDeclined end here unless the new
// record sets them.
void SaveSync::learn(KnownRecord record) const {
    record.seenAt = m_cloud.object.engine().clock.now();
    known() = record;
}

bool SaveSync::mustLoadFirst() {
    const auto isRecent = [now = m_cloud.object.engine().clock.now()](std::int64_t time) {
        // A time ahead of the clock is not recent, so setting the clock back does not put off
        // loads.
        return now >= time && now - time < kLeastSecondsBetweenSaves;
    };
    if (!m_known.isLoadWanted || (m_lastLoader == m_cloud.player() && isRecent(m_lastLoad)) || !canBeFound())
        return false;
    // Another device may have saved since, and not every server notices what is replaced unseen.
    if (KnownRecord& own = known(); own.mayBeReplaced() && !own.isDeclined && !m_isHurried && !isRecent(own.seenAt))
        own.isStale = true;
    return !known().seen || known().isStale;
}

// Decides whether a load would ask for the right player. A user id settles it, and so does a game
// without options or one where no owner of a name was ever found. Otherwise a name that is shown
// has to belong to the current player, and there must be a name other than "user" or a Facebook
// id.
bool SaveSync::canBeFound() const {
    GOptions* options = m_cloud.options();
    const auto* settings = m_cloud.object.engine().services.find<OwnSettings>();
    const GDataPtr named = settings ? settings->ownerOf(m_cloud.object, kUserName) : nullptr;
    // Stays set once an owner was found, so a layout that lacks the name does not lift the check.
    m_known.areNamed |= named != nullptr;
    if (!options || !m_known.areNamed || !m_cloud.userId().empty())
        return true;
    if (named && !isSamePlayer(*named, options->getPlayerGroup()))
        return false;
    return m_cloud.object.getParamStr(kUserName, kNobody) != kNobody ||
           !m_cloud.playerValue("facebook_user_id").empty();
}

// Counting from the end keeps a slow load from being followed by another at once.
void SaveSync::noteLoadEnded() {
    m_lastLoad = m_cloud.object.engine().clock.now();
}

CloudStep SaveSync::stateParseLoad() {
    if (m_majorPath.empty()) {
        logMessage("\n\n\nGCloud::stateParseLoad() - _cloudMajorField not set\n\n\n");
        return std::nullopt;
    }
    // Set even if the player cannot be found yet, so that mustLoadFirst asks again once he can.
    m_known.isLoadWanted = true;
    if (!canBeFound()) {
        logMessage("\n\n\nGCloud::stateParseLoad() - No user name\n\n\n");
        m_cloud.object.setStateObjects("cloudnost");
        return std::nullopt;
    }
    m_asker = m_lastLoader = m_cloud.player();
    m_lastLoad = m_cloud.object.engine().clock.now();
    JsonWriter body = CloudContext::versionedBody();
    writeGame(body, true);
    body.object("user").text("name", m_cloud.object.getParamStr(kUserName, kNobody));
    if (!m_cloud.userId().empty())
        body.text("objectId", m_cloud.userId());
    body.text("udid", OptionsServer::deviceId());
    writeSocialIds(body, m_cloud, SocialIds::Facebook);
    logMessage("\n\n\nGCloud::stateParseLoad \n\n\n");
    return CloudRequest{"load", body.str()};
}

bool SaveSync::checkIsArray(const JsonView& result) const {
    if (!result.isArray())
        m_cloud.object.setStateObjects("clouderrst");
    return result.isArray();
}

SaveSync::Record SaveSync::recordOf(const JsonView& served) {
    return {served["data"].text(), served["user"]["objectId"].text()};
}

SaveSync::Next SaveSync::onLoadAnswer(const JsonView& result) {
    if (!checkIsArray(result))
        return Next::Nothing;
    if (result.size() >= 2) {
        logMessage("\n\n\nGCloud::OnComplete _result.size() = %zu ST_PARSE_RESOLVE \n\n\n", result.size());
        return keepBothRecords(result);
    }
    const Record record = recordOf(result.at(0));
    logMessage("\n\n\nGCloud::OnComplete _objectID_a = %s\n\n\n", record.objectId.c_str());
    // Has to be asked before storeUserId, which may give the player another id than m_asker holds.
    const bool isPlaying = isAskerPlaying();
    storeUserId(m_asker, record.objectId);
    // It may be another record than he knows, so he looks again when he is back.
    if (!isPlaying)
        knownTo(m_asker) = {};
    if (m_cloud.options() && isPlaying) {
        // Waits for Apply, as it is meant for the served record and not for the game that is still
        // in place.
        m_patch = result.at(0)["user"]["patch"].text();
        onSingleRecord(record.data);
    }
    return Next::Nothing;
}

SaveSync::Next SaveSync::keepBothRecords(const JsonView& result) {
    // Until one of them is chosen neither may be replaced.
    knownTo(m_asker) = {};
    if (!isAskerPlaying())
        return Next::Nothing;
    // That came with another record.
    m_patch.clear();
    m_conflict = {recordOf(result.at(0)), recordOf(result.at(1))};
    return Next::Resolve;
}

void SaveSync::onSingleRecord(const std::string& data) {
    // Compared even when empty, so that the answer is learnt in that case too.
    const bool needed = CheckIfApplyNeed(parseRecord(data));
    if (data.empty())
        m_cloud.object.setStateObjects("cloudnost");
    else if (needed && mustAsk("cloudaskst"))
        m_cloud.object.setStateObjects("cloudaskst");
    else if (needed)
        applyLoadedRecord();
    else if (m_autoApply)
        logMessage("\nGCloud::Apply() -> local options remains");
}

bool SaveSync::mustAsk(const char* question) const {
    // Where only the player can choose, he is asked as long as somebody hears the question.
    return !m_autoApply || (known().isContested && m_cloud.object.params().findChild(question));
}

void SaveSync::storeUserId(const CloudPlayer& player, const std::string& id) const {
    GOptions* options = m_cloud.options();
    // The id is for the player who asked: if index 2 asked with "a" and holds "b" by now, the
    // answer comes too late and is dropped.
    if (!options || id.empty() || options->getPlayerStrOf(kUserId, player.index) != player.userId)
        return;
    if (player.index != options->currentPlayer() && !options->playerExists(player.index))
        return;
    options->setStr(formatText("p%d.%s", player.index, kUserId), id);
    (void)options->save(&m_cloud.object, CloudSave::No, kUserId);
}

Standing SaveSync::ownStanding() const {
    return m_cloud.options() ? Standing::ofThisGame(*m_cloud.options(), m_majorPath) : Standing();
}

bool SaveSync::CheckIfApplyNeed(const GDataPtr& record) {
    GOptions& options = *m_cloud.options();
    learn(KnownRecord::compare(gameIn(record), options, m_majorPath));
    // A record from a newer game is not offered, so applyLoadedRecord will refuse it.
    m_offer = {known().isNewer ? nullptr : record, m_cloud.player()};
    if (!record)
        return false;
    // While a question is open the patch note has to stay as it is; declineRecord or Apply settles
    // it.
    if (known().mayBeReplaced())
        goOnAfter(record);
    const bool needed = known().isDue;
    logMessage("\nGCloud::CheckIfApplyNeed() -> useIndex = %d", needed ? 1 : 2);
    if (!needed)
        logMessage("\nGCloud::CheckIfApplyNeed() -> local options remains");
    return needed;
}

void SaveSync::goOnAfter(const GDataPtr& record) const {
    GOptions& options = *m_cloud.options();
    const int known = GameChanges(*record, gameIn(record).player).countOf(installId(options));
    // If the patch was this device's change 5, a record that holds 5 or more of its changes proves
    // that a save got through, and one with 4 does not. The old flag has no number, so there the
    // record must carry the flag itself.
    if (options.getBool(kOldPatchFlag) ? record->getBool(kOldPatchFlag) : known >= options.getPlayerInt(kPatchChange))
        notePatch(0);
    outlive(PlayerGame::ofThis(options), gameIn(record));
    (void)options.save(&m_cloud.object, CloudSave::No, "record seen");
}

bool SaveSync::isAnotherAsked() const {
    const KnownRecord& own = known();
    return std::ranges::any_of(m_known.records,
                               [&](const auto& each) { return each.second.isDue && &each.second != &own; });
}

void SaveSync::applyLoadedRecord() {
    // The answer may come after the player has changed, or while a question to another is still
    // open. Then nothing is applied, and what is unsettled has to be loaded again.
    if (!m_offer.tree || !m_cloud.options() || m_offer.player != m_cloud.player() || isAnotherAsked()) {
        logMessage("\nGCloud::Apply() -> local options remains");
        forgetUnsettled();
    } else if (Apply()) {
        m_cloud.object.setStateObjects("cloudst");
    }
}

bool SaveSync::Apply() {
    static constexpr std::string_view kAlsoOfThisDevice[] = {"packStats.lost", "packStats.loaded"};
    GOptions& options = *m_cloud.options();
    // Copied now, since rereadOptions below replaces it by what the record holds.
    const std::string id = m_cloud.userId();
    if (!writeOptionsFile(options, *takeOver(gameIn(m_offer.tree), options, kAlsoOfThisDevice))) {
        // The record was not taken over, so it counts as unseen again and stateParseSave leaves it
        // alone.
        known() = {};
        m_cloud.object.setStateObjects("clouderrst");
        return false;
    }
    rereadOptions(options);
    // The save that brought the record has told of its patch.
    notePatch(0);
    // The record may have been saved under an id that was given up since.
    if (m_cloud.userId() != id)
        storeUserId(m_cloud.player(), id);
    learn({.seen = true});
    // The reread options may have changed the player's id, and the offer would no longer count as
    // his.
    m_offer.player = m_cloud.player();
    // Comes after notePatch(0), which would wipe the note that applyPatch makes. The patch is
    // taken out of m_patch, so it is not applied twice.
    applyPatch(std::exchange(m_patch, {}));
    return true;
}

void SaveSync::declineRecord() {
    // One that was put to another player is asked again when he is back.
    if (!known().isDue)
        return forgetUnsettled();
    if (m_choice && m_choice->player == m_cloud.player()) {
        // Without an id stateParseSave would send nothing, so the game takes over the one of the
        // favoured record.
        if (m_cloud.userId().empty())
            storeUserId(m_choice->player, m_choice->objectId);
        for (const GDataPtr& seen : {m_choice->discardedTree, m_choice->tree}) {
            if (seen)
                goOnAfter(seen);
        }
        m_choice.reset();
    } else if (m_offer.tree && m_offer.player == m_cloud.player()) {
        goOnAfter(m_offer.tree);
    }
    // The next save then remembers what it sent, and stateParseResolve prefers that content if two
    // records come back.
    known() = {.seen = true, .isDeclined = true};
}

void SaveSync::applyPatch(const std::string& patch) const {
    if (GOptions* options = m_cloud.options(); options && !patch.empty() && options->OnComplete(patch)) {
        GameChanges changes(options->getData(), options->currentPlayer());
        // With 4 changes counted for this device the patch becomes the fifth, and 5 is noted until
        // a record that has reached it is seen.
        notePatch(++changes.countOf(installId(*options)));
        changes.writeTo(options->getData(), options->currentPlayer());
        // Without the note on disk, a game that is killed now would be sent the patch again.
        (void)options->save(&m_cloud.object, CloudSave::No, "patch applied");
    }
}

// A change of 0 means that there is no patch left to tell of. The old flag goes either way, since
// the number replaces it.
void SaveSync::notePatch(int change) const {
    GOptions& options = *m_cloud.options();
    options.setPlayerInt(kPatchChange, change);
    options.setInt(kOldPatchFlag, 0);
}

CloudStep SaveSync::stateParseResolve() {
    if (!m_conflict || !m_cloud.options())
        return std::nullopt;
    GOptions& options = *m_cloud.options();
    const auto [first, second] = *std::exchange(m_conflict, std::nullopt);
    const GDataPtr firstTree = parseRecord(first.data);
    const GDataPtr secondTree = parseRecord(second.data);
    const Standing game = ownStanding();
    const std::string chosen = std::exchange(m_chosenContent, {});
    // The player's own choice wins only if one of the records holds exactly the content that was
    // sent; otherwise the two are compared.
    const bool isChosen = !chosen.empty() && (first.data == chosen || second.data == chosen);
    const bool isBetter = prefersSecond("GCloud::stateParseResolve()", gameIn(firstTree), gameIn(secondTree),
                                        Sent::Second, game, m_majorPath);
    // The backend drops the other one, so one that holds nothing must not win.
    const bool takeSecond = isChosen ? second.data == chosen : secondTree && isBetter;
    logMessage("\nGCloud::stateParseResolve() -> useIndex = %d", takeSecond ? 2 : 1);
    const auto isNewer = [&](const GDataPtr& tree) {
        return Standing::of(gameIn(tree), m_majorPath).isNewerThan(game);
    };
    if (isNewer(firstTree) || isNewer(secondTree)) {
        // The backend deletes the record that is given up, and only a newer game can judge that one.
        const Record& readable = takeSecond ? second : first;
        storeUserId(m_cloud.player(), readable.objectId);
        onSingleRecord(readable.data);
        return std::nullopt;
    }
    const CloudPlayer player = m_cloud.player();
    m_choice = takeSecond ? Choice{secondTree, firstTree, second.objectId, first.objectId, player}
                          : Choice{firstTree, secondTree, first.objectId, second.objectId, player};
    known() = KnownRecord::compare(gameIn(m_choice->tree), options, m_majorPath);
    if (isChosen || !mustAsk("cloudaskst2"))
        return stateParseApplyServer();
    // isDue keeps saves back until the question is answered, and lets declineRecord know that
    // there is one.
    known() = {.seen = true, .isDue = true};
    m_cloud.object.setStateObjects("cloudaskst2");
    return std::nullopt;
}

CloudStep SaveSync::stateParseApplyServer() {
    if (!m_choice || m_choice->discardedId.empty() || m_choice->player != m_cloud.player())
        return std::nullopt;
    const Choice choice = *std::exchange(m_choice, std::nullopt);
    // If the local game stands, the request still goes out, so that the backend can drop the other
    // record. A failed Apply sends nothing, and both records stay there.
    if (!CheckIfApplyNeed(choice.tree))
        logMessage("\nGCloud::Apply() -> local options remains");
    else if (!Apply())
        return std::nullopt;
    if (choice.tree && choice.discardedTree) {
        settle(gameIn(choice.tree), gameIn(choice.discardedTree), *m_cloud.options(), m_majorPath);
        (void)m_cloud.options()->save(&m_cloud.object, CloudSave::No, "record seen");
    }
    // Until the backend has settled it.
    known() = {};
    // Read after Apply, which may have changed the player's id.
    m_asker = m_cloud.player();
    JsonWriter body = CloudContext::versionedBody();
    writeGame(body, false);
    body.object("useless").object("user").text("objectId", choice.discardedId).end().end();
    body.object("master").object("data").text("content", oneLine(choice.tree.get())).end();
    body.object("user").text("objectId", choice.objectId);
    return CloudRequest{"resolve", body.str()};
}

void SaveSync::onResolveAnswer(const JsonView& result) {
    constexpr const char* kHeading =
        "\nGCloud::OnComplete state() == ST_PARSE_RESOLVE || state() == ST_PARSE_APPLY_SERVER";
    logMessage("%s\n", kHeading);
    logMessage("%s && _result.isArray()\n", kHeading);
    const std::string id = result["objectId"].text();
    const bool isPlaying = isAskerPlaying();
    if (!id.empty() && id != m_asker.userId) {
        logMessage("\nGCloud::OnComplete currentUserID!=userIDAfterResolve(%s!=%s)? so new ParseUserID=%s",
                   m_asker.userId.c_str(), id.c_str(), id.c_str());
        storeUserId(m_asker, id);
    }
    if (isPlaying)
        learn({.seen = true});
}

CloudStep SaveSync::stateParseSave(bool forced) {
    const std::int64_t now = m_cloud.object.engine().clock.now();
    if (!known().mayBeReplaced() || (known().isStale && !m_isHurried)) {
        logMessage("\nGCloud::stateParseSave skip, because load wasn't completed successfully");
        return std::nullopt;
    }
    // What was won in the last seconds may have no later chance.
    if (const std::int64_t since = now - m_lastSave;
        !forced && !m_isHurried && since >= 0 && since < kLeastSecondsBetweenSaves) {
        logMessage("\nGCloud::stateParseSave skip, because last save was %d seconds ago\n\n", static_cast<int>(since));
        return std::nullopt;
    }
    if (m_cloud.userId().empty()) {
        logMessage("\n\n\n GCloud::stateParseSave() - No objectID, skipping save\n\n\n");
        return std::nullopt;
    }
    GOptions& options = *m_cloud.options();
    // A hurried save has to have something to tell: an unstored change, an event or a patch. A
    // forced one goes out regardless.
    if (!forced && m_isHurried && GameChanges(options.getData(), options.currentPlayer()).isStored() &&
        m_events.empty() && !hasUntoldPatch(options)) {
        logMessage("\nGCloud::stateParseSave skip, because nothing has changed");
        return std::nullopt;
    }
    // Counted before the content is written, so that the record and the file on disk hold the same
    // numbers.
    countChanges(PlayerGame::ofThis(options), options, m_majorPath);
    (void)options.save(&m_cloud.object, CloudSave::No, "changes counted");
    m_asker = m_cloud.player();
    m_lastSave = now;
    // The record that was compared is replaced now, so a window that still offers it comes too late.
    m_offer = {};
    if (m_choice && m_choice->player == m_asker)
        m_choice.reset();
    // If 3 events go out and 2 are added before the answer, onSaveAnswer erases the first 3 and
    // keeps the rest.
    m_eventsSent = m_events.size();

    const std::string content = oneLine(&options.getData());
    m_chosenContent = known().isDeclined ? content : "";
    JsonWriter body = CloudContext::versionedBody();
    body.object("data").text("content", content).end();
    writeGame(body, true);
    body.object("user");
    if (hasUntoldPatch(options))
        body.literal("patched", "true");
    writePlayerProfile(body, m_cloud);
    body.text("data", oneLine(&options.getPlayerPublicGroup()));
    body.text("objectId", m_cloud.userId()).text("udid", OptionsServer::deviceId());
    writeSocialIds(body, m_cloud, SocialIds::FacebookAndGameService);
    writeEvents(body);
    return CloudRequest{"save", body.str()};
}

void SaveSync::noteStored() const {
    GOptions& options = *m_cloud.options();
    GameChanges changes(options.getData(), options.currentPlayer());
    changes.noteStored();
    changes.writeTo(options.getData(), options.currentPlayer());
}

void SaveSync::writeEvents(JsonWriter& body) const {
    if (m_events.empty())
        return;
    body.array("stats");
    for (const GCloudEvent& event : m_events) {
        // Each event becomes its name and a list of name and value pairs; without events the key
        // is left out.
        body.object().text("name", event.name).array("params");
        for (const auto& [name, value] : event.parameters)
            body.object().text("name", name).text("value", value).end();
        body.end().end();
    }
    body.end();
}

SaveSync::Next SaveSync::onSaveAnswer(const JsonView& result) {
    if (!checkIsArray(result))
        return Next::Nothing;
    // A failed save has returned above, so its events go out again with the next.
    m_events.erase(m_events.begin(), m_events.begin() + static_cast<std::ptrdiff_t>(std::exchange(m_eventsSent, 0)));
    if (result.size() < 2) {
        if (isAskerPlaying()) {
            learn({.seen = true});
            // Comes before applyPatch, whose change the backend has not got yet: it must count as
            // unstored, and its note must outlast notePatch(0).
            noteStored();
            notePatch(0);
            applyPatch(result.at(0)["user"]["patch"].text());
        }
        return Next::Nothing;
    }
    const std::string firstId = recordOf(result.at(0)).objectId;
    const std::string secondId = recordOf(result.at(1)).objectId;
    // Two entries with one id, or with an id missing, leave nothing to choose between, and what is
    // known stays as it was.
    if (!firstId.empty() && !secondId.empty() && firstId != secondId)
        return keepBothRecords(result);
    logMessage("\n\n\nGCloud::OnComplete - Save|Resolve Warning - _objectID_a == _objectID_b - skipping resolve\n\n\n");
    return Next::Nothing;
}

} // namespace tessarine::viewer::social
