#pragma once

#include "viewer/games/match3/rules/moves/Matcher.h"

namespace tessarine::viewer::match3 {

/// Finds moves by trying every chain that the player could select.
///
/// Some rules allow more chains than can be tried. A search that runs out of its allowance takes it that there is a
/// move, so that no game is lost by it.
class MoveSearch {
public:
    explicit MoveSearch(Board& board) : m_board(board), m_matcher(board) {}

    [[nodiscard]] bool hasMoves();
    /// For a board that had no move before these cells changed.
    [[nodiscard]] bool hasMovesNear(std::span<const int> changed);
    [[nodiscard]] bool findMatchFrom(int cell);
    /// Whether this chain would act.
    [[nodiscard]] bool isMove(const Chain& chain) {
        m_chain = chain;
        return !chain.empty() && isMove();
    }
    /// The cells from which a move starts. Renews every token's `hasMove`.
    int countMoves();
    /// What the last search that succeeded found; empty when it only ran out of its allowance.
    [[nodiscard]] const Chain& move() const { return m_chain; }
    /// Grows with the time spent, for callers that search over and over.
    [[nodiscard]] std::int64_t work() const { return m_work + m_matcher.work(); }

private:
    void renewAllowance();
    /// How far from a changed cell a new move can start; -1 for anywhere.
    [[nodiscard]] int radius() const;
    [[nodiscard]] bool isWorthStarting(int cell) const;
    [[nodiscard]] bool searchFrom(int cell);
    [[nodiscard]] bool isMove();
    [[nodiscard]] bool advance();
    [[nodiscard]] bool canReachSum();

    Board& m_board;
    Matcher m_matcher;
    Chain m_chain;
    /// For each cell of the chain, the neighbour to try next.
    std::vector<std::size_t> m_nextSlots;
    /// The tokens above 0 that a chain from the present start can reach; gathered when first needed.
    std::vector<int> m_addends;
    bool m_hasAddends = false;
    std::vector<int> m_near;
    CellSet m_tried;
    std::int64_t m_work = 0;
    std::int64_t m_workLimit = 0;
};

} // namespace tessarine::viewer::match3
