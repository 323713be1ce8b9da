/*
 * Applies a level that has been read to what surrounds the game: the notice of new bubble kinds,
 * the battle's limits and the colour weights. Parameters meant for one start are used up as they
 * are read, so asking again gives the level's own values. setUpBattle() also changes the level,
 * whose extra moves are 0 afterwards unless the booster was there.
 */
#include "viewer/games/bubbles/second/LevelSetup.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

namespace tessarine::viewer::bubbles {

void noticeNewKinds(GObject& game, const GBS2LevelData& level) {
    GOptions* options = game.engine().options();
    const std::string key = formatText("bs%d.funcs", game.id());
    std::vector<int> met = options ? options->getPlayerIntList(key) : std::vector<int>();
    // Pads a short or empty list with zeros, so that each kind has an entry to look up.
    met.resize(kKindCount);
    GObject* notice = game.getParamObject("newbub");
    std::string all;
    for (int kind = 0; kind < kKindCount; ++kind) {
        // The exchange empties notice, so only the lowest new kind is told, while the loop goes on
        // to mark the others.
        if (notice && level.kinds[kind] && met[kind] == 0)
            std::exchange(notice, nullptr)->setParamInt("newbub", kind);
        all += level.kinds[kind] || met[kind] != 0 ? "1," : "0,";
    }
    if (options)
        options->setPlayerStr(key, all);
}

bool takeBooster(GObject& game, const char* key, const char* spent) {
    const bool given = game.getParamInt(key) == 1;
    if (given)
        game.setParam(key, spent);
    return given;
}

void setUpBattle(Play& play, GBS2LevelData& level) {
    GObject* battle = play.battle.listener();
    // The booster is asked for last, so it is spent only when there is a battle with moves to add
    // to.
    if (!battle || level.moves <= 0 || !takeBooster(play.scenery.game(), "boostExtraMoves", "0"))
        level.extraMoves = 0;
    if (!battle)
        return;
    int turns = std::max(level.moves, 0);
    addTo(turns, level.extraMoves);
    // Turns win over time: 20 moves and 60 seconds give 20 turns without a time limit, while -1
    // moves and 90 seconds give a battle of 90 seconds.
    const int seconds = turns > 0 ? 0 : std::max(level.time, 0);
    const auto mode = turns > 0 ? IBattle::Mode::Turns : seconds > 0 ? IBattle::Mode::Time : IBattle::Mode::HitPoints;
    setForLevel(battle->params(), "mode", static_cast<int>(mode));
    limitBattle(battle, turns, seconds);
    play.scenery.post([battle = Handle(battle)] { battle && battle->init(); });
}

ColorWeights takeWeights(GObject& game, ColorWeights levelWeights) {
    constexpr float kUnset = 1000;
    const ColorWeights asked{readFloat(game.params(), "gunk", kUnset, -kUnset, kUnset),
                             game.getParamFloat("guna", kUnset)};
    consoleLog("\nGBS2Game::start() gunK = %.2f, gunA = %.2f", asked.gunK, asked.gunA);
    // The value 1000 stands for unset and is written back after use. Each weight is decided by
    // itself, so one may come from the parameters and the other from the level.
    const auto take = [&](const char* key, float value, float fallback) {
        if (value == kUnset)
            return fallback;
        game.setParam(key, "1000");
        return value;
    };
    return {take("gunk", asked.gunK, levelWeights.gunK), take("guna", asked.gunA, levelWeights.gunA)};
}

} // namespace tessarine::viewer::bubbles
