#pragma once

#include "viewer/games/common/PrivateCopy.h"
#include "viewer/games/jigsaw/PuzzleSave.h"
#include "viewer/games/jigsaw/PuzzleSettings.h"
#include "viewer/widgets/basic/displays/GCounter.h"
#include "viewer/widgets/basic/displays/GTimer.h"
#include "viewer/widgets/motion/flyer/GFlyer.h"

namespace tessarine::viewer::jigsaw {

/// The objects that a puzzle works with: its timer, counters, battle and flyers, and the options. Any may be missing.
class PuzzlePartners {
public:
    explicit PuzzlePartners(GObject& puzzle) : m_puzzle(puzzle) {}

    /// Looks them up by the puzzle's parameters.
    void connect();
    /// Gives the battle the level's limits, and learns which fight the board is for.
    void joinBattle(const PuzzleLevel& level);
    void setTimer(GTimer::State state) const;
    void pauseTimer();
    void resumeTimer();
    /// The game is over, whatever is asked for then.
    void stopTimer();
    /// The timer waits for the player, who still looks at the whole picture.
    void awaitPlay() const;
    void beginTimerAnew(const PuzzleLevel& level) const;
    /// For a board that has just been mixed.
    void refill(const PuzzleLevel& level) const;
    /// Sets the timer and the moves counter to the level's limits.
    void applyLimits(const PuzzleLevel& level) const;
    void countMove(const PuzzleLevel& level) const;
    /// Tells the battle, just before a win.
    void tellOfMove() const;
    /// Each takes one from its counter, and is false when there was none left.
    [[nodiscard]] bool takeHint() const { return takeOne(m_hints); }
    [[nodiscard]] bool takePlacement() const { return takeOne(m_placements); }
    void showScore(int placedPieces) const;
    /// At a point in the coordinates of the puzzle's parent. Two pieces may land at once, so there is a second flyer.
    void showPlaced(GVec2f point, bool second) const;
    /// The timer or the moves counter has told of the end.
    [[nodiscard]] bool hasUsedUpLimits(const PuzzleLevel& level) const;
    /// The last move went beyond the maximum of the moves counter, and it has not got more room since.
    [[nodiscard]] bool hasMetMaximum() const;
    /// Stores the mark and the best results, and tells everybody of the win.
    void reportSolved(const PuzzleLevel& level) const;
    /// With all that the win has set off. The board then stays whole for the player until the game is started again,
    /// but for a battle.
    void saveSolved(const PuzzleBoard& board, const PuzzleLevel& level) const;

    /// A failure is logged, and leaves the old file.
    void save(const PuzzleBoard& board) const;
    /// What the player has used or bought since the board was saved. What a move takes belongs to the board after it.
    void saveUse(const PuzzleBoard& board, bool betweenMoves) const;
    /// Of a board that was lost or has been mixed anew, the next visit must not bring back what it was before.
    void forget(const PuzzleBoard& board, const PuzzleLevel& level) const;
    /// False, with nothing changed, unless there is a sound file for a board of this shape with something left to do,
    /// or the player has solved it since the game was started. What has won a battle is no board for the next one.
    [[nodiscard]] bool load(PuzzleBoard& board, const PuzzleLevel& level) const;
    /// Whose board it is.
    KnownPlayer player;

    /// The puzzle runs and draws it.
    PrivateCopy<GFlyer> secondFlyer;

private:
    [[nodiscard]] static bool takeOne(GCounter* counter);
    [[nodiscard]] std::optional<PuzzleSave> readSave(const PuzzleBoard& shape) const;
    void write(const PuzzleSave& save) const;
    [[nodiscard]] std::filesystem::path saveFile(const PuzzleBoard& board) const;
    /// Where the options tell in which run the player has solved this level.
    [[nodiscard]] std::string solvedKey(const PuzzleBoard& board, const PuzzleLevel& level) const;
    [[nodiscard]] bool countsDown(const PuzzleLevel& level) const;
    void storeResults(const PuzzleLevel& level) const;

    GObject& m_puzzle;
    int m_fight = 0;
    Handle<GTimer> m_timer;
    std::optional<GTimer::State> m_timerPausedIn;
    Handle<GCounter> m_moves;
    Handle<GCounter> m_hints;
    Handle<GCounter> m_placements;
};

} // namespace tessarine::viewer::jigsaw
