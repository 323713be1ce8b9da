#include "viewer/games/bubbles/BubbleGames.h"

namespace tessarine::viewer {

void registerBubbleGames(Engine&) {}

} // namespace tessarine::viewer
