#pragma once

#include "viewer/games/match3/rules/moves/Chain.h"

namespace tessarine::viewer::match3 {

/// The lengths of a board's phases, in milliseconds. An animation without one shows its result at once.
struct Timings {
    [[nodiscard]] static Timings read(const GData& params);

    float begin = 0;
    /// For the way of one cell.
    float slide = 200;
    float spin = 1000;
    /// Also the length of a birth.
    float shrink = 500;
    bool births = true;
};

/// Moves the tokens on by one tick. Each step tells whether anything is still under way.
class Animator {
public:
    explicit Animator(Board& board) : m_board(board) {}

    bool spin(const Chain& chain, float elapsed);
    bool slide(float dt);
    /// Empties the cell of a token that has shrunk away.
    bool shrink(float dt);
    /// Brings the newborn tokens down from the spawn line.
    bool bear(float dt);

    Timings timings;

private:
    [[nodiscard]] float fallFactor(const Cell& cell) const;
    bool slide(Cell& cell, float dt);

    Board& m_board;
};

} // namespace tessarine::viewer::match3
