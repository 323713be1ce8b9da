#pragma once

#include "viewer/games/bubbles/rules/field/GBSField.h"

#include <functional>

namespace tessarine::viewer::bubbles {

/// Brings new bubbles into the field and takes rows out of it.
///
/// A move is planned, which sends the bubbles on their way, then slides for as many steps as a bubble's radius has
/// pixels, and is then finished, which puts them into their new cells.
class RowMoves {
public:
    /// Gives the colour of a new bubble, or 0 for none.
    using NewColor = std::function<int()>;

    explicit RowMoves(GBSField& field) : m_field(field) {}

    void reset();

    /// Every bubble that is not pinned goes down a row, around those that are.
    void planShiftDown();
    /// The column above each of these cells goes down into it. Cells of the top row are passed over.
    void planInsert(std::span<const Cell> pushes);
    /// The top row goes, and the others move up, past the bubbles that are held in their cells.
    void planShiftUp();

    [[nodiscard]] bool isPlanned() const { return m_isPlanned; }
    [[nodiscard]] bool isSliding() const { return m_stepsLeft > 0; }
    void slide();
    /// `newColor` fills the top cells that the move has freed.
    void finish(const NewColor& newColor);
    /// Gives up a move that is under way, unless it has taken the top row already.
    void cancel();

    /// Grows a bubble in every empty cell beside one to three loose ones. False when there is no such cell.
    bool growIntoGaps(const NewColor& newColor);

private:
    struct Move {
        Cell from;
        Cell to;
    };

    void begin();
    void addMove(Cell from, Cell to);
    void applyMoves(const NewColor& newColor);
    [[nodiscard]] std::vector<int> looseColorsAround(Cell cell) const;

    GBSField& m_field;
    bool m_isPlanned = false;
    /// In an order in which each finds its target vacated.
    std::vector<Move> m_moves;
    std::vector<Cell> m_newCells;
    int m_stepsLeft = 0;
    /// Alternates, so that the bubbles beside a pinned one do not all drift to one side.
    bool m_leftFirst = true;
};

} // namespace tessarine::viewer::bubbles
