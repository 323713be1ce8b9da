#pragma once

#include "viewer/games/bubbles/rules/Board.h"
#include "viewer/games/bubbles/scene/GBSAnim.h"

namespace tessarine::viewer::bubbles {

/// What a shot has brought about.
struct ShotResult {
    int removed = 0;
    int groups = 0;
    /// A special bubble has dealt with it, so it is neither a hit nor a miss.
    bool intercepted = false;
    /// It was no bomb, and a hole, a thorn or a predator has taken it.
    bool swallowed = false;
    /// It has set gears rolling and still sits in its cell.
    bool movedGears = false;
    /// It was no bomb, and has stuck to no effect.
    bool missed = false;
    /// It has popped or raised a group of its colour.
    bool matched = false;
};

/// Applies a shot that has landed: sets off its bomb, wakes the special bubbles beside it or removes its group.
class LandingResolver {
public:
    LandingResolver(Board& board, Animations& animations, Scenery& scenery, ShotResult& result)
        : m_board(board), m_field(board.field), m_animations(animations), m_scenery(scenery), m_result(result) {}

    void resolve(const Landing& landing, EBomb bomb, int mineRadius);

private:
    void detonate(const Landing& landing, EBomb bomb, int mineRadius);
    void match(const Landing& landing, bool rainbow);
    /// Gives a rainbow without a group the colour of a neighbour, or hands it back.
    void settleRainbow(Cell cell);
    /// Each of these tells whether it has started an animation.
    bool meetTraps(Cell cell, bool withPredators);
    bool meetMachines(Cell cell);
    bool freeWoken();
    void count(int removed);

    Board& m_board;
    GBSField& m_field;
    Animations& m_animations;
    Scenery& m_scenery;
    ShotResult& m_result;
};

} // namespace tessarine::viewer::bubbles
