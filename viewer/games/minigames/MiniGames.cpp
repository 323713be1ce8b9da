#include "viewer/games/minigames/MiniGames.h"

namespace tessarine::viewer {

void registerMiniGames(Engine&) {}

} // namespace tessarine::viewer
