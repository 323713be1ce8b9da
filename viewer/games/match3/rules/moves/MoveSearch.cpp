/*
 * Searches the board for chains that count as a move, depth first from one starting cell after
 * another. `searchFrom` runs the loop: `isMove` judges the current chain, and `advance` turns it
 * into the next one by adding a cell or backtracking. The public searches renew an allowance of
 * work first, and a search that uses it up answers as if it had found a move. Trial swaps are made
 * on the real board and taken back before the next step.
 */
#include "viewer/games/match3/rules/moves/MoveSearch.h"

#include <algorithm>

namespace tessarine::viewer::match3 {
namespace {

constexpr int kBaseAllowance = 1'000'000;
constexpr int kAllowancePerCell = 50;
/// The sums that tokens can make are kept as the bits of one word.
constexpr int kLargestTrackedSum = 63;
constexpr int kLongestTrackedChain = 16;

} // namespace

// The limit lies ahead of the work done so far, so each search gets a full allowance: on 64 cells,
// 1,003,200 more.
void MoveSearch::renewAllowance() {
    m_workLimit = work() + kBaseAllowance + kAllowancePerCell * m_board.grid.size();
}

bool MoveSearch::isWorthStarting(int cell) const {
    // Zeros at the front of a sum can be left off, unless they give the chain its length, its kin or its removal.
    const ChainRules& chain = m_board.rules.chain;
    // For a sum of 10, the chain 0, 4, 6 is also found from the 4. A pair of 0 and 10 can be found
    // from the 10, which is why only a minimum above two matters here.
    return m_board.token(cell).number != 0 || m_board.rules.explodes(0) || chain.sum <= 0 || chain.minTokens > 2 ||
           chain.kinship == Kinship::TypeOrNumber || m_board.rules.remove;
}

bool MoveSearch::hasMoves() {
    renewAllowance();
    for (int cell = 0; cell < m_board.grid.size(); ++cell) {
        if (isWorthStarting(cell) && searchFrom(cell))
            return true;
    }
    return false;
}

// How far from a changed cell a chain may start and still be affected by it, or -1 where no useful
// bound exists. With pairs and a `minGroup` of 3 it is 2; with chains of up to three cells it is 2
// + 2 = 4.
int MoveSearch::radius() const {
    const Rules& rules = m_board.rules;
    const int longest = rules.chain.maxTokens;
    if (longest <= 0 || longest > Grid::kLongestSide || rules.minGroup > Grid::kLongestSide)
        return -1;
    const int groupRadius = rules.remove ? rules.minGroup - 1 : 0;
    // A pair is found from either cell, so the one in the group will do.
    return longest <= 2 ? std::max(groupRadius, longest - 1) : groupRadius + longest - 1;
}

bool MoveSearch::hasMovesNear(std::span<const int> changed) {
    const int steps = radius();
    if (steps < 0)
        return hasMoves();
    renewAllowance();
    m_tried.reset(m_board.grid);
    for (const int centre : changed) {
        m_near.clear();
        m_board.grid.collectNear(centre, steps, m_board.rules.chain.diagonal, m_near);
        m_work += std::ssize(m_near);
        for (const int cell : m_near) {
            // The areas around several changed cells can overlap, and `m_tried` makes sure that a
            // shared cell is searched once.
            if (m_tried.insert(cell) && isWorthStarting(cell) && searchFrom(cell))
                return true;
        }
    }
    return false;
}

bool MoveSearch::findMatchFrom(int cell) {
    renewAllowance();
    return searchFrom(cell);
}

// Counts the cells from which a move starts, not the different chains. All of them share one
// allowance; once it is used up, each remaining selectable cell counts as having a move.
int MoveSearch::countMoves() {
    renewAllowance();
    int count = 0;
    for (int cell = 0; cell < m_board.grid.size(); ++cell)
        count += searchFrom(cell) ? 1 : 0;
    return count;
}

bool MoveSearch::searchFrom(int cell) {
    ++m_work;
    m_board.token(cell).hasMove = false;
    if (!m_board.token(cell).exists() || !m_board.isSelectable(cell))
        return false;
    // `m_nextSlots` runs parallel to `m_chain` and holds, for each cell of it, the next neighbour
    // to try.
    m_chain.assign(1, cell);
    m_nextSlots.assign(1, 0);
    // The addends are collected around the starting cell, so those of the previous start no longer
    // apply.
    m_hasAddends = false;
    do {
        if (isMove()) {
            m_board.token(cell).hasMove = m_board.rules.remove;
            return true;
        }
        m_work += std::ssize(m_chain);
        if (work() > m_workLimit) {
            // An empty chain tells this result apart from a real move, which stays in `m_chain`.
            // The `hasMove` mark stays off too.
            m_chain.clear();
            return true;
        }
    } while (advance());
    return false;
}

bool MoveSearch::isMove() {
    const Rules& rules = m_board.rules;
    if (!isChainComplete(m_board, m_chain))
        return false;
    if (!rules.remove)
        return true;
    // A swap is judged by the board after it, so the tokens change places for the test. The second
    // reversal must run whatever the result, or the board would stay altered.
    if (rules.swap)
        reverseChain(m_board, m_chain);
    const bool removes = m_matcher.wouldRemove(m_chain);
    if (rules.swap)
        reverseChain(m_board, m_chain);
    return removes;
}

bool MoveSearch::advance() {
    const ChainRules& rules = m_board.rules.chain;
    // Only rules out longer chains from here. The current one has already been judged by `isMove`.
    bool isDeadEnd = std::ssize(m_chain) == rules.maxTokens || !canReachSum();
    while (!m_chain.empty()) {
        const std::span<const int> neighbours = m_board.grid.neighbours(m_chain.back(), rules.diagonal);
        while (!isDeadEnd && m_nextSlots.back() < neighbours.size()) {
            // The slot moves on before the cell is tried, so after backtracking the search resumes
            // with the next neighbour.
            const int cell = neighbours[m_nextSlots.back()++];
            if (cell != kNoCell && canAppend(m_board, m_chain, cell) == Extension::Accepted) {
                m_chain.push_back(cell);
                m_nextSlots.push_back(0);
                return true;
            }
        }
        m_chain.pop_back();
        m_nextSlots.pop_back();
        // The cell before was not a dead end, or nothing could have been added to it.
        isDeadEnd = false;
    }
    return false;
}

// Among zeros a chain can wander in countless ways. It goes on only while the tokens that its remaining steps can reach
// could make up the sum.
bool MoveSearch::canReachSum() {
    const ChainRules& rules = m_board.rules.chain;
    const int end = m_chain.back();
    // A positive number at the end is progress in itself, so the check is left to chains that end
    // on a zero or less. Sums or lengths beyond the tracked limits are not checked either.
    if (m_board.token(end).number > 0 || rules.sum <= 0 || rules.sum > kLargestTrackedSum || rules.maxTokens <= 0 ||
        rules.maxTokens > kLongestTrackedChain)
        return true;
    // Collected once per starting cell, at the first chain that needs them.
    if (!std::exchange(m_hasAddends, true)) {
        m_addends.clear();
        m_board.grid.collectNear(m_chain.front(), rules.maxTokens - 1, rules.diagonal, m_addends);
        std::erase_if(m_addends, [this](int cell) { return m_board.token(cell).number <= 0; });
    }

    const std::int64_t missing = rules.sum - chainSum(m_board, m_chain);
    const int steps = rules.maxTokens - static_cast<int>(m_chain.size());
    std::uint64_t sums = 1;
    int largest = 0;
    int nearest = steps;
    for (const int cell : m_addends) {
        const int number = m_board.token(cell).number;
        const int distance = m_board.grid.distance(end, cell, rules.diagonal);
        if (number <= missing && distance <= steps && std::ranges::find(m_chain, cell) == m_chain.end()) {
            // Bit n is set if some of the numbers add up to n. From 1, a 2 gives the bits 0 and 2,
            // and a 3 then adds 3 and 5, so a missing 5 can be made.
            sums |= sums << number;
            largest = std::max(largest, number);
            nearest = std::min(nearest, distance);
        }
    }
    // The nearest addend takes `nearest` steps, and each step after it can add at most `largest`.
    // With 4 steps left, a nearest distance of 3 and a largest number of 4, that is 2 * 4 = 8, too
    // little for a missing 9. The test may pass a hopeless chain, as it ignores the paths between
    // the addends. A negative remainder is ruled out first, since it cannot be used as a shift.
    return missing >= 0 && (sums >> missing & 1) != 0 && largest * (steps - nearest + 1) >= missing;
}

} // namespace tessarine::viewer::match3
