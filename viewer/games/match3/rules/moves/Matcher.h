#pragma once

#include "viewer/games/match3/rules/moves/Chain.h"

namespace tessarine::viewer::match3 {

/// Lists the cells that a chain would remove, and changes nothing. A cell may be listed more than once.
class Matcher {
public:
    explicit Matcher(const Board& board) : m_board(board) {}

    /// Whether each cell of a chain adds to one list, rather than making its own.
    [[nodiscard]] bool gathers() const;
    /// Adds what one cell of a chain brings. The lines of a cross are queued in `effects`, if given.
    void list(int cell, std::vector<int>& listed, EffectQueue* effects = nullptr);
    [[nodiscard]] bool wouldRemove(const Chain& chain);
    /// Every cell that a match on the board holds.
    [[nodiscard]] std::vector<int> matchedCells();
    /// The cells that it has looked at so far.
    [[nodiscard]] std::int64_t work() const { return m_work; }

private:
    [[nodiscard]] bool joins(const Token& start, int cell) const;
    /// Stops when the list has `enough` entries.
    void list(int cell, std::vector<int>& listed, EffectQueue* effects, std::size_t enough);
    void addGroup(int start, std::vector<int>& listed, std::size_t enough);
    void addLine(int start, int backward, int forward, std::vector<int>& listed);

    const Board& m_board;
    CellSet m_seen;
    std::vector<int> m_scratch;
    std::int64_t m_work = 0;
};

/// Adds the cells from a bomb to the edge in one direction, or to the first trap, and queues their effects.
void addRay(const Board& board, int from, int slot, std::vector<int>& listed, EffectQueue* effects,
            int number = kNoNumber);

} // namespace tessarine::viewer::match3
