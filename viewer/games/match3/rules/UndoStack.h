#pragma once

#include "viewer/games/match3/rules/Board.h"

#include <deque>
#include <optional>

namespace tessarine::viewer::match3 {

/// The tokens of a board, what was left of its token goal, and its score, before each move. The oldest are forgotten
/// when there are very many.
class UndoStack {
public:
    void push(const Board& board, int score);
    /// Puts the last snapshot back and gives its score; nothing when there is none.
    std::optional<int> restore(Board& board);
    void dropLast();
    [[nodiscard]] bool empty() const { return m_snapshots.empty(); }
    void clear() { m_snapshots.clear(); }

private:
    struct Snapshot {
        std::vector<Token> tokens;
        std::vector<int> goal;
        std::vector<int> wanted;
        int score;
    };

    std::deque<Snapshot> m_snapshots;
};

} // namespace tessarine::viewer::match3
