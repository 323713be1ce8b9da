#pragma once

#include "viewer/games/match3/rules/Grid.h"

namespace tessarine::viewer::match3 {

/// Lets tokens fall until none can. These three tell whether a token has changed its cell.
bool applyGravity(Grid& grid, bool closesUp = false);
/// Lets tokens slide to the right along their rows until none can.
bool slideRight(Grid& grid);
/// Moves each empty column one place to the left.
bool collapseStep(Grid& grid);

} // namespace tessarine::viewer::match3
