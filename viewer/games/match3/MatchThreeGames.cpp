/*
 * Makes the five match-three games known to the engine's factory in a single call. Another game of
 * this kind needs its include and its own Register line here.
 */
#include "viewer/games/match3/MatchThreeGames.h"

#include "viewer/core/Engine.h"
#include "viewer/games/match3/battle/GMatchBattle.h"
#include "viewer/games/match3/collapse/GCollapse.h"
#include "viewer/games/match3/jewel/GBejewelled.h"
#include "viewer/games/match3/match/GMatch.h"
#include "viewer/games/match3/match10/GMatch10.h"

namespace tessarine::viewer {

void registerMatchThreeGames(Engine& engine) {
    engine.factory.Register<GBejewelled>();
    engine.factory.Register<GCollapse>();
    engine.factory.Register<GMatch>();
    engine.factory.Register<GMatch10>();
    engine.factory.Register<GMatchBattle>();
}

} // namespace tessarine::viewer
