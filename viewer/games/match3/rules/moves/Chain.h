#pragma once

#include "viewer/games/match3/rules/Board.h"

namespace tessarine::viewer::match3 {

/// Adjacent cells in order, as the player selects them or a search tries them.
using Chain = std::vector<int>;

enum class Extension { Accepted, OverSum, Refused };

/// Whether the rules allow a cell beside one of the ends to join a chain that they allow.
[[nodiscard]] Extension canAppend(const Board& board, const Chain& chain, int cell);
/// Adds a cell at the end that it lies beside, if it may join.
Extension extendChain(const Board& board, Chain& chain, int cell);
[[nodiscard]] std::int64_t chainSum(const Board& board, const Chain& chain);
[[nodiscard]] bool isChainComplete(const Board& board, const Chain& chain);
/// Exchanges the tokens end for end.
void reverseChain(Board& board, const Chain& chain);
/// Lowers each number by one and empties the cells where it falls below `lowest`. Gives the points: the largest number
/// to the power of the chain's length.
int decrementChain(Board& board, const Chain& chain, int lowest);

} // namespace tessarine::viewer::match3
