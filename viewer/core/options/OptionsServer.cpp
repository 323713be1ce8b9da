/*
 * Fetches patch documents over HTTP and writes their fields into the options, and posts options
 * files the other way. One client serves both directions and calls back here: a failure fires
 * "supderr", while the data of a finished request, the reply to an upload included, is
 * unscrambled, parsed and applied, after which the options are saved. While an upload is under
 * way, no check is started.
 */
#include "viewer/core/options/OptionsServer.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/media/GameConfig.h"

#include "common/formats/Scrambling.h"

namespace tessarine::viewer {
namespace {

GDataGroup fieldsOf(const GData& patch) {
    GDataGroup fields = patch.findGroup("field");
    // A field without a key names no option. Dropped here, it doesn't count as applied either.
    std::erase_if(fields, [](const GDataPtr& field) { return !field->has("key"); });
    return fields;
}

} // namespace

IGHTTP& OptionsServer::client() {
    if (!m_client)
        m_client = m_options.engine().createHttp();
    m_client->setHandler(this);
    return *m_client;
}

std::string OptionsServer::deviceId() {
    const char* id = "NOT_DEFINED_ID";
    logMessage("\nGCloud::stateParseVoteFromQueue ERROR udid:%s not correct, so change to %s\n", "", id);
    return id;
}

void OptionsServer::checkServer() {
    constexpr std::size_t kLongestAddress = 999;
    constexpr int kNumbers = 1000;
    if (m_uploading)
        return;
    Engine& engine = m_options.engine();
    const int ownRow = m_options.getParamInt("surl", kNoId);
    // The object's own "surl" goes before the option of that name. Both hold a number that getText
    // turns into the address.
    const std::string address = engine.getText(ownRow >= 0 ? ownRow : m_options.getInt("surl", kNoId));
    if (address.empty() || address.size() > kLongestAddress) {
        logMessage("\nGOptions::stateCheckServer No valid URL\n");
        return;
    }
    // A number from 1 to a million gets the request past caches.
    const int thousands = engine.random.below(kNumbers);
    // With 12 and 345 drawn, r is 12 * 1000 + 345 + 1 = 12346.
    const std::string url =
        formatText("%s?r=%d", address.c_str(), thousands * kNumbers + engine.random.below(kNumbers) + 1);
    client().open(url, IGHTTP::kTimeoutSeconds);
    logMessage("\nGOptions::stateCheckServer Get data file from server url = %s\n", url.c_str());
    m_client->send();
}

void OptionsServer::sendOptions(const std::string& file, Upload kind) {
    Engine& engine = m_options.engine();
    const std::string host = engine.config.getIcfValue("Statistics", "Host");
    if (host.empty())
        return;
    const std::string bytes = GData::readFile(engine.host.userFolder() / file, true).valueOr({});
    const char* path =
        kind == Upload::Options ? "/ev/getData/dt.php?id=" : "/ev/getData/dt.v2.php?folder=badOptions&id=";
    const std::string url = host + path + deviceId();
    // A file that can't be read counts as empty, and nothing is posted for it.
    if (bytes.empty())
        return;
    client().open(url, IGHTTP::kTimeoutSeconds);
    logMessage("\nGOptions::sendOptions send options to %s with size %d", url.c_str(), static_cast<int>(bytes.size()));
    // Raised before the post, so that even a callback from within it finds the flag to clear.
    m_uploading = true;
    m_client->post(bytes, {{"Content-Type", "application/octet-stream"}});
}

void OptionsServer::saveAndSend() {
    (void)m_options.save(&m_options, CloudSave::No, "save before send");
    // The upload reads the file and not the values in memory, so the save has to come first.
    sendOptions(GOptions::kFile, Upload::Options);
}

void OptionsServer::OnError() {
    m_uploading = false;
    logMessage("\nGOptions::stateCheckServer Load Error\n");
    m_options.setStateObjects("supderr");
}

void OptionsServer::OnComplete(IGHTTP& client) {
    if (!client.succeeded())
        return OnError();
    // Cleared before the reply is applied: a patch with "sendOpt" may start another upload from in
    // there, and its flag must stay raised.
    if (std::exchange(m_uploading, false))
        logMessage("\nGOptions::OnComplete options sent complete \n");
    receivePatches(client.getData());
}

bool OptionsServer::receivePatches(std::string_view served) {
    logMessage("\nGOptions::OnComplete data length = %d\n", static_cast<int>(served.size()));
    const std::string xml = unscrambled(std::string(served));
    // Text that fails this test leaves the options alone and fires no "supderr", unlike XML that
    // can't be parsed.
    if (!xml.starts_with('<')) {
        logMessage("\nGOptions::OnComplete ERROR data not valid\n");
        return false;
    }
    // The save that follows doesn't depend on the result, which only tells whether there was a
    // field.
    const bool applied = applyPatches(xml);
    (void)m_options.save(&m_options, CloudSave::No, "http OnComplete");
    return applied;
}

bool OptionsServer::applyPatches(const std::string& xml) {
    const std::string device = deviceId();
    GData document;
    const bool parsed = static_cast<bool>(document.loadFromString(xml));
    logMessage("\nGOptions::OnComplete complete = %d, lastDevPatchID =%d currDevID=%s\n", parsed,
               m_options.getInt("devPatch", -1), device.c_str());
    if (!parsed) {
        m_options.setStateObjects("supderr");
        logMessage("\nGOptions::OnComplete XML Parsing Error\n");
        return false;
    }
    // Fields at the top level have no id and are applied each time they are served.
    bool applied = applyFields(document);
    for (const GDataPtr& patch : document.findGroup("devPatch")) {
        const int id = patch->getInt("id");
        // With 5 stored, ids 4 and 5 are skipped and 7 is applied. A 6 further down is then
        // skipped too, so ids have to rise within a document.
        if (!patch->has("id") || patch->getStr("devID") != device || id <= m_options.getInt("devPatch", -1))
            continue;
        logMessage("\nGOptions::OnComplete apply patch %d for device %s\n", id, device.c_str());
        applied |= applyFields(*patch);
        // Stored before the optional upload, so that the file sent already has this id.
        m_options.setInt("devPatch", id);
        if (patch->getBool("sendOpt"))
            saveAndSend();
    }
    for (const GDataPtr& patch : document.findGroup("redeemPatch"))
        applied |= storeRedeemPatch(*patch);
    logMessage("\nGOptions::OnComplete OK\n");
    m_options.setStateObjects("supdok");
    logMessage("%s", document.toXml().c_str());
    return applied;
}

bool OptionsServer::applyFields(const GData& parent) {
    const GDataGroup fields = fieldsOf(parent);
    // The key is read as scripts write it, with "p." for the current player.
    for (const GDataPtr& field : fields)
        m_options.setParam(field->getStr("key"), field->getStr("value"));
    return !fields.empty();
}

bool OptionsServer::storeRedeemPatch(const GData& patch) {
    logMessage("\n\n\nGOptions::devPatchFromString redeem patch found\n\n\n");
    std::int64_t count = m_options.getPlayerInt("redeem_patch.num");
    const GDataGroup fields = fieldsOf(patch);
    for (const GDataPtr& field : fields) {
        // Only noted for the current player, not applied here. With "num" at 2, two fields become
        // patch2 and patch3, and "num" ends at 4, the next free number.
        const std::string path = "redeem_patch.patch" + std::to_string(count++);
        m_options.setPlayerStr(path + ".key", field->getStr("key"));
        m_options.setPlayerStr(path + ".value", field->getStr("value"));
    }
    m_options.setPlayerInt64("redeem_patch.num", count);
    return !fields.empty();
}

} // namespace tessarine::viewer
