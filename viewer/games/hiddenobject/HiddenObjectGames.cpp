#include "viewer/games/hiddenobject/HiddenObjectGames.h"

namespace tessarine::viewer {

void registerHiddenObjectGames(Engine&) {}

} // namespace tessarine::viewer
