#pragma once

namespace tessarine::viewer::economy {

class Economy;

/// Raises the player's level if the experience is there, with its rewards and its window, and posts the score.
void checkLevelUP(Economy& economy);

} // namespace tessarine::viewer::economy
