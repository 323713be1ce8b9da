/*
 * Holds the rules for chains of cells: which cell may join, when a chain is complete, and what it
 * does to the tokens. `extendChain` picks the end that grows and leaves the verdict to
 * `canAppend`, which a search can also call directly. A chain is only a list of cell indices, so
 * reversing or decrementing changes the board and leaves the list alone. Negative numbers count as
 * zero in sums.
 */
#include "viewer/games/match3/rules/moves/Chain.h"

#include "viewer/games/match3/rules/Points.h"

#include <algorithm>

namespace tessarine::viewer::match3 {
namespace {

bool contains(std::span<const int> cells, int cell) {
    return std::find(cells.begin(), cells.end(), cell) != cells.end();
}

// For most kinships a comparison with the first member will do. By type or number, the link may
// differ from step to step, so the cell needs a matching neighbour anywhere in the chain, not just
// at its end.
bool isAkin(const Board& board, const Chain& chain, int cell) {
    const ChainRules& rules = board.rules.chain;
    const auto matches = [&](int member) { return sameKind(rules.kinship, board.token(member), board.token(cell)); };
    if (rules.kinship != Kinship::TypeOrNumber)
        return matches(chain.front());
    return std::ranges::any_of(board.grid.neighbours(cell, rules.diagonal), [&](int neighbour) {
        return neighbour != kNoCell && matches(neighbour) && contains(chain, neighbour);
    });
}

// Equal numbers count as neither rising nor falling: 3, 3, 5 accepts a 6 but not a 4.
bool staysMonotonic(const Board& board, const Chain& chain, int cell) {
    bool rises = false;
    bool falls = false;
    for (std::size_t i = 0; i < chain.size(); ++i) {
        const int here = board.token(chain[i]).number;
        const int next = board.token(i + 1 < chain.size() ? chain[i + 1] : cell).number;
        rises |= next > here;
        falls |= next < here;
    }
    return !(rises && falls);
}

} // namespace

// The chain must not be empty, and the caller has to check that the cell lies beside its end. The
// sum is tested before the order of numbers, so a cell that fails both gives OverSum. For a sum of
// 10, a 5 after 4 and 3 makes 12 and is over.
Extension canAppend(const Board& board, const Chain& chain, int cell) {
    const ChainRules& rules = board.rules.chain;
    if ((rules.maxTokens > 0 && std::ssize(chain) >= rules.maxTokens) || !board.isSelectable(cell) ||
        contains(chain, cell) || !isAkin(board, chain, cell))
        return Extension::Refused;
    if (rules.sum > 0 && chainSum(board, chain) + std::max(board.token(cell).number, 0) > rules.sum)
        return Extension::OverSum;
    return !rules.monotonic || staysMonotonic(board, chain, cell) ? Extension::Accepted : Extension::Refused;
}

Extension extendChain(const Board& board, Chain& chain, int cell) {
    const auto isBeside = [&](int end) {
        return contains(board.grid.neighbours(end, board.rules.chain.diagonal), cell);
    };
    const bool besideFirst = isBeside(chain.front());
    const bool besideLast = isBeside(chain.back());
    if (!besideFirst && !besideLast)
        return Extension::Refused;
    // A cell beside both ends goes to the last one if the variant says so, else to the first.
    const bool atEnd = board.variant.growsAtLastEnd ? besideLast : !besideFirst;
    // Its numbers rise or fall toward the end that grows.
    const Extension answer = canAppend(board, atEnd ? chain : Chain(chain.rbegin(), chain.rend()), cell);
    if (answer == Extension::Accepted)
        chain.insert(atEnd ? chain.end() : chain.begin(), cell);
    return answer;
}

std::int64_t chainSum(const Board& board, const Chain& chain) {
    std::int64_t sum = 0;
    for (const int cell : chain)
        sum += std::max(board.token(cell).number, 0);
    return sum;
}

bool isChainComplete(const Board& board, const Chain& chain) {
    const ChainRules& rules = board.rules.chain;
    // One exploding token completes a chain, whatever its length or sum.
    if (std::ranges::any_of(chain, [&](int cell) { return board.rules.explodes(board.token(cell).number); }))
        return true;
    return std::ssize(chain) >= std::max(rules.minTokens, 1) && (rules.sum <= 0 || chainSum(board, chain) == rules.sum);
}

// Doing it twice restores the board, which MoveSearch relies on. The middle token of an odd chain
// stays put.
void reverseChain(Board& board, const Chain& chain) {
    for (std::size_t i = 0; i < chain.size() / 2; ++i)
        board.grid.exchangeTokens(chain[i], chain[chain.size() - 1 - i]);
}

int decrementChain(Board& board, const Chain& chain, int lowest) {
    int largest = 0;
    for (const int cell : chain) {
        Token& token = board.token(cell);
        if (!token.exists())
            continue;
        // Taken before the number is lowered, as the points go by the old values.
        largest = std::max(largest, token.number);
        if (board.variant.countsDown)
            board.countRemoved(token.number);
        // With a `lowest` of 1, a 1 vanishes and a 3 stays as a 2. A negative `lowest` acts as 0.
        if (--token.number < std::max(lowest, 0))
            token.vanish();
    }
    int points = chain.empty() ? 0 : 1;
    // Numbers 3, 2 and 3 give 3 * 3 * 3 = 27. Cells without a token still count toward the length.
    // Each product is formed in 64 bits and narrowed at once, so it cannot overflow on the way.
    for (std::size_t i = 0; i < chain.size(); ++i)
        points = saturated(std::int64_t{points} * largest);
    return points;
}

} // namespace tessarine::viewer::match3
