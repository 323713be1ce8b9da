#include "viewer/social/cloud/PushList.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/media/GameConfig.h"
#include "viewer/social/cloud/IFriendSource.h"
#include "viewer/social/cloud/PlayerProfile.h"

namespace tessarine::viewer::social {

void PushList::add() {
    const GData& params = m_cloud.object.params();
    m_notifications.push_back({.name = params.getStr("notif_name"),
                               .message = params.getStr("notif_message"),
                               .from = params.getStr("notif_from", "app"),
                               .to = params.getStr("notif_to"),
                               .date = params.getInt64("notif_date"),
                               .permanent = params.getInt("notif_permanent") >= 1});
    logMessage("\n\n\n GCloud::state notif_date (num) = %lld; notif_date (string) = %s\n\n\n",
               static_cast<long long>(m_notifications.back().date), params.getStr("notif_date").c_str());
}

void PushList::removeNotification(const std::string& name) {
    std::erase_if(m_notifications, [&](const GNotificationInfo& each) { return each.name == name; });
}

CloudRequest::Keys PushList::keys() const {
    const GameConfig& config = m_cloud.object.engine().config;
    return {config.getIcfValue("Push", "app"), config.getIcfValue("Push", "key")};
}

void PushList::writeGameAndUser(JsonWriter& body) const {
    body.object("game").text("market", m_cloud.market).end();
    writeSocialIds(body.object("user"), m_cloud, SocialIds::Facebook);
    body.end();
}

std::string PushList::facebookAppId() const {
    return m_cloud.socialLayer() ? m_cloud.socialLayer()->getRealAppId() : std::string();
}

CloudStep PushList::stateParseNotificationsClear() {
    logMessage("\nGCloud::stateParseNotificationsClear\n");
    const std::string player = m_cloud.playerValue("facebook_user_id");
    if (const char* missing = player.empty()       ? "usid"
                              : keys().app.empty() ? "app"
                              : keys().key.empty() ? "key"
                                                   : nullptr) {
        logMessage("\nGCloud::stateParseNotificationsClear ERROR no %s;\n", missing);
        return std::nullopt;
    }
    JsonWriter body;
    writeGameAndUser(body);
    body.object("push").text("from", "app").text("to", player).text("appId", facebookAppId());
    m_notifications.clear();
    return CloudRequest{"unregister", body.str(), keys()};
}

CloudStep PushList::stateParseNotificationsSendAll() {
    logMessage("\nGCloud::stateParseNotificationsSendAll\n");
    const std::string player = m_cloud.playerValue("facebook_user_id");
    if (m_notifications.empty() || player.empty()) {
        logMessage("\nGCloud::stateParseNotificationsSendAll %s;\n",
                   m_notifications.empty() ? "no notifications, skipping send" : "ERROR no usid");
        return std::nullopt;
    }
    const std::string appId = facebookAppId();
    JsonWriter body = CloudContext::versionedBody();
    writeGameAndUser(body);
    body.array("push");
    for (const GNotificationInfo& each : std::exchange(m_notifications, {})) {
        body.object().text("from", each.from).text("to", each.to.empty() ? player : each.to);
        body.text("message", each.message).text("data", "");
        body.number("time", static_cast<std::int32_t>(each.date)).text("appId", appId);
        if (each.permanent)
            body.text("type", "permanent");
        body.end();
    }
    logMessage("\nGCloud::stateParseNotificationsSendAll data = %s\n", body.str().c_str());
    if (keys().app.empty() || keys().key.empty())
        return std::nullopt;
    return CloudRequest{"register", body.str(), keys()};
}

} // namespace tessarine::viewer::social
