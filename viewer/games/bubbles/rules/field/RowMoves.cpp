/*
 * Plans how bubbles change cells, slides their mesh nodes there, and only then moves the bubbles
 * themselves. A plan fills `m_moves` and `m_newCells` and gives each moving node a velocity;
 * `slide` is then called until `m_stepsLeft` is 0, and `finish` copies the bubbles and fills the
 * freed cells. Until `finish`, the field still holds the bubbles under their old cells, apart from
 * those that `planShiftUp` removes at once. `growIntoGaps` works directly on the field, without a
 * plan.
 */
#include "viewer/games/bubbles/rules/field/RowMoves.h"

namespace tessarine::viewer::bubbles {
namespace {

using State = GBSBubble::State;

/// Hundredths of a step between two new cells.
constexpr int kAppearPace = 10;
constexpr int kGrowDelay = 10;
constexpr int kGrowSpeeds = 3;
constexpr std::size_t kMostNeighboursToGrow = 3;
/// Of a hundred bubbles that grow, so many take the colour of a neighbour.
constexpr int kInheritPercent = 75;

} // namespace

void RowMoves::reset() {
    m_isPlanned = false;
    m_stepsLeft = 0;
    m_leftFirst = true;
}

void RowMoves::begin() {
    m_isPlanned = true;
    m_moves.clear();
    m_newCells.clear();
    // Set before any `addMove`, which divides the distance by it so that a node arrives on the
    // last step. The nodes are stopped because `integrate` moves those without a move too.
    m_stepsLeft = m_field.geometry().radius;
    m_field.mesh().stop();
}

void RowMoves::addMove(Cell from, Cell to) {
    m_moves.push_back({from, to});
    m_field.mesh().send(from, to, m_stepsLeft);
}

void RowMoves::planShiftDown() {
    begin();
    m_field.shifting = true;
    const Geometry& geometry = m_field.geometry();
    std::vector<bool> taken(m_field.cells().size());
    const auto isFree = [&](Cell cell) { return geometry.contains(cell) && !taken[geometry.indexOf(cell)]; };
    // Unpinned bubbles of the last row do not block their cells, so the row above overwrites them.
    for (Cell last{geometry.rows - 1, 0}; last.column < geometry.columns; ++last.column)
        taken[geometry.indexOf(last)] = m_field.at(last).pin != 0;
    // Going upwards, each row knows which cells below are taken. If column 1 is pinned below a
    // shifted row of five and left goes first, 0 goes to 0, 1 to 2, 2 to 3, 3 to 4, and 4 finds
    // nothing free and stays. Empty cells move as well and so clear their targets.
    for (int row = geometry.rows - 2; row >= 0; --row) {
        for (int i = 0; i < geometry.columns; ++i) {
            const Cell from{row, m_leftFirst ? i : geometry.columns - 1 - i};
            Cell first{row + 1, from.isShifted() ? from.column : from.column - 1};
            Cell second{row + 1, first.column + 1};
            if (!m_leftFirst)
                std::swap(first, second);
            const bool stays = m_field.at(from).pin != 0 || (!isFree(first) && !isFree(second));
            const Cell to = stays ? from : (isFree(first) ? first : second);
            taken[geometry.indexOf(to)] = true;
            if (!stays)
                addMove(from, to);
        }
    }
    for (Cell cell; cell.column < geometry.columns; ++cell.column) {
        if (isFree(cell))
            m_newCells.push_back(cell);
    }
    m_leftFirst = !m_leftFirst;
}

void RowMoves::planInsert(std::span<const Cell> pushes) {
    begin();
    m_field.shifting = true;
    for (const Cell push : pushes) {
        const Cell aside{push.row - 1, push.column + (push.isShifted() ? 1 : -1)};
        if (!m_field.geometry().contains(push) || !m_field.geometry().contains(aside))
            continue;
        addMove(aside, push);
        // For an unshifted push at row 3, column 2, the moves are (2,1) to (3,2), (1,2) to (2,1)
        // and (0,2) to (1,2), and (0,2) becomes the new cell.
        for (int row = push.row - 2; row >= 0; --row)
            addMove({row, push.column}, m_moves.back().from);
        m_newCells.push_back(m_moves.back().from);
    }
}

void RowMoves::planShiftUp() {
    begin();
    const Geometry& geometry = m_field.geometry();
    for (int column = 0; column < geometry.columns; ++column) {
        std::optional<Cell> above;
        for (Cell cell{0, column}; cell.row < geometry.rows; ++cell.row) {
            // Held cells are skipped without changing `above`, so with row 1 held the bubble of
            // row 2 goes to row 0.
            if (m_field.at(cell).pin != 0 || m_field.at(cell).isTrap())
                continue;
            if (above)
                addMove(cell, *above);
            else
                m_field.remove(cell);
            // The first free cell of the column has already been removed here, at planning time,
            // which is why `cancel` cannot bring it back.
            above = cell;
        }
    }
}

void RowMoves::slide() {
    --m_stepsLeft;
    m_field.mesh().integrate();
    m_field.syncPositions();
}

void RowMoves::finish(const NewColor& newColor) {
    // First, so that the choice of new colours sees the bubbles in their cells.
    m_field.mesh().relax();
    m_field.syncPositions();
    applyMoves(newColor);
    m_isPlanned = false;
    m_stepsLeft = 0;
    m_field.shifting = false;
}

void RowMoves::cancel() {
    m_moves.clear();
    m_newCells.clear();
    // The empty function is never called, because the list of new cells has just been cleared.
    if (m_isPlanned)
        finish({});
}

void RowMoves::applyMoves(const NewColor& newColor) {
    for (const auto [from, to] : m_moves) {
        // Only what the last row held has not moved on.
        m_field.countJoker(m_field.at(to));
        if (m_field.at(from).color > 0) {
            m_field.copyBubble(m_field.at(to), m_field.at(from));
            m_field.at(to).setState(State::Shown);
        } else {
            // An empty source must clear its target, or the bubble that was there would remain.
            m_field.clear(to);
        }
        // The node keeps its nudge for the bubble that moves in.
        m_field.at(from) = {.position = m_field.at(from).position};
    }
    for (const Cell cell : m_newCells)
        m_field.at(cell).init(m_field.geometry(), newColor());
    // `newColor` may give 0, and such cells must not be set to appear.
    std::erase_if(m_newCells, [this](Cell cell) { return m_field.at(cell).isEmpty(); });
    m_field.setStateShuffled(State::WaitToAppear, kAppearPace, m_newCells);
}

std::vector<int> RowMoves::looseColorsAround(Cell cell) const {
    std::vector<int> colors;
    // Repeated colours are kept, so a colour that is there twice is twice as likely to be
    // inherited.
    for (const Cell each : m_field.geometry().around(cell)) {
        if (m_field.at(each).color > 0 && m_field.at(each).pin == 0)
            colors.push_back(m_field.at(each).color);
    }
    return colors;
}

bool RowMoves::growIntoGaps(const NewColor& newColor) {
    std::vector<Cell> gaps = m_field.collect(std::mem_fn(&GBSBubble::isEmpty));
    // The gaps are chosen before anything grows, so new bubbles do not open further gaps in the
    // same call.
    std::erase_if(gaps, [this](Cell cell) {
        const std::size_t neighbours = looseColorsAround(cell).size();
        return neighbours == 0 || neighbours > kMostNeighboursToGrow;
    });
    Dice& dice = m_field.dice();
    for (const Cell cell : gaps) {
        // Looked up again, so it includes bubbles grown earlier in this loop. It cannot be empty,
        // since each gap had a loose neighbour and only empty cells are changed.
        const std::vector<int> beside = looseColorsAround(cell);
        const int color = dice.logic.below(kPercent) < kInheritPercent
                              ? beside[dice.logic.below(static_cast<int>(beside.size()))]
                              : newColor();
        m_field.clear(cell);
        GBSBubble& bubble = m_field.at(cell);
        bubble.init(m_field.geometry(), color);
        bubble.wait(color > 0 ? State::WaitToAppear : State::Hidden, color > 0 ? kGrowDelay : 0);
        bubble.growth = static_cast<float>(1 + dice.visual.below(kGrowSpeeds));
    }
    return !gaps.empty();
}

} // namespace tessarine::viewer::bubbles
