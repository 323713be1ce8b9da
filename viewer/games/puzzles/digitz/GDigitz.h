#pragma once

#include "viewer/games/common/EarlyInput.h"
#include "viewer/games/common/KnownLevel.h"
#include "viewer/games/common/LossNews.h"
#include "viewer/games/puzzles/digitz/DigitzPainter.h"
#include "viewer/games/puzzles/digitz/DigitzSettings.h"
#include "viewer/games/puzzles/digitz/MergeChain.h"

namespace tessarine::viewer::digitz {

/// The number puzzle: digits are sent along free paths to merge with their equals, or to make runs of a given sum.
class GDigitz : public GObject {
public:
    static constexpr ClassInfo kClass{"GDigitz", "digitz", TypeCode{97}};
    enum class State {
        Beg,
        Init,
        Choosing,
        Aiming,
        Move,
        MoveAndSum,
        CheckCascade,
        Match,
        NewBest,
        Win,
        Loss,
        Final,
        Restart,
        Undo,
        Mix
    };

    GDigitz(Engine& engine, GDataPtr params);
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void getResources(ResourceLists& lists) override;
    void timer(float dt) override;
    void draw(IGRender& render) override;
    bool hitTest(GVec2f point) override;
    bool mouseDn(const PointerEvent& event) override;
    void sayToAll(Broadcast message) override;

    [[nodiscard]] NumberGrid& grid() { return m_grid; }
    [[nodiscard]] int score() const;

protected:
    void readParams() override;
    void reset() override { setScore(0); }
    void goOn() override;
    bool needsReset() const override { return false; }
    bool isPlayedOut() const override {
        return is(State::Win) || is(State::Loss) || m_level.hasChanged() || m_leftGoals.hasChanged();
    }
    void enterState(int code) override;

private:
    struct Snapshot {
        NumberGrid grid;
        int score;
    };
    /// What lasts for one board.
    struct Round {
        /// The selected digit, and then the one that moves.
        MovingDigit current;
        /// Where a moving digit's value goes.
        GridPos target;
        Path path;
        /// The cell of the path that the digit has left last, and the cell that it is over.
        std::size_t step = 0;
        GridPos passing;
        MergeChain chain;
        std::optional<Snapshot> undo;
        bool mergedThisTurn = false;
        /// The digits that this turn has done with: the player's, and those that came and merged by themselves.
        std::vector<GridPos> settled;
        /// "match" or "new_best" is the last thing of the turn.
        bool turnEnds = false;
        bool finished = false;
        /// The player has heard of it. That holds for either end until there is a move again.
        bool isWinTold = false;
        LossNews loss;
        int highestValue = 0;
    };

    /// An undo or a mix that is asked for during a turn waits for its end.
    [[nodiscard]] bool refuses(State wanted);
    [[nodiscard]] bool isShowingMove() const;
    [[nodiscard]] std::optional<EarlyInput::Target> cellAt(GVec2f point) const;
    void perform(State entered);
    void deal();
    void restart();
    void awaitChoice();
    void judgeLoss();
    void tellEnd(State end);
    void forgetEnd();
    void select(GridPos at);
    void aimAt(GridPos at);
    void slide(Path path);
    void advanceSlide(float dt);
    void endSlide();
    void endSumTurn();
    void checkCascade();
    void checkResult();
    void endShow();
    /// Adds digits, and in any case one where the player could go no further. Tells whether that has started a merge.
    bool supply(int count, bool missed = false);
    void mergeAt(GridPos target);
    void undo();
    void mix();

    void setScore(double points);
    void playSound(std::string_view key) const;
    void placeMarker(std::string_view key) const;
    void switchMarker(std::string_view key, std::string_view state);
    void startMarker(std::string_view key);

    DigitzSettings m_settings;
    DigitzPainter m_painter{*this};
    NumberGrid m_grid{1, 1};
    Round m_round;
    KnownLevel m_level{*this, {"levelFile", "levelID", "cols", "rows", "game_mode"}};
    /// They count at once. Others that are set elsewhere are for a new game.
    KnownLevel m_leftGoals{*this, {"num_needed_2048", "score_to_win"}};
    EarlyInput m_early{*this, [this] { return isShowingMove(); }, [this](GVec2f point) { return cellAt(point); }};
    State m_previous = State::Choosing;
    /// In pixels a second.
    int m_speed = 1;
    /// Stands in for a counter that is missing.
    int m_score = 0;
};

} // namespace tessarine::viewer::digitz
