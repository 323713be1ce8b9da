#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/common/CellGrid.h"

#include <optional>

namespace tessarine::viewer::jigsaw {

/// One rectangle of the picture.
struct Piece {
    GridPos home;
    /// 0 is upright.
    int step = 0;

    friend bool operator==(const Piece&, const Piece&) = default;
};

/// Which piece lies in which slot, and how it is turned.
class PuzzleBoard {
public:
    /// Solved, and of at least one slot. With a hole, that takes the place of the last piece.
    explicit PuzzleBoard(int cols = 1, int rows = 1, int rots = 0, bool hasHole = false);

    [[nodiscard]] int rots() const { return m_rots; }
    [[nodiscard]] bool hasHole() const { return m_hasHole; }
    [[nodiscard]] bool isHole(const Piece& piece) const { return m_hasHole && piece.home == lastSlot(); }
    [[nodiscard]] bool isHome(GridPos slot) const { return pieces[slot].home == slot; }
    /// Home and upright.
    [[nodiscard]] bool isPlaced(GridPos slot) const { return isHome(slot) && pieces[slot].step == 0; }
    [[nodiscard]] int placedCount() const;
    [[nodiscard]] bool isSolved() const { return placedCount() == pieces.count(); }
    /// Every piece is home, though it may have to be turned.
    [[nodiscard]] bool isInOrder() const;
    /// In degrees.
    [[nodiscard]] float angleOf(int step) const;
    [[nodiscard]] std::optional<GridPos> findEmptyNeighbour(GridPos slot) const;
    [[nodiscard]] std::optional<GridPos> pickMisplaced(Random& random) const;

    void swapCells(GridPos one, GridPos other) { std::swap(pieces[one], pieces[other]); }
    void rotateStep(GridPos slot);
    /// With a hole, only by moves that can be undone.
    void shuffle(Random& random);
    /// Never leaves a board solved whose pieces can turn.
    void shuffleRotations(Random& random);

    CellGrid<Piece> pieces;

private:
    [[nodiscard]] GridPos lastSlot() const { return {pieces.cols() - 1, pieces.rows() - 1}; }
    [[nodiscard]] GridPos randomSlot(Random& random) const;
    void walkHole(Random& random);

    int m_rots;
    bool m_hasHole;
};

} // namespace tessarine::viewer::jigsaw
