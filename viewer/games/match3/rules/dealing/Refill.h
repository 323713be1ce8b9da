#pragma once

#include "viewer/games/match3/rules/dealing/NumberSource.h"
#include "viewer/games/match3/rules/moves/MoveSearch.h"

namespace tessarine::viewer::match3 {

/// Gives every hole a new token above the board, and chooses their numbers so that a move exists where it can.
class Refill {
public:
    Refill(Board& board, MoveSearch& search, NumberSource& numbers, Random& random)
        : m_board(board), m_search(search), m_numbers(numbers), m_random(random) {}

    /// Gives the cells that it has filled.
    std::vector<int> fill(bool needsMove);
    /// Whether there are numbers to choose from. Else whatever is dealt matches.
    [[nodiscard]] bool hasChoice() const { return m_ordinary.size() > 1; }
    /// Gives those of them that would make a match at once another number, where one helps.
    void breakMatches(std::span<const int> filled);
    /// New tokens for those that lie in a match, so that none is left where the numbers allow that. False without any.
    bool replaceMatches();

private:
    using Cells = std::span<const int>;

    void raise(Cells holes);
    void breakOnce(Cells filled);
    void deal(Cells cells);
    void fillByCombination(Cells holes);
    void fillCellByCell(Cells holes);
    void fillByNeighbours(Cells holes);
    /// Tries each number in a cell, and leaves the first that makes a move.
    bool tryNumbers(int cell);
    /// Tries combinations for `open` in a random order, until one makes a move that involves a cell of `changed`.
    void tryCombinations(Cells open, Cells changed);
    [[nodiscard]] std::vector<int> numbersAround(int cell, int except) const;
    [[nodiscard]] bool hasWorkLeft() const { return m_search.work() < m_workLimit; }

    Board& m_board;
    MoveSearch& m_search;
    NumberSource& m_numbers;
    Random& m_random;
    std::vector<int> m_ordinary;
    std::int64_t m_workLimit = 0;
};

/// Turns that many tokens, chosen at random, into bombs or crosses of this number.
void scatterNumber(Board& board, int number, int count, Random& random);

} // namespace tessarine::viewer::match3
