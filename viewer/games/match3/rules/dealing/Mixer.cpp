/*
 * Turns a dealt board into a starting position: it shuffles tokens, breaks up matches that lie
 * ready, and brings the number of moves into a range. Changes made for the sake of moves are not
 * checked for new matches; only the two match breakers look for those.
 */
#include "viewer/games/match3/rules/dealing/Mixer.h"

#include "viewer/games/common/RandomPicks.h"

#include <algorithm>

namespace tessarine::viewer::match3 {
namespace {

constexpr int kExchanges = 100;
constexpr int kMostChanges = 1000;
constexpr int kMostRedrawsOfOneCell = 100;
constexpr int kSearchAllowance = 3'000'000;
constexpr int kMostCellsLookedAt = 500'000;

} // namespace

// The allowance is added to the work that the search has done so far, so it covers this mixer
// alone. The list of open cells is made once and does not follow later changes of kind.
Mixer::Mixer(Board& board, MoveSearch& search, NumberSource& numbers, Random& random)
    : m_board(board), m_search(search), m_numbers(numbers), m_random(random),
      m_cells(board.grid.where([](const Cell& cell) { return !cell.isBlocked(); })),
      m_workLimit(search.work() + kSearchAllowance) {}

// The second swap undoes the first for the positions, so each cell keeps its place on the screen
// and only the rest of the token changes.
void Mixer::exchange(int a, int b) {
    m_board.grid.exchangeTokens(a, b);
    std::swap(m_board.token(a).position, m_board.token(b).position);
}

void Mixer::exchangeAtRandom() {
    for (int i = 0; i < kExchanges && !m_cells.empty(); ++i) {
        const int first = pickRandom(m_cells, m_random);
        exchange(first, pickRandom(m_cells, m_random));
    }
}

template <typename Change>
void Mixer::breakMatches(Change&& change) {
    Matcher matcher(m_board);
    // The cells looked at add up over all calls. A board of 128 by 128 gets 31 rounds before that
    // limit ends it, while one of 64 cells reaches the thousand rounds first.
    for (int round = 0; round < kMostChanges && m_cellsLookedAt < kMostCellsLookedAt; ++round) {
        const std::vector<int> matched = matcher.matchedCells();
        if (matched.empty())
            return;
        std::ranges::for_each(matched, change);
        m_cellsLookedAt += m_board.grid.size();
    }
}

void Mixer::redrawMatches() {
    breakMatches([this](int cell) { redraw(cell); });
}

void Mixer::exchangeMatches() {
    breakMatches([this](int cell) { exchange(cell, pickRandom(m_cells, m_random)); });
}

bool Mixer::mixUntilMoves(int fewest, int most) {
    if (m_cells.empty() || !hasWorkLeft())
        return false;
    const int moves = m_search.countMoves();
    if (moves >= fewest && moves <= most)
        return false;
    // Adding comes first because it may overshoot, and its new count tells whether any have to go.
    // The result is true even if the range was missed, so the caller can try again until the work
    // runs out.
    removeMoves(addMoves(moves, fewest), most);
    return true;
}

int Mixer::addMoves(int moves, int fewest) {
    std::vector<int> idle;
    for (int change = 0; change < kMostChanges && moves < fewest && hasWorkLeft(); ++change) {
        idle.clear();
        // Tokens that already have a move are left alone, so that a redraw does not spoil them.
        std::ranges::copy_if(m_cells, std::back_inserter(idle),
                             [this](int cell) { return !m_board.token(cell).hasMove; });
        if (idle.empty())
            break;
        redraw(pickRandom(idle, m_random));
        moves = m_search.countMoves();
    }
    return moves;
}

void Mixer::removeMoves(int moves, int most) {
    for (int round = 0; round < kMostChanges && moves > most && hasWorkLeft(); ++round) {
        const int cell = pickRandom(m_cells, m_random);
        if (!m_board.token(cell).hasMove)
            continue;
        // A redraw sets only the number, so this ends early only when the search clears the mark.
        // The partner in the move found is redrawn too, as the cell alone may keep finding one.
        for (int i = 0; i < kMostRedrawsOfOneCell && m_board.token(cell).hasMove; ++i) {
            redraw(cell);
            if (m_search.findMatchFrom(cell) && m_search.move().size() > 1)
                redraw(m_search.move()[1]);
        }
        moves = m_search.countMoves();
    }
}

} // namespace tessarine::viewer::match3
