#pragma once

#include "viewer/social/esocial/SocialContext.h"

#include <unordered_set>

namespace tessarine::viewer::social {

/// The player's friends on both networks, and the tables that show them. A friend is an element of a network object's
/// parameters, where the picture arrives. Lists are by level, highest first; the invitable friends are as they came.
class FriendLists {
public:
    explicit FriendLists(SocialContext& social) : m_social(social) {}

    /// With `clear` the lists start afresh. Nothing happens without a network.
    void refreshFriendsFromGFacebook(const GSocialCommon* network, bool clear);
    /// Empties the lists and their tables.
    void forget();
    /// Those who play and are not among today's recipients.
    void findGiftable(const std::vector<std::string>& recipients);

    /// With `all` false, the table of friends shows only those who play.
    void showFriends(bool all);
    void showGiftRecipients() const;
    void showInvitable();
    void showRandom();
    /// Fills the tables with rows that no friend stands behind, to try out their look.
    void fillDebugFriends() const;

    [[nodiscard]] const GDataGroup& all() const { return m_all; }
    [[nodiscard]] const GDataGroup& installed() const { return m_installed; }
    [[nodiscard]] const GDataGroup& invitable() const { return m_invitable; }
    /// What the table of friends shows.
    [[nodiscard]] const GDataGroup& listed() const { return m_listsAll ? m_all : m_installed; }
    /// What the tables of a gift's recipients show.
    [[nodiscard]] const GDataGroup& giftRecipients() const { return m_giftable.empty() ? listed() : m_giftable; }
    /// Null when the row has none.
    [[nodiscard]] GDataPtr friendAt(const GTable* table, int row) const;
    /// 1 without an economy.
    [[nodiscard]] int levelForExp(int experience) const;

private:
    [[nodiscard]] int friendLevel(const GData& person) const;
    void sortByLevel();
    void addFriendRows(std::string_view tableKey, std::string_view templateKey, std::size_t count) const;

    SocialContext& m_social;
    GDataGroup m_arrived;
    std::unordered_set<std::string> m_ids;
    GDataGroup m_all;
    GDataGroup m_installed;
    GDataGroup m_invitable;
    GDataGroup m_giftable;
    GDataGroup m_random;
    bool m_listsAll = true;
};

} // namespace tessarine::viewer::social
