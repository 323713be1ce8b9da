#pragma once

#include "viewer/core/scene/GScreen.h"
#include "viewer/economy/economics/Economy.h"

namespace tessarine::viewer::economy {

/// The screen that shows the map; null when the game has none.
[[nodiscard]] GScreen* designedMap(const Economy& economy);
/// That, or else the screen where the last game was begun.
[[nodiscard]] GScreen* findMap(const Economy& economy);
/// Goes to the screen that shows the map. Tells whether another one is shown now.
bool returnToMap(Economy& economy);
/// Goes there, and opens the result window of a game that has ended.
void showResultLater(Economy& economy, GameRef game);
/// Whether it is on that way. A game may report its end once more until its screen is gone.
[[nodiscard]] bool isLeavingGame(const Economy& economy);

} // namespace tessarine::viewer::economy
