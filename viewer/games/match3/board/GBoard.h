#pragma once

#include "viewer/games/common/Battle.h"
#include "viewer/games/common/EarlyInput.h"
#include "viewer/games/common/KnownLevel.h"
#include "viewer/games/common/LossNews.h"
#include "viewer/games/match3/battle/IBattleBoard.h"
#include "viewer/games/match3/board/GBoardView.h"
#include "viewer/games/match3/board/Hint.h"
#include "viewer/games/match3/board/PlayClock.h"
#include "viewer/games/match3/rules/Animator.h"
#include "viewer/games/match3/rules/Goals.h"
#include "viewer/games/match3/rules/dealing/Refill.h"
#include "viewer/games/match3/rules/moves/Remover.h"

namespace tessarine::viewer::match3 {

/// What all four boards share: a turn's round from the selection through the commit to the settled board.
///
/// Any group, message or hint object may set the board's state, or initialise it, before the call returns. The rules
/// therefore finish with a move before anybody hears of it, and a state that was set meanwhile is left to stand.
class GBoard : public GBoardView, public IFoughtGame {
public:
    /// Every board has those up to `End`.
    enum class State {
        Begin,
        Open,
        Select,
        Spin,
        Swap,
        Remove,
        SecondSelect,
        SecondSpin,
        SecondSwap,
        Finished,
        Born,
        Move,
        Aftermatch,
        Close,
        End,
        RotateLeft,
        RotateRight,
        Undo,
        RemoveColour,
        RemoveSingles,
        ShuffleColumns,
        RemoveRefused,
        ShowHint,
        Load,
    };

    using GBoardView::GBoardView;
    StateNames stateNames() const override { return namesUpTo(State::End); }

    void sayToAll(Broadcast message) final;
    /// A "memo" board goes on where the player has left it, until its game has ended.
    void start() final;
    void timer(float dt) override;
    bool mouseDn(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override;
    /// Also over another object, which would keep the release to itself.
    bool capturedRelease(GVec2f screenPoint) override {
        return (m_selection.isPressed() || m_early.isHeld()) && mouseUp({screenToParent(screenPoint)});
    }

    void onPressLost() override;

    [[nodiscard]] MoveSearch& search() { return m_search; }
    [[nodiscard]] bool hasReachedGoal() const { return m_isWon; }
    [[nodiscard]] Ending endingSoFar() const { return m_ending; }
    bool isDecided() const override { return m_isWon && m_ending != Ending::None; }
    bool removesByMoves() const override { return !m_isOpening; }
    void tellLossToo(const std::function<void()>& tell) { m_loss.tellMore(tell); }
    /// Unless help has reopened it already.
    void reopenLost();

protected:
    /// What a committed chain has done.
    struct Commit {
        /// False when it was to remove something and has changed nothing.
        bool accepted = true;
        /// Of a decrement.
        int points = 0;
        Removal removal;
    };

    [[nodiscard]] static StateNames namesUpTo(State last);
    void enterState(int code) override;
    void readParams() override;
    void reset() override;
    void goOn() override;
    bool isPlayedOut() const override;
    void step(float dt) override;
    bool isShown() const override { return !is(State::Begin) && !is(State::End); }

    // What each board adds

    virtual void startGame();
    /// What the player has done toward it no longer counts.
    virtual void resetGoal();
    /// On the next visit to a "memo" board.
    virtual void showAgain();
    /// Makes the grid, the source of numbers and the first tokens.
    virtual void layOut(int columns, int rows, GVec2f cellSize) = 0;
    [[nodiscard]] virtual Remover& remover() { return m_remover; }
    [[nodiscard]] virtual int score() const { return 0; }
    /// Leaves the board fit for another state to take over from the present one.
    virtual void interrupt();

    [[nodiscard]] virtual bool takesTouches() const { return is(State::Select) || is(State::SecondSelect); }
    virtual void touch(int cell);
    /// The press that has just begun is not to select anything.
    [[nodiscard]] virtual bool divertsPress(int /*cell*/) { return false; }
    /// A drag has completed the chain.
    virtual void onDragComplete();

    /// The tokens lie as they did before the move.
    virtual void beforeCommit() {}
    [[nodiscard]] virtual int lowestNumber() const { return 0; }
    virtual void afterCommit(const Commit&) {}
    /// A cascade has marked tokens.
    virtual void afterCascade() {}
    /// The tokens of a removal have gone, and the others are about to fall.
    virtual void afterShrinking() {}
    virtual void beginSelection() { m_selection.take(); }
    virtual void announceTurn();
    /// What is left to do, also while tokens still fall.
    virtual void showGoals(const GoalReport&) {}
    /// At rest.
    virtual void publishGoals(const GoalReport& goals) { showGoals(goals); }
    virtual bool dropTokens();
    /// Gives a board without a move something to play.
    virtual void rescue() { addSpecials(m_board.rules.bomb, 1); }
    /// Whether the player could do anything.
    [[nodiscard]] virtual bool hasMoves() { return m_search.hasMoves(); }
    virtual void showMove(const Chain& move) { m_hint.show(move, m_board.grid, m_space); }

    // What they build on

    /// Runs something that others hear of, and then enters a state, unless they have set one.
    template <typename Action>
    void actThenEnter(Action&& action, State next) {
        if (staysThrough(action))
            state(next);
    }
    template <typename Action>
    [[nodiscard]] bool staysThrough(Action&& action) {
        const unsigned before = m_entries;
        action();
        return m_entries == before;
    }
    [[nodiscard]] Random& random() const;
    [[nodiscard]] GObject* listener() const { return m_listener; }
    void tell(Message message, int value = 0);
    void report(const Removal& removal);
    /// Tells of tokens that an item or a state has marked, and lets them vanish.
    void finishRemoval(const Removal& removal, State next = State::Remove);
    /// Of the player's: a loss that it does not avert is told again.
    void beginHelp() { m_loss.onHelp(); }
    void removeMostCommonNumber();
    /// False on a board without that number.
    bool addSpecials(int number, int count);
    /// For a board that was lost for want of a move, and may have one now.
    void reopen();
    void showHint();
    /// For the opening of the board to follow.
    void mixAndReopen();

    std::vector<int> fillHoles(bool needsMove);
    /// Fills the holes during play. False when there were none.
    bool refill();
    /// Each of these is true while its animation runs.
    bool slide(float dt);
    bool shrink(float dt) { return m_animator.shrink(animationTime(dt)); }
    bool bear(float dt) { return m_animator.bear(animationTime(dt)); }
    void swapChain();
    Commit commitChain();
    /// Lets the tokens slide, shrink and fall, and closes up the columns. True while any of that goes on.
    bool settle(float dt, bool refills);

    [[nodiscard]] Refill dealer() { return {m_board, m_search, *m_numbers, random()}; }

    MoveSearch m_search{m_board};
    Animator m_animator{m_board};
    std::unique_ptr<NumberSource> m_numbers;
    Hint m_hint{*this};

private:
    /// The monster's level, of what a board is dealt, and the goals. Others that are set elsewhere are for a new game.
    using Level = std::tuple<std::string, int, int, int, int, GoalRules>;
    [[nodiscard]] Level level() const;
    [[nodiscard]] float animationTime(float dt) const { return dt > 0 ? dt : stateTime; }
    [[nodiscard]] bool isPauseOver() const;
    [[nodiscard]] bool isShowingMove() const;
    [[nodiscard]] std::optional<EarlyInput::Target> tokenAt(GVec2f point) const;
    /// A game should not be lost before its first move.
    template <typename Deal>
    void dealUntilMoves(Deal&& deal);
    void giveTime();
    void beginTurn();
    void endGame(const GoalReport& goals);
    void tellLoss();
    /// What wins it is gone from the board, and others still fall.
    [[nodiscard]] bool isWonInMotion() const;
    void stepSelection(float dt);
    void stepCommit(float dt);
    void stepAftermatch(float dt);
    /// Moves the columns together where one is empty. False when none has moved.
    bool closeUp();
    void stopFalling();

    Remover m_remover{m_board};
    PlayClock m_clock{*this};
    EarlyInput m_early{*this, [this] { return isShowingMove(); }, [this](GVec2f point) { return tokenAt(point); }};
    KnownLevel m_level{*this, {"cols", "rows", "rules", "levelFile", "levelNum"}};
    Handle<GObject> m_listener;
    unsigned m_entries = 0;
    /// The chain's tokens have changed places, and the commit has yet to approve.
    bool m_isSwapped = false;
    /// Nobody has looked for a move since the tokens changed.
    bool m_isUnsearched = false;
    /// Before the first turn, when only what was dealt in lines vanishes.
    bool m_isOpening = false;
    /// The matches that have come about by themselves since the last move.
    int m_cascades = 0;
    /// Told already, as a loss may be. Either stays so until there is a move again, however often a script lets the
    /// tokens come to rest.
    bool m_isWon = false;
    LossNews m_loss;
    /// Came to rest after the battle had ended, and is judged only if that goes on.
    bool m_isUnjudged = false;
    std::optional<Level> m_leftLevel;
    Ending m_ending = Ending::None;
};

} // namespace tessarine::viewer::match3
