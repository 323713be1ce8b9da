#pragma once

#include "viewer/social/networks/GSocialCommon.h"

namespace tessarine::viewer {
class GTable;
class GOptions;
class IEconomy;
} // namespace tessarine::viewer

namespace tessarine::viewer::social {

/// What the parts of the social layer share: its scene object, and the networks and the economy that this names.
class SocialContext {
public:
    using Job = GSocialCommon::Job;
    /// The values of "socialnet".
    enum class Selection { Facebook = 0, GameService = 1, Both = 2 };

    explicit SocialContext(GObject& object) : object(object) {}

    [[nodiscard]] Selection selection() const { return static_cast<Selection>(object.getParamInt("socialnet")); }
    [[nodiscard]] bool selects(Selection network) const {
        return selection() == network || selection() == Selection::Both;
    }

    // Each of these may be null. A *side* is a network that exists and is selected.
    [[nodiscard]] GSocialCommon* facebook() const;
    [[nodiscard]] GSocialCommon* gameService() const;
    [[nodiscard]] GSocialCommon* facebookSide() const { return selects(Selection::Facebook) ? facebook() : nullptr; }
    [[nodiscard]] GSocialCommon* gameServiceSide() const {
        return selects(Selection::GameService) ? gameService() : nullptr;
    }
    /// Facebook when both apply.
    [[nodiscard]] GSocialCommon* firstSide() const { return facebookSide() ? facebookSide() : gameServiceSide(); }
    [[nodiscard]] IEconomy* economy() const;
    [[nodiscard]] GOptions* options() const;
    [[nodiscard]] GTable* table(std::string_view key) const;

    [[nodiscard]] static bool isFacebook(const GSocialCommon& network) {
        return network.network() == GSocialCommon::Network::Facebook;
    }
    /// The player's id on the network that answered last.
    [[nodiscard]] std::string ownId(std::string_view unknown = {}) const;
    /// As its friends on that network know the player; empty when that is not known.
    [[nodiscard]] std::string ownIdOn(GSocialCommon& network) const;
    /// Begins the keys of the player's options that keep his profile on that network.
    [[nodiscard]] static const char* profilePrefix(const GSocialCommon& network);
    /// The index of the current player of this device.
    [[nodiscard]] int player() const;
    /// The options of the player with that index; null when he was deleted.
    [[nodiscard]] GData* optionsOf(int player) const;
    /// A key of the player's options that belongs to this object.
    [[nodiscard]] std::string optionsKey(std::string_view name) const;

    void showActivity(bool visible) const;
    /// Shows the activity and asks for the player's profile and then for a list of friends; nothing without a network.
    void askForFriends(GSocialCommon* network, Job list) const;
    void postToWall(const std::string& text) const;
    /// In debug mode, what the two networks have stored.
    void writeDebugTrees(const std::string& suffix) const;

    GObject& object;
    GDataPtr me;
    /// The profiles in the options are then those of an account that the player has left.
    bool hasLoggedOut = false;
};

} // namespace tessarine::viewer::social
