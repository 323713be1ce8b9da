#pragma once

#include "viewer/games/puzzles/dragbox/rules/Board.h"
#include "viewer/games/puzzles/dragbox/rules/GDragBoxHint.h"

namespace tessarine::viewer::dragbox {

/// The numbers are those of the scene object's states of the same names.
enum class Phase {
    PreAppear,
    PreAppearFast,
    Appear,
    Play,
    Block,
    BlockHint,
    Pressed,
    RollFront,
    RollBack,
    Fall,
    Delete,
    PreDisappear,
    Disappear,
    Hint,
    DelayHint,
    AskHint,
    Undo,
    Refresh,
    Teleporting
};

/// What a level has to tell the scene.
enum class Cue {
    Moved,
    Deleted,
    BombWentOff,
    EnteredTeleport,
    LeftTeleport,
    MovesChanged,
    ScoreChanged,
    Stuck,
    StepsUsedUp,
    Won,
    HintRequested,
    /// The player has left the solution, so the hint needs the level as it began.
    RestartForHint
};

constexpr bool isLoss(Cue cue) {
    return cue == Cue::Stuck || cue == Cue::StepsUsedUp;
}

/// One attempt at a level: its phases from the appearance to the end, its moves and their undoing.
///
/// It calls nobody. What has happened waits in `cues`, so that the scripts that hear of it may replace the level.
class Level {
public:
    Level(const GDragBoxParams& settings, GVec2f cellSize) : Level(settings, cellSize, layoutOf(settings)) {}

    /// Rules for the same board. Those that only count at its start are ignored.
    void adopt(const GDragBoxParams& settings, GVec2f cellSize);
    void update(float dt, Random& random);
    void enter(Phase phase);
    [[nodiscard]] Phase phase() const { return m_phase; }
    [[nodiscard]] float phaseTime() const { return m_phaseTime; }
    /// Won, or out of steps.
    [[nodiscard]] bool isOver() const { return isIn({Phase::Disappear, Phase::Block}); }
    /// Told to be stuck, with no bomb left to help. Only an undo can still save it.
    [[nodiscard]] bool isLost() const;
    [[nodiscard]] int movesMade() const { return m_movesMade; }
    [[nodiscard]] int score() const { return m_score; }

    /// To be called before the cells change places.
    void registerMove(GridPos from, GridPos to);
    /// These two tell whether the phase allows it.
    bool beginUndo();
    bool beginHint();
    /// The hint begins when the board is next at rest.
    void queueHint() { m_hintQueued = true; }
    [[nodiscard]] bool offersHint() const;
    /// Skips the appearance and shows the first step.
    void beginWithHint(int unlockedSteps);

    GDragBoxParams params;
    Board board;
    GDragBoxHint hint;
    std::vector<Cue> cues{Cue::MovesChanged, Cue::ScoreChanged};
    /// The cells stand still, as they do on a board without a size.
    bool frozen = false;

private:
    enum class Outcome { Open, Goal, StepsUsedUp, Stuck };
    struct SavedCell {
        Token token;
        bool struck;
        bool slidFree;
    };
    struct Snapshot {
        std::vector<SavedCell> cells;
        int movesMade;
        int score;
        GDragBoxHint::Progress hint;
    };

    Level(const GDragBoxParams& settings, GVec2f cellSize, Layout layout);
    static Layout layoutOf(const GDragBoxParams& settings) { return {settings.layout, settings.cols, settings.rows}; }

    [[nodiscard]] bool isIn(std::initializer_list<Phase> phases) const;
    [[nodiscard]] Outcome checkResult() const;
    void updateCells(float dt);
    void resolveBoard();
    void deleteRuns();
    void stepPhase(Random& random);
    void judge();
    void runTasks();
    void applyHint();
    void undo();
    void noteTeleportHint();
    void reopen();

    Phase m_phase = Phase::PreAppear;
    float m_phaseTime = 0;
    int m_movesMade = 0;
    int m_score = 0;
    std::vector<Snapshot> m_history;
    Outcome m_outcome = Outcome::Open;
    bool m_stuckReported = false;
    bool m_hintQueued = false;
};

} // namespace tessarine::viewer::dragbox
