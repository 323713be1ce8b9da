#include "viewer/games/match3/rules/UndoStack.h"

namespace tessarine::viewer::match3 {

void UndoStack::push(const Grid& grid, int score) {
    constexpr std::size_t kMostTokens = 1 << 19;
    Snapshot& snapshot = m_snapshots.emplace_back(Snapshot{.score = score});
    snapshot.tokens.reserve(grid.size());
    for (const Cell& cell : grid)
        snapshot.tokens.push_back(cell.token);
    if (m_snapshots.size() * grid.size() > kMostTokens)
        m_snapshots.pop_front();
}

std::optional<int> UndoStack::restore(Grid& grid) {
    if (m_snapshots.empty())
        return std::nullopt;
    const int score = m_snapshots.back().score;
    for (int cell = 0; cell < grid.size(); ++cell)
        grid[cell].token = m_snapshots.back().tokens[cell];
    m_snapshots.pop_back();
    return score;
}

void UndoStack::dropLast() {
    if (!m_snapshots.empty())
        m_snapshots.pop_back();
}

} // namespace tessarine::viewer::match3
