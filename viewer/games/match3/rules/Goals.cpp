/*
 * Judges a game against its goals without changing the board. The counts can be had alone, and the
 * full check builds on them and adds the verdict. It asks the move search only once enough of the
 * board is cleared for the percentage goal.
 */
#include "viewer/games/match3/rules/Goals.h"

#include "viewer/games/match3/rules/moves/MoveSearch.h"

#include <algorithm>

namespace tessarine::viewer::match3 {
namespace {

template <typename Condition>
int countCells(const Board& board, Condition&& holds) {
    return static_cast<int>(std::ranges::count_if(board.grid, holds));
}

int clearedPercent(const Board& board) {
    // When numbers count down, a token that has reached 0 is as good as gone.
    const int lowestLeft = board.variant.countsDown ? 1 : 0;
    const int playable = countCells(board, [](const Cell& cell) { return !cell.isBlocked(); });
    const int left = countCells(board, [&](const Cell& cell) { return cell.token.number >= lowestLeft; });
    // Rounds down: 1 token left on 30 cells gives 2900 / 30 = 96.
    return playable > 0 ? (playable - left) * 100 / playable : 100;
}

bool isNumberGone(const Board& board, int number) {
    // A negative number means that there is no such goal.
    return number >= 0 && countCells(board, [number](const Cell& cell) { return cell.token.number == number; }) == 0;
}

bool areTokensCollected(const Board& board) {
    // The check for an empty list comes first, because an empty range has no maximum.
    return !board.tokensWanted.empty() && std::ranges::max(board.tokensWanted) <= 0;
}

} // namespace

bool needsClearing(const Cell& cell, const Rules& rules) {
    // Chocolate spreads over cells that the player has yet to clear. A brick has stood there from the start.
    const bool isWanted = !cell.isBlocked() || cell.kind == CellKind::Chocolate;
    return isWanted && (cell.layer < rules.layers || cell.kind == CellKind::Lock);
}

bool isWonForGood(const Board& board, int score) {
    const GoalRules& goals = board.rules.goals;
    // This goal also depends on the moves left, which falling tokens can still change.
    if (goals.clearPercent > 0)
        return false;
    const auto waits = [&](const Cell& cell) { return needsClearing(cell, board.rules); };
    return (goals.cells && std::ranges::none_of(board.grid, waits)) || areTokensCollected(board) ||
           (goals.score > 0 && score >= goals.score);
}

GoalReport countGoals(const Board& board) {
    const Rules& rules = board.rules;
    GoalReport report;
    if (rules.goals.cells)
        report.cellsLeft = countCells(board, [&](const Cell& cell) { return needsClearing(cell, rules); });
    // A count that was not taken differs from 0 too, so the statics are skipped only when the cell
    // goal is already met.
    if (report.cellsLeft != 0 && board.hasStaticRow && rules.hasStaticGoal()) {
        report.staticsLeft = countCells(board, [&](const Cell& cell) {
            // A static token has arrived in the bottom row: of 8 rows, 0 to 6 still count.
            return rules.isStatic(cell.token.number) && cell.row < board.grid.rows() - 1;
        });
    }
    return report;
}

GoalReport checkGoals(const Board& board, MoveSearch& search, int score) {
    const GoalRules& goals = board.rules.goals;
    // Enough is cleared, but the game goes on while there are moves. The other goals are not
    // looked at then, and the report has no counts.
    if (goals.clearPercent > 0 && clearedPercent(board) >= goals.clearPercent)
        return {.reached = !search.hasMoves()};

    GoalReport report = countGoals(board);
    // A missing count never equals 0, so a goal that is not set cannot win the game.
    report.reached = report.cellsLeft == 0 || report.staticsLeft == 0 || isNumberGone(board, goals.removeNumber) ||
                     areTokensCollected(board) || (goals.score > 0 && score >= goals.score);
    return report;
}

} // namespace tessarine::viewer::match3
