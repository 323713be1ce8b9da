/*
 * Keeps the numbers of a 2048 board and applies the rules, passing changes to the view and results
 * to the listener. A turn has two halves: move() changes the grid at once, and afterMove(), due
 * when the view has shown it, reports goals and adds a tile. The grid is therefore ahead of the
 * picture while tiles slide.
 */
#include "viewer/games/twentyfourtyeight/GTFEModel.h"

#include "viewer/base/Log.h"
#include "viewer/base/Math.h"
#include "viewer/games/common/RandomPicks.h"

#include <algorithm>

namespace tessarine::viewer::tfe {
namespace {

constexpr GridPos kNeighbours[] = {kStepLeft, kStepDown, kStepRight, kStepUp};

bool isEmpty(int value) {
    return value == 0;
}

} // namespace

void GTFEModel::put(GridPos at, int value) {
    // The old tile goes even when the value stays the same, so after an undo or a mix the tiles
    // all appear anew.
    m_view.deleteItem(at);
    m_grid[at] = value;
    if (!isEmpty(value))
        m_view.createItem(value, at);
}

void GTFEModel::spawnTile() {
    constexpr int kPercentOfLargeTiles = 10;
    const std::vector<GridPos> empty = m_grid.where(isEmpty);
    if (empty.empty())
        return;
    const GridPos at = pickRandom(empty, m_random);
    // Draws of 0 to 9 give a 4, the other ninety a 2.
    put(at, m_random.below(100) < kPercentOfLargeTiles ? kLargestNewTile : kLargestNewTile / 2);
}

void GTFEModel::aim(Goals goals) {
    for (const auto goal : {&Goals::score, &Goals::value}) {
        // Compares with the goal last given, not with what is left to reach. A goal of 2048 that
        // has been reached stays done while 2048 is passed again, and 4096 sets a new one.
        if (std::exchange(m_given.*goal, goals.*goal) != goals.*goal)
            m_goals.*goal = goals.*goal;
    }
}

void GTFEModel::createStartItems() {
    const bool wasStuck = isStuck();
    spawnTile();
    spawnTile();
    // On the smallest boards they may leave no move.
    if (!wasStuck && isStuck())
        m_listener.onLost();
}

GTFEModel::Move GTFEModel::move(GridPos step) {
    const Snapshot before{m_grid, m_score};
    std::vector<GridPos> tiles = m_grid.where(std::not_fn(isEmpty));
    // Those at the leading edge go first.
    if (step == kStepRight || step == kStepDown)
        std::ranges::reverse(tiles);
    CellGrid<char> merged(m_grid.cols(), m_grid.rows());
    Move move;
    for (const GridPos tile : tiles)
        moveTile(tile, step, merged, move);
    // A swipe that moves nothing keeps the earlier copy, so the undo still leads back to a
    // different board.
    if (move.anyMoved)
        m_undo = before;
    logGrid();
    return move;
}

void GTFEModel::moveTile(GridPos from, GridPos step, CellGrid<char>& merged, Move& move) {
    const int value = std::exchange(m_grid[from], 0);
    GridPos to = from;
    while (m_grid.contains(to + step) && isEmpty(m_grid[to + step]))
        to = to + step;
    // A cell that has merged takes no second tile in the same move: 2 2 4 0 swiped left becomes 4
    // 4 0 0, not 8 0 0 0.
    if (const GridPos next = to + step; m_grid.contains(next) && !merged[next] && m_grid[next] == value) {
        // Formed as a double, since doubling a large int could overflow.
        const int sum = m_grid[next] = truncateToInt(2.0 * value);
        merged[next] = true;
        move.anyMoved = true;
        move.largestMerge = std::max(move.largestMerge, sum);
        m_view.mergeItem(from, next, sum);
        m_score = truncateToInt(static_cast<double>(m_score) + sum);
        m_listener.onScore(m_score);
        return;
    }
    m_grid[to] = value;
    if (to != from) {
        move.anyMoved = move.anySlid = true;
        m_view.moveItem(from, to);
    }
}

void GTFEModel::afterMove() {
    m_listener.onTurnDone();
    for (const GridPos at : m_grid.positions()) {
        if (m_goals.value == m_grid[at]) {
            // Cleared before the report, so that a second cell with the same value does not report
            // it again.
            m_goals.value.reset();
            m_listener.onValueReached();
        }
        if (m_grid[at] > m_maxValue) {
            m_maxValue = m_grid[at];
            m_listener.onNewMax(m_maxValue, at);
        }
    }
    if (m_goals.score && m_score >= *m_goals.score) {
        m_goals.score.reset();
        m_listener.onScoreReached();
    }
    // The new tile comes after the goals and the maximum have been judged, and before the check
    // for a loss, which it may cause by filling the last gap.
    spawnTile();
    if (isStuck())
        m_listener.onLost();
}

bool GTFEModel::isStuck() const {
    return std::ranges::none_of(m_grid.positions(), [this](GridPos at) {
        return isEmpty(m_grid[at]) || std::ranges::any_of(kNeighbours, [&](GridPos step) {
                   return m_grid.contains(at + step) && m_grid[at + step] == m_grid[at];
               });
    });
}

void GTFEModel::skip() {
    // On a full board a skip adds no tile, so the copy from the last real change is kept.
    if (std::ranges::any_of(m_grid, isEmpty))
        m_undo = {m_grid, m_score};
    afterMove();
}

void GTFEModel::undo() {
    // A copy from before the first tiles is nothing to go back to.
    if (std::ranges::all_of(m_undo.grid, isEmpty))
        return;
    // The copy stays, so a second undo gives the same board. Reached goals and the largest value
    // are not taken back.
    for (const GridPos at : m_grid.positions())
        put(at, m_undo.grid[at]);
    m_score = m_undo.score;
    m_listener.onScore(m_score);
}

void GTFEModel::mix() {
    std::vector<int> values(m_grid.begin(), m_grid.end());
    mixAnew(values, m_random);
    for (int index = 0; index < m_grid.count(); ++index)
        put(m_grid.positionOf(index), values[index]);
    if (isStuck())
        bringEqualsTogether();
}

void GTFEModel::bringEqualsTogether() {
    const std::vector<GridPos> cells = m_grid.positions();
    for (const GridPos at : cells) {
        // Swaps a neighbour of the cell with the cell's twin, so the set of numbers stays the
        // same. In a single row, 2 4 8 2 becomes 2 2 8 4. Without a twin or a neighbour the cell
        // is passed over.
        const auto twin =
            std::ranges::find_if(cells, [&](GridPos other) { return other != at && m_grid[other] == m_grid[at]; });
        const auto step = std::ranges::find_if(kNeighbours, [&](GridPos each) { return m_grid.contains(at + each); });
        if (twin == cells.end() || step == std::end(kNeighbours))
            continue;
        const int displaced = m_grid[at + *step];
        put(at + *step, m_grid[at]);
        put(*twin, displaced);
    }
}

void GTFEModel::logGrid() const {
    if (!logEnabled())
        return;
    std::string text = "\n";
    for (int i = 0; i < m_grid.count(); ++i)
        text += formatText("%d %s", m_grid[m_grid.positionOf(i)], (i + 1) % m_grid.cols() == 0 ? "\n" : "");
    logMessage("%s", text.c_str());
}

} // namespace tessarine::viewer::tfe
