#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/puzzles/dragbox/rules/GDragBoxCell.h"
#include "viewer/games/puzzles/dragbox/rules/GDragBoxParams.h"

namespace tessarine::viewer::dragbox {

/// A box on its way through a teleport.
struct Transit {
    /// The player must pick the cell where it comes out.
    bool awaitsPick = false;
    /// Where it waits; nowhere when it has fallen in.
    GridPos from = kNowhere;
    GridPos gate = kNowhere;
    Token traveller;
    /// What the teleport turns into.
    Token remainder;
};

/// The cells of a drag box and how they move: in, sideways, down, through teleports and away.
class Board : public CellGrid<GDragBoxCell> {
public:
    using Cell = GDragBoxCell;

    /// Its tokens wait to appear.
    Board(const CellGrid<Token>& tokens, const GDragBoxParams& params, GVec2f cellSize);

    void adopt(const GDragBoxParams& params, GVec2f cellSize);
    [[nodiscard]] GVec2f cellSize() const { return m_cellSize; }
    /// Outside the board, or taken by a token that does not fall.
    [[nodiscard]] bool isBlocked(GridPos at) const { return !contains(at) || !(*this)[at].givesWay(); }
    [[nodiscard]] bool isSettled(GridPos at) const;
    [[nodiscard]] bool isSettled() const;

    void beginAppearing(Random& random);
    void appearAtOnce();
    /// Falls gain speed by time, but advance by the frame.
    void updateCells(float dt);
    /// Exchanges the slots of the cells that have reached another.
    void applyShifts();
    /// Tells whether anything falls now.
    bool startFalls();

    void enterTeleport(GridPos from, GridPos gate);
    /// What the picked cell holds takes the place of the teleport, so that no token is lost or doubled.
    void leaveTeleport(GridPos picked);

    Transit transit;

private:
    void updateCell(GridPos at, float dt);
    void drop(Cell& cell, float seconds) const;
    void roll(Cell& cell, float seconds) const;
    void rollBack(Cell& cell, float seconds) const;
    void fall(GridPos at, float seconds);
    [[nodiscard]] bool isOpenTeleport(GridPos at) const;

    GVec2f m_cellSize;
    float m_speed = 0;
    float m_gravity = 0;
    float m_arrivalDelay = 0;
    bool m_dropsIn = false;
};

} // namespace tessarine::viewer::dragbox
