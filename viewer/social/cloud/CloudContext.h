#pragma once

#include "viewer/core/GObject.h"
#include "viewer/social/common/JsonWriter.h"

namespace tessarine::viewer {
class GOptions;
class IEconomy;
} // namespace tessarine::viewer

namespace tessarine::viewer::social {

class IFriendSource;

/// A call of one of the backend's functions.
struct CloudRequest {
    struct Keys {
        std::string app;
        std::string key;
    };

    const char* function;
    std::string body;
    /// In place of the cloud's own.
    std::optional<Keys> keys;
};

/// A step's request; nothing when it has ended without one.
using CloudStep = std::optional<CloudRequest>;

/// A player of this device, as a request remembers whose it is.
struct CloudPlayer {
    int index = kNoId;
    /// Changes when the player starts afresh.
    std::string userId;

    bool operator==(const CloudPlayer&) const = default;
};

/// What all the cloud's requests share: the scene object, its links, and who the game and the player are.
class CloudContext {
public:
    static constexpr std::string_view kGameServicePrefix = "go_";

    explicit CloudContext(GObject& object) : object(object) {}

    /// At every initialisation of the object.
    void readSettings();

    /// Each of these may be null.
    [[nodiscard]] GOptions* options() const;
    [[nodiscard]] IEconomy* economy() const;
    [[nodiscard]] IFriendSource* socialLayer() const;

    /// A value of the current player; empty without options.
    [[nodiscard]] std::string playerValue(std::string_view key) const;
    /// The player's "objectId" at the backend.
    [[nodiscard]] std::string userId() const { return playerValue("ParseUserID"); }
    /// That of the player with this index.
    [[nodiscard]] std::string userIdOf(int player) const;
    [[nodiscard]] CloudPlayer player() const;
    /// What stands before the ids of the market's social network.
    [[nodiscard]] std::string_view getSocialPrefix() const;
    [[nodiscard]] std::string socialIdOf(const GData& person, std::string_view missingId) const;

    /// A body that begins with the protocol's version.
    [[nodiscard]] static JsonWriter versionedBody();
    /// The member "version".
    void writeGameVersion(JsonWriter& body) const;

    GObject& object;
    Handle<GObject> economyObject;
    std::string market = "ios";

private:
    int m_mainVersion = 1;
    int m_graphicVersion = 0;
    int m_logicVersion = 0;
};

} // namespace tessarine::viewer::social
