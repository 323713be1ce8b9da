#pragma once

#include "viewer/games/puzzles/pipes/PipeBoard.h"

namespace tessarine::viewer::pipes {

/// Lays a way for each flow through places that were dealt at random, those from `firstDealt` on. A way takes the other
/// pieces as they are. False when there is none.
bool layWays(PipeBoard& board, std::size_t firstDealt, int kindCount, Random& random);

} // namespace tessarine::viewer::pipes
