#pragma once

#include "viewer/social/esocial/SocialContext.h"

namespace tessarine::viewer::social {

/// The items that the player wishes for. They are part of the player's public data, so leaderboard rows show them.
class WishList {
public:
    explicit WishList(SocialContext& social) : m_social(social) {}

    /// As the options have them.
    [[nodiscard]] std::vector<int> stored() const;
    void load();
    /// Shows the wishes of another player who has taken over.
    void followPlayer();
    /// Only while the wish table has room.
    void add(int id);
    void removeTouched();
    /// Without `toFacebook` only the analytics hear of it.
    void shareWishList(std::span<const int> wishes, bool toFacebook) const;

private:
    void showMirrors() const;
    void store() const;

    SocialContext& m_social;
    std::vector<int> m_wishes;
    KnownPlayer m_player;
};

} // namespace tessarine::viewer::social
