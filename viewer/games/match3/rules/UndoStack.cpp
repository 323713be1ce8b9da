/*
 * Keeps whole copies of the tokens, so taking a move back needs no knowledge of what the move did.
 */
#include "viewer/games/match3/rules/UndoStack.h"

namespace tessarine::viewer::match3 {

void UndoStack::push(const Board& board, int score) {
    constexpr std::size_t kMostTokens = 1 << 19;
    Snapshot& snapshot = m_snapshots.emplace_back(
        Snapshot{.goal = board.rules.goals.tokens, .wanted = board.tokensWanted, .score = score});
    snapshot.tokens.reserve(board.grid.size());
    for (const Cell& cell : board.grid)
        snapshot.tokens.push_back(cell.token);
    // On a board of 64 cells this keeps 8192 snapshots. A push adds one, so dropping one is
    // enough.
    if (m_snapshots.size() * board.grid.size() > kMostTokens)
        m_snapshots.pop_front();
}

std::optional<int> UndoStack::restore(Board& board) {
    if (m_snapshots.empty())
        return std::nullopt;
    // Moved out first, because pop_back destroys the entry.
    const Snapshot last = std::move(m_snapshots.back());
    m_snapshots.pop_back();
    // The grid must have the size it had at the push.
    for (int cell = 0; cell < board.grid.size(); ++cell)
        board.token(cell) = last.tokens[cell];
    board.restoreWanted(last.goal, last.wanted);
    return last.score;
}

void UndoStack::dropLast() {
    if (!m_snapshots.empty())
        m_snapshots.pop_back();
}

} // namespace tessarine::viewer::match3
