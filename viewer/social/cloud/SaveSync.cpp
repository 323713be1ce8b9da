#include "viewer/social/cloud/SaveSync.h"

#include "viewer/base/GDataFormats.h"
#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/social/cloud/PlayerProfile.h"

namespace tessarine::viewer::social {
namespace {

/// Set from when a patch is applied until the backend has heard of that.
constexpr std::string_view kPatchFlag = "was_parse_patch";

std::string oneLine(const GData* tree) {
    return tree ? writeXml(*tree, XmlLayout::OneLine) : std::string();
}

} // namespace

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

CloudStep SaveSync::stateParseLoad() const {
    if (m_majorPath.empty()) {
        logMessage("\n\n\nGCloud::stateParseLoad() - _cloudMajorField not set\n\n\n");
        return std::nullopt;
    }
    JsonWriter body = CloudContext::versionedBody();
    writeGame(body, true);
    body.object("user").text("name", m_cloud.object.getParamStr("username", "user"));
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

void SaveSync::keepBothRecords(const JsonView& result) {
    const auto recordOf = [](const JsonView& each) {
        return Record{each["data"].text(), each["user"]["objectId"].text()};
    };
    m_conflict = {recordOf(result.at(0)), recordOf(result.at(1))};
}

SaveSync::Next SaveSync::onLoadAnswer(const JsonView& result) {
    if (!checkIsArray(result))
        return Next::Nothing;
    m_loaded = true;
    if (result.size() >= 2) {
        keepBothRecords(result);
        logMessage("\n\n\nGCloud::OnComplete _result.size() = %zu ST_PARSE_RESOLVE \n\n\n", result.size());
        return Next::Resolve;
    }
    if (m_cloud.options())
        onSingleRecord(result.at(0));
    return Next::Nothing;
}

void SaveSync::onSingleRecord(const JsonView& record) {
    const std::string id = record["user"]["objectId"].text();
    logMessage("\n\n\nGCloud::OnComplete _objectID_a = %s\n\n\n", id.c_str());
    storeUserId(id);
    m_patch = record["user"]["patch"].text();
    const std::string data = record["data"].text();
    if (data.empty()) {
        m_cloud.object.setStateObjects("cloudnost");
        return;
    }
    const bool needed = CheckIfApplyNeed(parseRecord(data));
    if (m_autoApply && needed)
        applyLoadedRecord();
    else if (m_autoApply)
        logMessage("\nGCloud::Apply() -> local options remains");
    else if (needed)
        m_cloud.object.setStateObjects("cloudaskst");
}

void SaveSync::storeUserId(const std::string& id) const {
    if (GOptions* options = m_cloud.options(); options && !id.empty()) {
        options->setPlayerStr("ParseUserID", id);
        (void)options->save(&m_cloud.object, CloudSave::No, "ParseUserID");
    }
}

Standing SaveSync::standingOf(const GData* record) const {
    return Standing::of(record, m_majorPath, m_cloud.options() ? m_cloud.options()->currentPlayer() : 0);
}

bool SaveSync::CheckIfApplyNeed(GDataPtr record) {
    m_applyTree = std::move(record);
    GOptions* options = m_cloud.options();
    if (!m_applyTree || !options)
        return false;
    Standing local = standingOf(&options->getData());
    if (local.progress < 0)
        local.progress = options->getPlayerInt(m_majorPath, -1);
    const bool needed = standingOf(m_applyTree.get()).beats(local);
    logMessage("\nGCloud::CheckIfApplyNeed() -> useIndex = %d", needed ? 1 : 2);
    if (!needed)
        logMessage("\nGCloud::CheckIfApplyNeed() -> local options remains");
    return needed;
}

void SaveSync::applyLoadedRecord() {
    if (!m_applyTree || !m_cloud.options())
        logMessage("\nGCloud::Apply() -> local options remains");
    else if (Apply())
        m_cloud.object.setStateObjects("cloudst");
}

bool SaveSync::Apply() {
    static constexpr std::string_view kAlsoOfThisDevice[] = {"packStats.lost", "packStats.loaded", kPatchFlag};
    GOptions& options = *m_cloud.options();
    // The record's own flag is about the device that saved it.
    options.setInt(kPatchFlag, options.getBool(kPatchFlag));
    keepDeviceValues(*m_applyTree, options.getData(), kAlsoOfThisDevice);
    m_loaded = writeOptionsFile(options, *m_applyTree).ok();
    if (!m_loaded) {
        m_cloud.object.setStateObjects("clouderrst");
        return false;
    }
    const std::string id = m_cloud.userId();
    const int player = options.currentPlayer();
    rereadOptions(options);
    if (options.currentPlayer() == player && m_cloud.userId().empty())
        storeUserId(id);
    applyPatch(std::exchange(m_patch, {}));
    return true;
}

void SaveSync::applyPatch(const std::string& patch) const {
    if (GOptions* options = m_cloud.options(); options && !patch.empty() && options->OnComplete(patch)) {
        options->setInt(kPatchFlag, 1);
        // Without the flag on disk, a game that is killed now would be sent the patch again.
        (void)options->save(&m_cloud.object, CloudSave::No, "was_parse_patch");
    }
}

CloudStep SaveSync::stateParseResolve() {
    if (!m_conflict)
        return std::nullopt;
    const auto [first, second] = *std::exchange(m_conflict, std::nullopt);
    const GDataPtr firstTree = parseRecord(first.data);
    const GDataPtr secondTree = parseRecord(second.data);
    const bool secondIsBetter =
        prefersSecond("GCloud::stateParseResolve()", standingOf(firstTree.get()), standingOf(secondTree.get()));
    // The backend deletes the other record, so one that holds nothing must not win by its version of 0.
    const bool takeSecond = secondTree && (secondIsBetter || !firstTree);
    logMessage("\nGCloud::stateParseResolve() -> useIndex = %d", takeSecond ? 2 : 1);
    m_choice = takeSecond ? Choice{secondTree, second.objectId, first.objectId}
                          : Choice{firstTree, first.objectId, second.objectId};
    if (m_autoApply)
        return stateParseApplyServer();
    m_cloud.object.setStateObjects("cloudaskst2");
    return std::nullopt;
}

CloudStep SaveSync::stateParseApplyServer() {
    if (!m_choice || m_choice->discardedId.empty())
        return std::nullopt;
    const Choice choice = *std::exchange(m_choice, std::nullopt);
    const std::string content = oneLine(choice.tree.get());
    if (!CheckIfApplyNeed(choice.tree))
        logMessage("\nGCloud::Apply() -> local options remains");
    else if (!Apply())
        return std::nullopt;
    JsonWriter body = CloudContext::versionedBody();
    writeGame(body, false);
    body.object("useless").object("user").text("objectId", choice.discardedId).end().end();
    body.object("master").object("data").text("content", content).end();
    body.object("user").text("objectId", choice.objectId);
    return CloudRequest{"resolve", body.str()};
}

void SaveSync::onResolveAnswer(const JsonView& result) const {
    constexpr const char* kHeading =
        "\nGCloud::OnComplete state() == ST_PARSE_RESOLVE || state() == ST_PARSE_APPLY_SERVER";
    logMessage("%s\n", kHeading);
    logMessage("%s && _result.isArray()\n", kHeading);
    const std::string current = m_cloud.userId();
    const std::string id = result["objectId"].text();
    if (id.empty() || id == current)
        return;
    logMessage("\nGCloud::OnComplete currentUserID!=userIDAfterResolve(%s!=%s)? so new ParseUserID=%s", current.c_str(),
               id.c_str(), id.c_str());
    storeUserId(id);
}

CloudStep SaveSync::stateParseSave(bool forced) {
    const std::int64_t now = m_cloud.object.engine().clock.now();
    if (!m_loaded) {
        logMessage("\nGCloud::stateParseSave skip, because load wasn't completed successfully");
        return std::nullopt;
    }
    if (const std::int64_t since = now - m_lastSave; !forced && since >= 0 && since < kLeastSecondsBetweenSaves) {
        logMessage("\nGCloud::stateParseSave skip, because last save was %d seconds ago\n\n", static_cast<int>(since));
        return std::nullopt;
    }
    if (m_cloud.userId().empty()) {
        logMessage("\n\n\n GCloud::stateParseSave() - No objectID, skipping save\n\n\n");
        return std::nullopt;
    }
    GOptions& options = *m_cloud.options();
    m_lastSave = now;
    m_patchFlagSent = options.getBool(kPatchFlag);
    m_eventsSent = m_events.size();

    JsonWriter body = CloudContext::versionedBody();
    body.object("data").text("content", oneLine(&options.getData())).end();
    writeGame(body, true);
    body.object("user");
    if (m_patchFlagSent)
        body.literal("patched", "true");
    writePlayerProfile(body, m_cloud);
    body.text("data", oneLine(&options.getPlayerPublicGroup()));
    body.text("objectId", m_cloud.userId()).text("udid", OptionsServer::deviceId());
    writeSocialIds(body, m_cloud, SocialIds::FacebookAndGameService);
    writeEvents(body);
    return CloudRequest{"save", body.str()};
}

void SaveSync::writeEvents(JsonWriter& body) const {
    if (m_events.empty())
        return;
    body.array("stats");
    for (const GCloudEvent& event : m_events) {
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
    m_events.erase(m_events.begin(), m_events.begin() + static_cast<std::ptrdiff_t>(std::exchange(m_eventsSent, 0)));
    if (GOptions* options = m_cloud.options(); options && std::exchange(m_patchFlagSent, false))
        options->setInt(kPatchFlag, 0);
    if (result.size() < 2) {
        applyPatch(result.at(0)["user"]["patch"].text());
        return Next::Nothing;
    }
    keepBothRecords(result);
    const std::string& firstId = m_conflict->first.objectId;
    const std::string& secondId = m_conflict->second.objectId;
    if (!firstId.empty() && !secondId.empty() && firstId != secondId)
        return Next::Resolve;
    logMessage("\n\n\nGCloud::OnComplete - Save|Resolve Warning - _objectID_a == _objectID_b - skipping resolve\n\n\n");
    m_conflict.reset();
    return Next::Nothing;
}

} // namespace tessarine::viewer::social
