#pragma once

#include "viewer/games/match3/rules/dealing/Rearranging.h"

namespace tessarine::viewer::match3 {

/// A quarter turn of a board, phase by phase: the board turns, its tokens fall, and a new static row drops in.
class Rotation {
public:
    explicit Rotation(Board& board) : m_board(board) {}

    /// Takes the static tokens off.
    void begin(Turn turn);
    [[nodiscard]] bool isUnderWay() const { return m_phase != Phase::Idle; }
    [[nodiscard]] bool isTurning() const { return m_phase == Phase::Turning; }
    /// The angle that the board has after that many milliseconds; nothing once the turn is complete.
    [[nodiscard]] std::optional<float> angleAt(float elapsed) const;
    /// Ends the present phase. The tokens are to fall after each.
    void advance();

private:
    enum class Phase { Idle, Turning, Falling };

    Board& m_board;
    Phase m_phase = Phase::Idle;
    Turn m_turn = Turn::Left;
};

} // namespace tessarine::viewer::match3
