#pragma once

#include "viewer/social/esocial/gifts/DailyGifts.h"
#include "viewer/social/esocial/gifts/GiftChoice.h"

namespace tessarine::viewer::social {

/// Sends the chosen gift as a request, within the day's limit. It is paid for, and counted, when the request has gone.
class GiftSender {
public:
    /// The purpose of a request that is a gift.
    struct Purpose {
        GGiftInfo gift;
        GiftChoice::Recipient recipient;
        /// Who pays for it.
        int player = kNoId;
    };

    GiftSender(SocialContext& social, FriendLists& friends, GiftChoice& choice)
        : m_social(social), m_friends(friends), m_choice(choice) {}

    /// Also finds the friends who may still get a gift today.
    void loadGifts();
    void saveGifts() const;
    void clearGifts();

    void confirm();
    /// The player picks the recipients in Facebook's dialog, so neither the limit nor the day's record applies.
    void sendThroughFacebookDialog() const;
    /// While another player has taken over, it waits for the one who has sent it.
    void onSent(const Purpose& sent);
    void settle();

private:
    [[nodiscard]] std::string optionsKey() const;
    [[nodiscard]] bool isAtLimit(std::int64_t gifts) const;
    /// The player's gifts whose requests have not been answered. What they cost is no longer his to spend.
    [[nodiscard]] std::vector<Purpose> onTheirWay() const;
    /// The chosen gift, unless the player cannot pay for it or has none left.
    [[nodiscard]] std::optional<GGiftInfo> affordableGift() const;
    void post(const Purpose& purpose) const;
    void book(const Purpose& sent);
    void pay(const GGiftInfo& gift) const;
    void recordGift(const GiftChoice::Recipient& recipient);
    void notify(const std::string& recipientId) const;
    void showRemainingRecipients() const;

    SocialContext& m_social;
    FriendLists& m_friends;
    GiftChoice& m_choice;
    DailyGifts m_today;
    std::vector<Purpose> m_unsettled;
};

} // namespace tessarine::viewer::social
