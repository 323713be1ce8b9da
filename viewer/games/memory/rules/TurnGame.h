#pragma once

#include "viewer/games/memory/rules/CardAnimator.h"
#include "viewer/games/memory/rules/GMemoAction.h"

namespace tessarine::viewer::memo {

/// What the rule sets with face-down cards share: the preview, players who take turns, and the cards of an attempt.
class TurnGame : public GMemoAction {
public:
    /// The settings must outlive it.
    TurnGame(std::vector<Card> cards, const MemoSettings& settings, MemoListener& listener);

    void start() override;
    void timer(float dt) final;

protected:
    /// The first player is active.
    virtual void beginPlay() = 0;
    /// The time after the preview.
    virtual void advancePlay(float dt) = 0;
    [[nodiscard]] bool isInPreview() const { return m_previewTime.has_value(); }

    [[nodiscard]] bool hasPlayers() const { return !m_settings.players.empty(); }
    /// Empties the attempt. A player who has used their moves gives way to the next.
    void nextAttempt();
    void markOpenedFound();
    void closeOpened();
    void reportFound();

    const MemoSettings& m_settings;
    CardAnimator m_animator;
    /// In the order in which this attempt has opened them.
    CardList m_opened;
    std::size_t m_player = 0;
    /// The attempts that the active player has left.
    int m_moves = 1;

private:
    void activatePlayer(std::size_t player);
    void advancePreview(float dt);
    void showUnfound(float openness, Card::Motion motion);
    void endPreview();

    std::optional<float> m_previewTime;
};

} // namespace tessarine::viewer::memo
