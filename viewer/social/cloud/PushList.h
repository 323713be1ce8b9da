#pragma once

#include "viewer/social/cloud/CloudContext.h"

namespace tessarine::viewer::social {

/// Reminders that the backend delivers through Facebook while the game does not run. They are registered when the
/// player leaves and taken back when they return, with the keys of the settings' section "[Push]".
class PushList {
public:
    explicit PushList(CloudContext& cloud) : m_cloud(cloud) {}

    /// From the cloud's "notif_" parameters.
    void add();
    void removeNotification(const std::string& name);
    /// Both empty the list, unless the player has no Facebook id.
    [[nodiscard]] CloudStep stateParseNotificationsClear();
    [[nodiscard]] CloudStep stateParseNotificationsSendAll();

private:
    struct GNotificationInfo {
        std::string name;
        std::string message;
        std::string from;
        /// Empty for the player.
        std::string to;
        std::int64_t date = 0;
        bool permanent = false;
    };

    [[nodiscard]] CloudRequest::Keys keys() const;
    void writeGameAndUser(JsonWriter& body) const;
    [[nodiscard]] std::string facebookAppId() const;

    CloudContext& m_cloud;
    std::vector<GNotificationInfo> m_notifications;
};

} // namespace tessarine::viewer::social
