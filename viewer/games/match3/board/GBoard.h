#pragma once

#include "viewer/games/match3/board/BoardEffects.h"
#include "viewer/games/match3/board/BoardPainter.h"
#include "viewer/games/match3/board/BoardSounds.h"
#include "viewer/games/match3/board/Hint.h"
#include "viewer/games/match3/board/PlayClock.h"
#include "viewer/games/match3/rules/Animator.h"
#include "viewer/games/match3/rules/Goals.h"
#include "viewer/games/match3/rules/dealing/NumberSource.h"
#include "viewer/games/match3/rules/moves/MoveSearch.h"
#include "viewer/games/match3/rules/moves/Remover.h"
#include "viewer/games/match3/rules/moves/Selection.h"

namespace tessarine::viewer::match3 {

/// What all four boards share: a turn's round from the selection through the commit to the settled board.
///
/// Any group, message or hint object may set the board's state, or initialise it, before the call returns. The rules
/// therefore finish with a move before anybody hears of it, and a state that was set meanwhile is left to stand.
class GBoard : public GObject {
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

    GBoard(Engine& engine, GDataPtr params, const Variant& variant, const Style& style);
    StateNames stateNames() const override { return namesUpTo(State::End); }

    bool init() override;
    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    void sayToAll(Broadcast message) override;
    GVec2f globalToLocal(GVec2f point) const override { return GObject::globalToLocal(point - m_space.pivot()); }
    bool mouseDn(const PointerEvent& event) override;
    bool mouseMv(const PointerEvent& event) override;
    bool mouseUp(const PointerEvent& event) override;

    /// Empty before `start`.
    [[nodiscard]] Board& board() { return m_board; }
    [[nodiscard]] MoveSearch& search() { return m_search; }
    [[nodiscard]] GVec2f cellOnScreen(int cell) const { return localToScreen(m_space.anchor(m_board.grid[cell].home)); }

protected:
    /// What a committed chain has done.
    struct Commit {
        /// False when it was to remove something and did not.
        bool accepted = true;
        /// Of a decrement.
        int points = 0;
        Removal removal;
    };

    [[nodiscard]] static StateNames namesUpTo(State last);
    void enterState(int code) override;
    void onDestroy() override { clearCopies(); }

    // What each board adds

    virtual void readParams();
    /// Makes the grid, the source of numbers and the first tokens.
    virtual void layOut(int columns, int rows, GVec2f cellSize) = 0;
    [[nodiscard]] virtual Remover& remover() { return m_remover; }
    [[nodiscard]] virtual int score() const { return 0; }
    virtual void step(float dt);
    virtual void clearCopies() { m_effects.clear(); }
    virtual void drawOverlay(IGRender&) {}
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
    virtual void announceTurn();
    virtual void publishGoals(const GoalReport&) {}
    virtual bool dropTokens();
    /// Gives a board without a move something to play.
    virtual void rescue() { addSpecials(m_board.rules.bomb, 1); }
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
    [[nodiscard]] bool isLaidOut() const { return m_board.grid.size() > 0; }
    [[nodiscard]] Random& random() const;
    [[nodiscard]] GObject* listener() const { return m_listener; }
    void tell(Message message, int value = 0);
    void report(const Removal& removal);
    /// Tells of tokens that an item or a state has marked, and lets them vanish.
    void finishRemoval(const Removal& removal, State next = State::Remove);
    void removeMostCommonNumber();
    void addSpecials(int number, int count);
    void showHint();
    /// For the opening of the board to follow.
    void mixAndReopen();

    std::vector<int> fillHoles(bool needsMove);
    /// Fills the holes during play. False when there were none.
    bool refill();
    bool slide(float dt);
    void swapChain();
    Commit commitChain();
    /// Lets the tokens slide, shrink and fall, and closes up the columns. True while any of that goes on.
    bool settle(float dt, bool refills);

    const Style& m_style;
    Board m_board;
    MoveSearch m_search{m_board};
    Selection m_selection{m_board};
    Animator m_animator{m_board};
    std::unique_ptr<NumberSource> m_numbers;
    BoardSpace m_space;
    TokenLooks m_looks;
    BoardSounds m_sounds;
    BoardEffects m_effects{*this, m_board, m_space};
    Hint m_hint{*this};

private:
    [[nodiscard]] GVec2f cellSize(int columns, int rows) const;
    [[nodiscard]] int cellUnder(GVec2f local) const;
    [[nodiscard]] bool isPauseOver() const;
    void showEffects();
    void beginTurn();
    void endGame(const GoalReport& goals);
    void lose();
    void stepSelection(float dt);
    void stepCommit(float dt);
    void stepAftermatch();
    void stopFalling();

    Remover m_remover{m_board};
    BoardPainter m_painter;
    PlayClock m_clock{*this};
    Handle<GObject> m_listener;
    unsigned m_entries = 0;
    /// The chain's tokens have changed places, and the commit has yet to approve.
    bool m_isSwapped = false;
    /// Nobody has looked for a move since the tokens changed.
    bool m_isUnsearched = false;
};

} // namespace tessarine::viewer::match3
