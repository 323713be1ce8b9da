/*
 * Keeps a board's rules, grid and token goal in step with each other. Laying out copies the goal
 * from the rules, so the rules have to be set first.
 */
#include "viewer/games/match3/rules/Board.h"

#include <algorithm>

namespace tessarine::viewer::match3 {

void Board::setRules(Rules chosen) {
    // Has to be compared before the move below. An equal goal keeps what was already collected.
    if (chosen.goals.tokens != rules.goals.tokens)
        tokensWanted = chosen.goals.tokens;
    rules = std::move(chosen);
}

void Board::layOut(Grid empty) {
    grid = std::move(empty);
    effects = {};
    tokensWanted = rules.goals.tokens;
}

bool Board::isUnsettled() const {
    return std::ranges::any_of(grid, [this](const Cell& cell) {
        // Without refills a hole stays empty, and must not keep the board waiting.
        return cell.token.exists() ? !cell.token.isAtRest() : rules.refills && cell.isHole();
    });
}

void Board::countRemoved(int number) {
    if (number >= 0 && number < std::ssize(tokensWanted) && tokensWanted[number] > 0)
        --tokensWanted[number];
}

void Board::restoreWanted(const std::vector<int>& goal, const std::vector<int>& wanted) {
    if (goal == rules.goals.tokens)
        tokensWanted = wanted;
}

void Board::placeStatics() {
    hasStaticRow = rules.hasStaticGoal();
    // The first cells by index are the top row.
    for (int cell = 0; cell < grid.columns() && hasStaticRow; ++cell)
        token(cell).number = rules.fixed;
}

} // namespace tessarine::viewer::match3
