#include "viewer/games/common/GameWiring.h"

namespace tessarine::viewer {

void setForLevel(GObject& battle, const std::string& key, int value) {
    GData& params = battle.params();
    const std::string ownKey = key + "_own";
    const std::string levelKey = key + "_level";
    // Whatever has been set since the last level is the battle's own.
    const bool isOfLevel = params.has(levelKey) && params.getStr(levelKey) == params.getStr(key);
    if (value <= 0 && !isOfLevel)
        return;
    if (!isOfLevel)
        params.setAttr(ownKey, params.getStr(key));
    battle.setParam(key, value > 0 ? std::to_string(value) : params.getStr(ownKey));
    params.setAttr(levelKey, value > 0 ? std::to_string(value) : "");
}

} // namespace tessarine::viewer
