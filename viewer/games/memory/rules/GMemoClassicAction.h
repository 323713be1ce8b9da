#pragma once

#include "viewer/games/memory/rules/ComputerPlayer.h"
#include "viewer/games/memory/rules/Hint.h"
#include "viewer/games/memory/rules/TurnGame.h"

namespace tessarine::viewer::memo {

/// The classic game: players open cards until they have a group of one picture, or two that differ.
class GMemoClassicAction : public TurnGame {
public:
    struct Terms {
        /// The limits; the settings say which one holds.
        int time;
        int turns;
        int pointsPerGroup;
    };

    GMemoClassicAction(std::vector<Card> cards, const MemoSettings& settings, Terms terms, Random& random,
                       MemoListener& listener);

    void start() override;
    void onTouchCell(Card& card) override;
    void hint(HintKind kind) override;
    bool delaysHint(HintKind kind) const override;
    /// All of the time or the turns, and no points yet; also before the game starts.
    void showTerms();
    void skip() override;
    bool isComputersTurn() const override;
    bool isShowingMove() const override {
        return m_phase == Phase::BonusOpens || m_phase == Phase::MatchOpens || m_phase == Phase::MismatchOpens ||
               m_phase == Phase::Closing;
    }
    CardList raisedCards() const override;

private:
    enum class Phase { Waiting, Play, BonusOpens, MatchOpens, MismatchOpens, Closing, Hinting, Skipping, Over };

    void beginPlay() override;
    void advancePlay(float dt) override;
    void setPhase(Phase phase);
    void advancePhase(float dt);
    void advanceAttempt(float dt);
    void advanceHint(float dt);
    void countDown(float dt);

    void judge(Card& card);
    [[nodiscard]] bool openBonus(Card& card);
    void dropLoneCard();
    void completeGroup();
    void match();
    void showMatch();
    void closeAttempt();
    void useMove();
    void endAttempt();
    void runSkip();
    void finish(bool won);
    [[nodiscard]] CardList unfoundBonuses();
    /// Fakes count.
    [[nodiscard]] bool anyPlainCardLeft() const;
    [[nodiscard]] bool isBoardDone() const;

    Terms m_terms;
    Random& m_random;
    ComputerPlayer m_computer;
    std::optional<Hint> m_hint;
    Phase m_phase = Phase::Waiting;
    int m_score = 0;
    double m_timeLeft = 0;
    /// By player.
    std::vector<int> m_turnsUsed;
    /// Stays open until the turn ends.
    Card* m_openBonus = nullptr;
    bool m_skipPending = false;
    /// The battle has yet to hear of the turn that has cleared the board.
    bool m_isTurnUntold = false;
};

} // namespace tessarine::viewer::memo
