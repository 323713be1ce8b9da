#pragma once

#include "viewer/core/Engine.h"
#include "viewer/core/services/OnlineInterfaces.h"
#include "viewer/social/cloud/CloudContext.h"

namespace tessarine::viewer::social {

struct PlannedPush {
    std::string name;
    std::string message;
    std::string from;
    /// Empty for the player.
    std::string to;
    std::int64_t date = 0;
    /// The seconds for which it was planned ahead; negative for one at a date.
    std::int64_t delay = -1;
    /// Goes out once, and is not taken back.
    bool permanent = false;
    /// The index of whoever has planned it.
    int player = kNoId;
};

/// What this run has planned. It outlives a reload of the game.
struct PlannedPushes final : IGService {
    std::vector<PlannedPush> all;

    /// Drops what waits to remind that player.
    void clear(int player) {
        std::erase_if(all, [=](const PlannedPush& each) { return each.player == player && !each.permanent; });
    }
};

/// By the object, or by the player.
[[nodiscard]] bool areRemindersDisabled(const INotification& reminders);

/// Reminders that the backend delivers through Facebook while the game does not run. They are registered whenever the
/// player leaves and taken back when they return, with the keys of the settings' section "[Push]".
class PushList {
public:
    explicit PushList(CloudContext& cloud)
        : m_cloud(cloud), m_planned(cloud.object.engine().services.registerService<PlannedPushes>()) {}

    /// From the cloud's "notif_" parameters. One that was planned before with the same delay is put off, or else each
    /// visit to the game would add another.
    void add();
    void cancel();
    void removeNotification(const std::string& name);
    [[nodiscard]] CloudStep stateParseNotificationsClear();
    [[nodiscard]] CloudStep stateParseNotificationsSendAll();

private:
    [[nodiscard]] CloudRequest::Keys keys() const;
    void writeGameAndUser(JsonWriter& body) const;
    [[nodiscard]] std::string facebookAppId() const;

    /// Those of the player that may go out.
    [[nodiscard]] std::vector<PlannedPush> due() const;

    CloudContext& m_cloud;
    PlannedPushes& m_planned;
};

} // namespace tessarine::viewer::social
