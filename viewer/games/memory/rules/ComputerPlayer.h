#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/memory/rules/Card.h"

namespace tessarine::viewer::memo {

/// Plays for whichever computer player is active. All of them have seen the same cards, and differ in how many of the
/// last ones they remember.
class ComputerPlayer {
public:
    explicit ComputerPlayer(Random& random) : m_random(random) {}

    void remember(Card& card);
    void planTurn(const PlayerSettings& player, std::vector<Card>& cards);
    /// The card to touch once the delay has passed. After the plan it is one that it remembers as a partner of the last
    /// card, or else any closed one.
    [[nodiscard]] Card* advance(float dt, const PlayerSettings& player, std::vector<Card>& cards);

private:
    /// What the player remembers.
    [[nodiscard]] CardList window(const PlayerSettings& player) const;
    [[nodiscard]] Card* pickSecond(const Card& first, const CardList& known, const CardList& unknown,
                                   const PlayerSettings& player, std::vector<Card>& cards);
    [[nodiscard]] Card* anyOf(const CardList& cards);

    Random& m_random;
    /// Oldest first.
    CardList m_memory;
    /// The next touch is the last. Null stands for any card.
    CardList m_plan;
    float m_delay = 0;
};

} // namespace tessarine::viewer::memo
