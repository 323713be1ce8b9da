#pragma once

#include "viewer/games/match3/rules/dealing/NumberSource.h"
#include "viewer/games/match3/rules/moves/MoveSearch.h"

namespace tessarine::viewer::match3 {

/// Sets up a position to start from. Each operation gives up after a while on a board that cannot be made to fit.
class Mixer {
public:
    Mixer(Board& board, MoveSearch& search, NumberSource& numbers, Random& random);

    /// Exchanges a hundred pairs of tokens, which stay where they are on the screen.
    void exchangeAtRandom();
    /// Until no match lies ready.
    void redrawMatches();
    void exchangeMatches();
    /// Changes tokens toward that many moves. False when the board has them already, or nothing more can be done.
    bool mixUntilMoves(int fewest, int most);

private:
    template <typename Change>
    void breakMatches(Change&& change);
    void exchange(int a, int b);
    void redraw(int cell) { m_board.token(cell).number = m_numbers.draw(); }
    int addMoves(int moves, int fewest);
    void removeMoves(int moves, int most);
    [[nodiscard]] bool hasWorkLeft() const { return m_search.work() < m_workLimit; }

    Board& m_board;
    MoveSearch& m_search;
    NumberSource& m_numbers;
    Random& m_random;
    std::vector<int> m_cells;
    std::int64_t m_workLimit;
    std::int64_t m_cellsLookedAt = 0;
};

} // namespace tessarine::viewer::match3
