#pragma once

#include "viewer/core/ClassInfo.h"

namespace tessarine::viewer {

/// What a game tells the battle that stands over it, or any other listener, through `GObject::say`.
namespace battle {

/// Tokens were taken; the value is a `removalValue`. A game that is no board tells of each move by the value 0.
inline constexpr Message kRemoval{1};
inline constexpr Message kTurnEnded{2};
inline constexpr Message kWon{3};
inline constexpr Message kLost{4};
/// The game is busy with a move, so the clock stands.
inline constexpr Message kHoldClock{18};
/// The clock goes on, but in no pause. With the value 1 it also starts in a new fight.
inline constexpr Message kReleaseClock{19};

/// From the battle to a game that is none of its boards: the number of rows that the enemy's hit points stand for.
inline constexpr Message kWantedRows{3};

inline constexpr int kRemovalKindShift = 16;
inline constexpr int kRemovalCountMask = 0xFFFF;

[[nodiscard]] constexpr int removalValue(int kind, int count) {
    return static_cast<int>(static_cast<unsigned>(kind) << kRemovalKindShift) | (count & kRemovalCountMask);
}
[[nodiscard]] constexpr int removalKind(int value) {
    return value >> kRemovalKindShift;
}
[[nodiscard]] constexpr int removalCount(int value) {
    return value & kRemovalCountMask;
}

} // namespace battle

struct SavedLimit;

/// What a game reads of its battle. Get it with `GObject::as`; a listener that is no battle gives no bonus.
class IBattle {
public:
    enum class Mode { HitPoints = 0, Time = 1, Turns = 2 };

    virtual ~IBattle() = default;
    [[nodiscard]] virtual Mode mode() const = 0;
    [[nodiscard]] virtual int turnsLeft() const = 0;
    [[nodiscard]] virtual int timeLeftMs() const = 0;
    static constexpr int kNoLimit = -1;
    /// Turns or milliseconds, as the mode has it.
    [[nodiscard]] int limitLeft() const {
        return mode() == Mode::Turns ? turnsLeft() : mode() == Mode::Time ? timeLeftMs() : kNoLimit;
    }
    /// For a game that is taken up again. A battle that has yet to start goes by this as it does.
    virtual void restoreLimit(const SavedLimit& /*limit*/) {}
    /// Without what the present turn has brought so far.
    [[nodiscard]] virtual int scoreOfTurns() const { return 0; }
    /// It has told how it ended, and its game takes no more moves.
    [[nodiscard]] virtual bool isOver() const { return false; }
};

/// What a battle reads of a game that can end by itself.
class IFoughtGame {
public:
    virtual ~IFoughtGame() = default;
    /// Won, or lost for good: no item can bring it back. A mini-game that has used up its own turns or time is not,
    /// since the battle may have yet to tell of that loss.
    [[nodiscard]] virtual bool isDecided() const = 0;
    /// What vanishes is a move's doing. Games that are no boards tell of their moves themselves.
    [[nodiscard]] virtual bool removesByMoves() const { return false; }
};

/// What a battle has left as its game is saved, and of what.
struct SavedLimit {
    int left = IBattle::kNoLimit;
    IBattle::Mode mode = IBattle::Mode::HitPoints;
    /// The turns that are over, and what they have brought. Not every game keeps them.
    int score = 0;
    int turns = 0;
};

} // namespace tessarine::viewer
