#pragma once

#include "viewer/social/cloud/Leaderboards.h"
#include "viewer/social/esocial/friends/FriendLists.h"
#include "viewer/social/esocial/gifts/GiftShelf.h"

namespace tessarine::viewer::social {

/// Which gift the player has picked in the gift windows, and for whom.
class GiftChoice {
public:
    struct Recipient {
        /// Empty when the network's dialog is to ask.
        std::string id;
        bool onGameService = false;

        bool operator==(const Recipient&) const = default;
    };

    GiftChoice(SocialContext& social, FriendLists& friends, GiftShelf& shelf)
        : m_social(social), m_friends(friends), m_shelf(shelf) {}

    /// The gift of "param", to be sent to a friend of the window that opens.
    void openWindow();
    /// The gift of "param", or without one that under the cursor. The operation's name, if any, is for the log.
    void pickByParamOrCursor(const char* operation = nullptr);
    /// False when the cursor stands on no gift.
    bool pickByCursor(const char* operation);
    void showPicked() const;
    /// Fills the window with the touched row of the leaderboard, and remembers that.
    void openLeaderboardWindow();
    /// The gift under the second table's cursor, for that row. False when there is no such gift or player.
    [[nodiscard]] bool pickForLeaderboardRow();

    /// -1 for none.
    [[nodiscard]] int giftId() const { return m_giftId; }
    /// The friend under the cursor of the window's table, or else whom "param" and "param2" name.
    [[nodiscard]] Recipient recipient() const;

private:
    bool pickFrom(std::string_view giftsTable, const char* operation);
    bool selectFriendById(const std::string& id) const;
    /// The row's ids on the selected networks, Facebook's first.
    [[nodiscard]] std::vector<Recipient> recipientsOfRow() const;

    SocialContext& m_social;
    FriendLists& m_friends;
    GiftShelf& m_shelf;
    int m_giftId = kNoId;
    /// The parameter that names the table of recipients; empty for none.
    std::string_view m_recipientTable;
    std::optional<LeaderboardRow> m_leaderboardRow;
};

} // namespace tessarine::viewer::social
