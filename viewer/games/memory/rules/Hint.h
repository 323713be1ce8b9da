#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/memory/rules/CardAnimator.h"
#include "viewer/games/memory/rules/GMemoAction.h"

namespace tessarine::viewer::memo {

/// One hint from its first card to its end: cards open, stay a while, and close again unless they are a solved group.
class Hint {
public:
    enum class Outcome { Running, Closed, Solved };

    /// It takes over the cards that the player has opened, and goes on from the last of them.
    Hint(HintKind kind, std::vector<Card>& cards, CardList opened, int groupSize, CardAnimator& animator,
         Random& random);

    [[nodiscard]] Outcome advance(float dt, const MemoSettings& settings);
    [[nodiscard]] const CardList& shown() const { return m_shown; }

private:
    enum class Phase { FirstCard, Opening, Shown, Closing };

    void show(Card& card);
    void showPartners();
    void enter(Phase phase);

    CardAnimator& m_animator;
    CardList m_shown;
    /// The rest of the group. It waits for its turn in the phase `FirstCard`.
    CardList m_partners;
    bool m_solves = false;
    Phase m_phase = Phase::Opening;
    float m_phaseTime = 0;
};

} // namespace tessarine::viewer::memo
