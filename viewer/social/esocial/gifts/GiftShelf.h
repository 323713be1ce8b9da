#pragma once

#include "viewer/social/esocial/SocialContext.h"

namespace tessarine::viewer::social {

/// Something that the player can send. Its id is the item's text row.
struct GGiftInfo {
    int id = kNoId;
    int count = 0;
    int price1 = 0;
    int price2 = 0;
    /// It is free, or bought when it is sent.
    bool endless = false;
};

/// The gifts that the player can send, and the two tables that show them.
class GiftShelf {
public:
    static constexpr std::string_view kTable = "gitblwndgift";
    static constexpr std::string_view kSecondTable = "gitblwndgift2";
    enum class Offer { All, OnlyPaid };

    explicit GiftShelf(SocialContext& social) : m_social(social) {}

    [[nodiscard]] static std::vector<GGiftInfo> offeredBy(IEconomy& economy, Offer offer);
    /// A gift as the player has it now, offered or not.
    [[nodiscard]] static GGiftInfo find(IEconomy& economy, int id);
    void refill(Offer offer);
    /// Only with "scroll_gifts".
    void scrollToGift(int id, bool refresh);

    [[nodiscard]] const std::vector<GGiftInfo>& gifts() const { return m_gifts; }

private:
    SocialContext& m_social;
    std::vector<GGiftInfo> m_gifts;
};

} // namespace tessarine::viewer::social
