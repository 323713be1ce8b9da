#pragma once

#include "viewer/games/match3/rules/Grid.h"

#include <deque>
#include <optional>

namespace tessarine::viewer::match3 {

/// The tokens of a board, and its score, before each move. The oldest are forgotten when there are very many.
class UndoStack {
public:
    void push(const Grid& grid, int score);
    /// Puts the last snapshot back and gives its score; nothing when there is none.
    std::optional<int> restore(Grid& grid);
    void dropLast();
    [[nodiscard]] bool empty() const { return m_snapshots.empty(); }
    void clear() { m_snapshots.clear(); }

private:
    struct Snapshot {
        std::vector<Token> tokens;
        int score;
    };

    std::deque<Snapshot> m_snapshots;
};

} // namespace tessarine::viewer::match3
