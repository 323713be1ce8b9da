/*
 * Registers the bubble games and the hint object with the engine's factory, which has to happen
 * before it can create them by type.
 */
#include "viewer/games/bubbles/BubbleGames.h"

#include "viewer/core/Engine.h"
#include "viewer/games/bubbles/first/GBSGame.h"
#include "viewer/games/bubbles/second/GBS2Game.h"
#include "viewer/games/bubbles/second/GBS2Hint.h"

namespace tessarine::viewer {

void registerBubbleGames(Engine& engine) {
    engine.factory.Register<bubbles::GBSGame>();
    engine.factory.Register<bubbles::GBS2Game>();
    engine.factory.Register<bubbles::GBS2Hint>();
}

} // namespace tessarine::viewer
