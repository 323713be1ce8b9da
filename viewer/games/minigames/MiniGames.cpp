/*
 * Makes the mini-games known to an engine: their classes go to its factory, and the boards that
 * the jigsaw keeps go to its services. Call it before an object of one of these classes is to be
 * made through the factory.
 */
#include "viewer/games/minigames/MiniGames.h"

#include "viewer/core/Engine.h"
#include "viewer/games/gemslider/GGemSlider.h"
#include "viewer/games/jigsaw/GPuzzle.h"
#include "viewer/games/jigsaw/LeftBoards.h"
#include "viewer/games/memory/GMemory.h"
#include "viewer/games/tapthebubble/GTapTheBubble.h"
#include "viewer/games/twentyfourtyeight/TwentyFourtyEight.h"
#include "viewer/games/words/GWords.h"

namespace tessarine::viewer {

void registerMiniGames(Engine& engine) {
    engine.factory.Register<GGemSlider>();
    engine.factory.Register<GMemory>();
    engine.factory.Register<GPuzzle>();
    engine.factory.Register<GTapTheBubble>();
    engine.factory.Register<GWords>();
    engine.factory.Register<TwentyFourtyEight>();
    engine.services.registerService<jigsaw::LeftBoards>(engine);
}

} // namespace tessarine::viewer
