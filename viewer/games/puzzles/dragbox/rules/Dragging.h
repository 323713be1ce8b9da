#pragma once

#include "viewer/games/puzzles/dragbox/rules/Level.h"

namespace tessarine::viewer::dragbox {

/// Turns the pointer into the moves of a level. Points are pixels from the board's top left corner.
class Dragging {
public:
    explicit Dragging(Level& level) : m_level(level), m_board(level.board) {}

    void pressAt(GVec2f point);
    void dragAt(GVec2f point);
    void release();

    [[nodiscard]] GridPos cellAt(GVec2f point) const;
    /// Nowhere unless a box is held.
    [[nodiscard]] GridPos heldCell() const { return m_level.phase() == Phase::Pressed ? m_pressed : kNowhere; }

private:
    void pickExit(GridPos at);
    void dragCell(GVec2f drag);
    [[nodiscard]] bool admits(GridPos target) const;
    /// The partner, unless it is nowhere, slides the opposite way.
    void displace(GVec2f offset, GridPos partner);
    void makeMove(GridPos target);

    Level& m_level;
    Board& m_board;
    GridPos m_pressed = kNowhere;
    GridPos m_partner = kNowhere;
    GVec2f m_pressPixel;
    GVec2f m_lastPixel;
};

} // namespace tessarine::viewer::dragbox
