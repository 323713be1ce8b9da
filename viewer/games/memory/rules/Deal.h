#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/memory/MemoLevel.h"
#include "viewer/games/memory/rules/Card.h"

namespace tessarine::viewer::memo {

/// Deals a level's fakes, pairs and bonuses onto its places. A place that is left over stays empty.
/// `withKeys` makes each pair a picture and a key.
[[nodiscard]] std::vector<Card> dealPairs(const MemoLevel& level, const std::vector<GVec2f>& places,
                                          const std::vector<BonusSettings>& bonuses, bool withKeys,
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
