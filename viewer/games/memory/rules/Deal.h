#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/memory/MemoLevel.h"
#include "viewer/games/memory/rules/Card.h"

namespace tessarine::viewer::memo {

/// The cards of one picture that a player has to find together.
struct GroupShape {
    int size = 2;
    /// Each second card is a key.
    bool withKeys = false;
};

/// Deals a level's fakes, groups and bonuses onto its places. Those that are left over stay empty.
[[nodiscard]] std::vector<Card> dealGroups(const MemoLevel& level, const std::vector<GVec2f>& places,
                                           const std::vector<BonusSettings>& bonuses, GroupShape shape,
                                           const MemoLevel::FrameCounts& frameCount, Random& random);

/// The two images of a game in which each player looks for a picture of their own.
struct OwnImages {
    int pictures = kNoId;
    int neutral = kNoId;
};

/// The cards of such a game, and the frame of each player.
struct OwnDeal {
    std::vector<Card> cards;
    std::vector<int> playerFrames;
};

[[nodiscard]] OwnDeal dealOwnPictures(const std::vector<GVec2f>& places, std::size_t players, int cardsEach,
                                      OwnImages images, const MemoLevel::FrameCounts& frameCount, Random& random);

/// Mixes as many cards as there are places, and lays them there.
void shuffleOnto(std::vector<Card>& cards, const std::vector<GVec2f>& places, Random& random);

} // namespace tessarine::viewer::memo
