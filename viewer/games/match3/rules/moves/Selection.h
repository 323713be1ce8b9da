#pragma once

#include "viewer/games/match3/rules/moves/Chain.h"

namespace tessarine::viewer::match3 {

/// The chain that the player is building, and the press that builds it.
class Selection {
public:
    enum class Touch { Ignored, Started, Extended, Restarted, RestartedOverSum };

    explicit Selection(Board& board) : m_board(board) {}

    [[nodiscard]] const Chain& chain() const { return m_chain; }
    [[nodiscard]] bool isComplete() const { return isChainComplete(m_board, m_chain); }
    /// Whether every token of the chain is still there and at rest; a cascade may have taken one.
    [[nodiscard]] bool isIntact() const;
    /// Extends the chain, or begins a new one where it cannot. A drag that is right by itself counts whole, whatever
    /// former presses have left selected.
    Touch touch(int cell);
    /// Ends the chain, but for a single token that lies where the player has picked it.
    void renew();
    /// Ends the chain and gives it.
    Chain take();
    void clearMarks();

    [[nodiscard]] bool isPressed() const { return m_pressed; }
    void press(int cell);
    /// Tells whether the pointer has come onto another cell.
    bool hover(int cell) { return std::exchange(m_hovered, cell) != cell && cell != kNoCell; }
    /// Draws the pressed token toward the neighbour that is nearest to the pointer.
    void dragHead(GVec2f point);
    void release() { m_pressed = false; }
    /// Ends the press without a move: what it has drawn aside goes back to its cell.
    void letGo();

private:
    [[nodiscard]] bool canTouch(int cell) const { return m_board.isSelectable(cell) && m_board.token(cell).isAtRest(); }
    void shift(int cell, GVec2f offset);

    Board& m_board;
    Chain m_chain;
    /// What the present press makes by itself.
    Chain m_drag;
    /// With which the chain began.
    int m_firstSerial = 0;
    int m_firstNumber = kNoNumber;
    bool m_pressed = false;
    int m_hovered = kNoCell;
    int m_head = kNoCell;
    int m_target = kNoCell;
};

} // namespace tessarine::viewer::match3
