#include "viewer/games/match3/MatchThreeGames.h"

namespace tessarine::viewer {

void registerMatchThreeGames(Engine&) {}

} // namespace tessarine::viewer
