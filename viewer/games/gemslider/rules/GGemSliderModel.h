#pragma once

#include "viewer/games/gemslider/GGemSliderLevel.h"
#include "viewer/games/gemslider/rules/GemBoard.h"
#include "viewer/games/gemslider/rules/Launchpads.h"

#include <deque>

namespace tessarine::viewer::gemslider {

/// What the game's parameters say about its rules.
struct GemRules {
    int colorCount = 2;
    int shortestChain = 3;
    /// Between two drops, for a level that does not say.
    int futileTurns = 3;
    ScoreRules scores;
};

/// The turns of a gem slider: shots, placed bonuses and actions, and what follows from them.
class GGemSliderModel {
public:
    enum class Action { Spray, CrossBomb, BreakGem, UnlockGem, MixField, RemoveColor };
    enum class Event {
        TurnDone,
        Won,
        Lost,
        GemsDropped,
        ColorRemoved,
        BonusFutile,
        BonusPlaced,
        BombEarned,
        TileEarned,
        LineRemoverEarned
    };

    GGemSliderModel(const GGemSliderLevel& level, const GemRules& rules, Random& random, GemView& view);

    /// A press on a position of the board, or on a slot beside it.
    void press(GridPos at);
    /// What such a press meets: a gem, an empty cell or what a slot offers. Nothing beside them.
    [[nodiscard]] std::optional<Kind> pieceAt(GridPos at) const;
    /// Whether a shot is on its way, or the turn that it makes.
    [[nodiscard]] bool isShowingMove() const {
        return m_endingTurn || m_phase == Phase::Sliding || m_phase == Phase::Pushing || m_phase == Phase::Flying;
    }
    /// False when the shot is refused.
    bool launch(Kind kind, Shot shot);
    void act(Action action);
    /// Goes on with the turn, as far as the view has shown it.
    void advance(float dt);

    /// What has happened, oldest first. Whoever reacts may call in again.
    [[nodiscard]] std::optional<Event> takeEvent();
    [[nodiscard]] const GemBoard& board() const { return m_board; }
    [[nodiscard]] const Launchpads& launchpads() const { return m_launchpads; }
    [[nodiscard]] bool isWon() const { return m_phase == Phase::Won; }
    /// Since the last drop.
    [[nodiscard]] int futileTurns() const { return m_futileTurns; }

private:
    enum class Phase { Idle, Sliding, Pushing, Flying, Armed, Placed, Won };

    void settle();
    void afterMove();
    [[nodiscard]] bool bump();
    [[nodiscard]] bool resolve();
    [[nodiscard]] bool resolveGem();
    bool matchAt(GridPos at);
    void arm(Kind bonus);
    [[nodiscard]] bool suits(Kind bonus, const GGemSliderNode& node) const;
    void placeBonus(GridPos at);
    /// Lets the placed bonus do its work.
    void applyBonus();
    void interrupt();
    void endTurn(bool productive);
    void offerEarnedBonus();

    GemView& m_view;
    GemBoard m_board;
    Launchpads m_launchpads;
    int m_shortestChain;
    int m_stepsToDrop;
    int m_dropAmount;
    int m_grayDropAmount;

    bool m_hasBegun = false;
    Phase m_phase = Phase::Idle;
    /// The piece that is shot, armed or placed, where it is and where it heads.
    Kind m_piece = Kind::None;
    GridPos m_position;
    GridPos m_step;
    /// There while a turn waits for the view to end; true for a productive one.
    std::optional<bool> m_endingTurn;
    /// The launchpads rest from a shot until a turn is done, which a lost one never is.
    bool m_launchpadsRest = false;
    int m_futileTurns = 0;
    /// By how much the last long chain was too long.
    int m_extraGems = 0;
    std::deque<Event> m_events;
};

} // namespace tessarine::viewer::gemslider
