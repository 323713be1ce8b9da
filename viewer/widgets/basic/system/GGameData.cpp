/*
 * Makes itself the engine's game data once loaded, and fills its packs from the "pack" groups of
 * its parameters.
 */
#include "viewer/widgets/basic/system/GGameData.h"

#include "viewer/core/Engine.h"

namespace tessarine::viewer {

void GGameData::onLoaded() {
    engine().singletons.gameData = this;
}

void GGameData::readParams() {
    m_packs.clear();
    for (const GDataPtr& pack : params().findGroup("pack"))
        m_packs.push_back({pack->getInt("pk_name", kNoId), pack->getStr("id_in"), pack->getInt("id_srv", kNoId)});
}

} // namespace tessarine::viewer
