/*
 * Carries a quarter turn from phase to phase: begin strips the static tokens, the first advance
 * turns the grid and lets the tokens fall, and the second drops new static tokens in and returns
 * to idle.
 */
#include "viewer/games/match3/board/Rotation.h"

namespace tessarine::viewer::match3 {

void Rotation::begin(Turn turn) {
    removeStatics(m_board);
    m_turn = turn;
    m_phase = Phase::Turning;
}

std::optional<float> Rotation::angleAt(float elapsed) const {
    constexpr float kLengthMs = 500;
    constexpr float kQuarterTurn = 90;
    if (elapsed >= kLengthMs)
        return std::nullopt;
    // After 250 of the 500 ms this is 45 times the value of the turn.
    return static_cast<float>(m_turn) * elapsed * kQuarterTurn / kLengthMs;
}

void Rotation::advance() {
    if (isTurning())
        turnSquare(m_board.grid, m_turn);
    else
        dropInStatics(m_board);
    m_phase = isTurning() ? Phase::Falling : Phase::Idle;
}

} // namespace tessarine::viewer::match3
