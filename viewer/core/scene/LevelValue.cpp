#include "viewer/core/scene/LevelValue.h"

namespace tessarine::viewer {

void setForLevel(GObject& game, const std::string& key, int value) {
    GData& params = game.params();
    const std::string ownKey = key + "_own";
    const std::string levelKey = key + "_level";
    // Whatever has been set since the last level is the game's own.
    const bool isOfLevel = params.has(levelKey) && params.getStr(levelKey) == params.getStr(key);
    if (value <= 0 && !isOfLevel)
        return;
    if (!isOfLevel)
        params.setAttr(ownKey, params.getStr(key));
    game.setParam(key, value > 0 ? std::to_string(value) : params.getStr(ownKey));
    params.setAttr(levelKey, value > 0 ? std::to_string(value) : "");
}

} // namespace tessarine::viewer
