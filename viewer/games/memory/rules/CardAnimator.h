#pragma once

#include "viewer/games/memory/rules/Card.h"

namespace tessarine::viewer::memo {

/// The cards that are turning. Whoever advances them says how long that takes.
class CardAnimator {
public:
    struct Turning {
        Card* card;
        float elapsed = 0;
    };

    /// A card with `Motion::Rest` turns without the animation's flourishes, as in a hint.
    void open(Card& card, Card::Motion motion = Card::Motion::Opening);
    void close(Card& card, Card::Motion motion = Card::Motion::Closing);
    void clear() { *this = {}; }

    /// Each tells whether no card is left that turns that way.
    bool advanceOpening(float dt, const TurnTimes& times);
    bool advanceClosing(float dt, const TurnTimes& times);

    [[nodiscard]] const std::vector<Turning>& opening() const { return m_opening; }

private:
    std::vector<Turning> m_opening;
    std::vector<Turning> m_closing;
};

} // namespace tessarine::viewer::memo
