#pragma once

#include "viewer/games/jigsaw/PuzzleBoard.h"
#include "viewer/games/jigsaw/PuzzleGeometry.h"

namespace tessarine::viewer::jigsaw {

/// The states of a puzzle. Scripts know them by name.
enum class PuzzleState {
    Beg,
    Open,
    Start,
    Init,
    Mix,
    Scale,
    AwaitSource,
    Drag,
    AwaitTarget,
    Turn,
    FadeTurn,
    Return,
    Move,
    FadeMove,
    Check,
    AutoPlace,
    HintIn,
    HintHold,
    HintOut,
    Final,
    Close,
    End,
    Pause,
    Resume
};

/// A piece that takes part in the move in progress. On the board it stays in its slot until the move is over.
struct Lifted {
    GridPos slot;
    /// Where it is drawn, in the picture's pixels.
    GVec2f centre;
};

/// A board in play, with the move in progress.
struct PuzzlePlay {
    [[nodiscard]] Lifted lift(GridPos slot) const { return {slot, geometry.centreOf(slot)}; }
    void deselect() {
        source.reset();
        target.reset();
    }

    PuzzleBoard board;
    PuzzleGeometry geometry;
    std::optional<Lifted> source;
    std::optional<Lifted> target;
    /// From 0 to 1: how far the state's fade, turn or overlay has come.
    float progress = 0;
};

} // namespace tessarine::viewer::jigsaw
