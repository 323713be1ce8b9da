/*
 * Keeps track of which piece lies in which slot, and mixes them. The code here only swaps pieces
 * or turns them, so each keeps its home and none is lost or doubled. Whether the board is solved
 * is counted afresh from the pieces at each call. The two shuffles complement each other:
 * `shuffle` changes the slots alone, `shuffleRotations` the steps alone.
 */
#include "viewer/games/jigsaw/PuzzleBoard.h"

#include "viewer/base/Math.h"
#include "viewer/games/common/RandomPicks.h"

#include <algorithm>

namespace tessarine::viewer::jigsaw {
namespace {

constexpr int kShuffleSteps = 300;

} // namespace

PuzzleBoard::PuzzleBoard(int cols, int rows, int rots, bool hasHole)
    : pieces(std::max(cols, 1), std::max(rows, 1)), m_rots(rots), m_hasHole(hasHole) {
    for (const GridPos slot : pieces.positions())
        pieces[slot].home = slot;
}

int PuzzleBoard::placedCount() const {
    return static_cast<int>(std::ranges::count_if(pieces.positions(), [this](GridPos slot) { return isPlaced(slot); }));
}

bool PuzzleBoard::isInOrder() const {
    return std::ranges::all_of(pieces.positions(), [this](GridPos slot) { return isHome(slot); });
}

// A step of -1 works too: with four steps to a turn it gives -90, where `PuzzlePainter` lets a
// turn to step 0 begin.
float PuzzleBoard::angleOf(int step) const {
    return m_rots > 0 ? static_cast<float>(step) * kFullTurn / static_cast<float>(m_rots) : 0;
}

std::optional<GridPos> PuzzleBoard::findEmptyNeighbour(GridPos slot) const {
    for (const GridPos step : {kStepRight, kStepLeft, kStepUp, kStepDown}) {
        if (pieces.contains(slot + step) && isHole(pieces[slot + step]))
            return slot + step;
    }
    return std::nullopt;
}

std::optional<GridPos> PuzzleBoard::pickMisplaced(Random& random) const {
    std::vector<GridPos> slots = pieces.positions();
    // Only the slot counts here, so a piece that is home but turned is not picked.
    std::erase_if(slots, [this](GridPos slot) { return isHome(slot); });
    return slots.empty() ? std::nullopt : std::optional(pickRandom(slots, random));
}

void PuzzleBoard::rotateStep(GridPos slot) {
    if (m_rots > 0)
        pieces[slot].step = (pieces[slot].step + 1) % m_rots;
}

GridPos PuzzleBoard::randomSlot(Random& random) const {
    return {random.below(pieces.cols()), random.below(pieces.rows())};
}

void PuzzleBoard::walkHole(Random& random) {
    GridPos hole = lastSlot();
    // The walk sets out from the last slot, so the hole has to be there still.
    if (!isHole(pieces[hole]))
        return;
    for (int i = 0; i < kShuffleSteps; ++i) {
        const GridPos axis = random.below(2) == 0 ? kStepDown : kStepRight;
        // A step that would leave the board is skipped, but it uses up one of the rounds.
        if (const GridPos next = random.below(2) == 1 ? hole + axis : hole - axis; pieces.contains(next))
            swapCells(std::exchange(hole, next), next);
    }
    // On a short board the way often ends where it began.
    if (isSolved() && pieces.count() > 1)
        swapCells(hole, hole + (pieces.cols() > 1 ? kStepLeft : kStepUp));
}

void PuzzleBoard::shuffle(Random& random) {
    if (m_hasHole)
        return walkHole(random);
    for (int i = 0; i < kShuffleSteps; ++i) {
        const GridPos one = randomSlot(random);
        swapCells(one, randomSlot(random));
    }
    // Those that are still home change places two by two.
    std::optional<GridPos> waiting;
    // With pieces home in slots 0, 3 and 5, the first two change places, while the third finds no
    // partner and stays home.
    for (int i = 0; i < pieces.count(); ++i) {
        const GridPos slot = pieces.positionOf(i);
        if (isHome(slot) && waiting)
            swapCells(*std::exchange(waiting, std::nullopt), slot);
        else if (isHome(slot))
            waiting = slot;
    }
}

void PuzzleBoard::shuffleRotations(Random& random) {
    if (m_rots < 2)
        return;
    for (Piece& piece : pieces)
        piece.step = random.below(m_rots);
    // The random steps may all have come out as 0. One piece then goes to step 1, which is not
    // upright as there are at least two steps.
    if (isSolved())
        rotateStep(randomSlot(random));
}

} // namespace tessarine::viewer::jigsaw
