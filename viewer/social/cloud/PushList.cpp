/*
 * Plans reminders in a list that the engine's services hold, and writes the requests that register
 * them with the backend or take them back. Planning and cancelling only change the list; nothing
 * goes out until stateParseNotificationsSendAll sends what due picks for the current player.
 * stateParseNotificationsClear drops what is past and asks the backend to unregister the player's.
 * Both need his Facebook id and the two push keys. Ordinary reminders stay in the list after a
 * send, so they can be registered again, while permanent ones leave it.
 */
#include "viewer/social/cloud/PushList.h"

#include "viewer/base/Log.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/media/GameConfig.h"
#include "viewer/social/cloud/IFriendSource.h"
#include "viewer/social/cloud/PlayerProfile.h"

namespace tessarine::viewer::social {

// Any one of three switches is enough: the object's own parameter, or a 1 under the same key for
// the player or in the options as a whole.
bool areRemindersDisabled(const INotification& reminders) {
    constexpr std::string_view kSwitch = "notification.disabled";
    const GOptions* options = reminders.engine().options();
    return reminders.getParamBool("disabled") ||
           (options && (options->getPlayerInt(kSwitch) == 1 || options->getInt(kSwitch) == 1));
}

void PushList::add() {
    const GData& params = m_cloud.object.params();
    const PlannedPush added{.name = params.getStr("notif_name"),
                            .message = params.getStr("notif_message"),
                            .from = params.getStr("notif_from", "app"),
                            .to = params.getStr("notif_to"),
                            .date = params.getInt64("notif_date"),
                            .delay = params.getInt64("notif_delay", -1),
                            .permanent = params.getInt("notif_permanent") >= 1,
                            .player = m_cloud.player().index};
    // Used up once it is copied, so that a later reminder without a delay of its own is not taken
    // for one with this delay.
    m_cloud.object.setParamInt("notif_delay", -1);
    std::erase_if(m_planned.all, [&](const PlannedPush& each) {
        // Only a reminder alike in all of these can be replaced, and then by an equal delay or a
        // near date. One with the same delay of 3600 goes even if its date is 500 seconds off; by
        // date alone, 59 seconds apart counts as the same and 60 does not.
        return std::tie(each.name, each.message, each.to, each.player, each.permanent) ==
                   std::tie(added.name, added.message, added.to, added.player, added.permanent) &&
               ((added.delay >= 0 && each.delay == added.delay) ||
                std::abs(each.date - added.date) < kSecondsPerMinute);
    });
    m_planned.all.push_back(added);
    logMessage("\n\n\n GCloud::state notif_date (num) = %lld; notif_date (string) = %s\n\n\n",
               static_cast<long long>(m_planned.all.back().date), params.getStr("notif_date").c_str());
}

void PushList::cancel() {
    m_planned.clear(m_cloud.player().index);
}

void PushList::removeNotification(const std::string& name) {
    // Unlike cancel, this takes permanent reminders too, and each one of that name.
    std::erase_if(m_planned.all, [&, player = m_cloud.player().index](const PlannedPush& each) {
        return each.name == name && each.player == player;
    });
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

std::vector<PlannedPush> PushList::due() const {
    const INotification* reminders = m_cloud.object.engine().singletons.notification;
    const bool disabled = reminders && areRemindersDisabled(*reminders);
    std::vector<PlannedPush> pushes;
    std::ranges::copy_if(m_planned.all, std::back_inserter(pushes),
                         [&, player = m_cloud.player().index](const PlannedPush& each) {
                             // Switching reminders off holds back the ordinary ones only. Dates
                             // are not looked at here.
                             return each.player == player && (each.permanent || !disabled);
                         });
    return pushes;
}

CloudStep PushList::stateParseNotificationsClear() {
    logMessage("\nGCloud::stateParseNotificationsClear\n");
    const std::int64_t now = m_cloud.object.engine().clock.now();
    // Runs before the checks below, so reminders that are past go even if no request can be made.
    // This covers every player's, and a permanent one stays until it is sent.
    std::erase_if(m_planned.all, [=](const PlannedPush& each) { return !each.permanent && each.date <= now; });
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
    return CloudRequest{"unregister", body.str(), keys()};
}

CloudStep PushList::stateParseNotificationsSendAll() {
    logMessage("\nGCloud::stateParseNotificationsSendAll\n");
    const std::string player = m_cloud.playerValue("facebook_user_id");
    const std::vector<PlannedPush> pushes = due();
    if (pushes.empty() || player.empty()) {
        logMessage("\nGCloud::stateParseNotificationsSendAll %s;\n",
                   pushes.empty() ? "no notifications, skipping send" : "ERROR no usid");
        return std::nullopt;
    }
    const std::string appId = facebookAppId();
    JsonWriter body = CloudContext::versionedBody();
    writeGameAndUser(body);
    body.array("push");
    for (const PlannedPush& each : pushes) {
        body.object().text("from", each.from).text("to", each.to.empty() ? player : each.to);
        body.text("message", each.message).text("data", "");
        body.number("time", static_cast<std::int32_t>(each.date)).text("appId", appId);
        if (each.permanent)
            body.text("type", "permanent");
        body.end();
    }
    logMessage("\nGCloud::stateParseNotificationsSendAll data = %s\n", body.str().c_str());
    // Comes before the permanent ones are dropped, so that they wait for a later try if a key is
    // missing.
    if (keys().app.empty() || keys().key.empty())
        return std::nullopt;
    std::erase_if(m_planned.all, [index = m_cloud.player().index](const PlannedPush& each) {
        return each.permanent && each.player == index;
    });
    return CloudRequest{"register", body.str(), keys()};
}

} // namespace tessarine::viewer::social
