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
    /// The card to touch once the delay has passed. Where the plan fails, that is any closed card.
    [[nodiscard]] Card* advance(float dt, const PlayerSettings& player, std::vector<Card>& cards);

private:
    [[nodiscard]] Card* pickSecond(const Card& first, const CardList& window, const CardList& unknown,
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
