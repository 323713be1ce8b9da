#pragma once

#include "viewer/social/esocial/friends/FriendLists.h"

namespace tessarine::viewer::social {

/// Invites friends who do not play yet, remembers whom, and tells the player when one has joined.
class Invitations {
public:
    /// The purpose of a request that is an invitation.
    struct Purpose {};

    Invitations(SocialContext& social, FriendLists& friends) : m_social(social), m_friends(friends) {}

    /// The friends that are selected in their table, or else whoever the player picks in the network's dialog.
    void stateInvite();
    void inviteLeaderboardRow() const;
    void messageFriends() const;
    void onSent(int player);
    /// A selection may hold friends of both networks, and those of the game service have their turn second. False when
    /// there are none.
    bool continueOnGameService();
    /// Announces one friend who has joined.
    void checkInvitations() const;

private:
    [[nodiscard]] GDataGroup selectedFriends() const;
    [[nodiscard]] std::string buildIncludeList(const GDataGroup& selection);
    [[nodiscard]] std::string buildExcludeList() const;
    /// False without a Facebook object.
    bool inviteOnFacebook(const std::string& include, const std::string& exclude) const;
    void inviteOnGameService() const;
    void logInvite(const std::string& include, const std::string& exclude) const;
    void logInviteSent(const std::string& include, const std::string& exclude) const;
    void logInviteInit() const;
    void recordInvitedFriends(GData& player) const;
    void logEventAbout(const std::string& name, const std::string& friendId,
                       const IAnalytics::Parameters& more = {}) const;

    SocialContext& m_social;
    FriendLists& m_friends;
    bool m_gameServiceDue = false;
};

} // namespace tessarine::viewer::social
