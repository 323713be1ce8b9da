/*
 * Makes the hidden-object classes known to the engine's factory, in one call with a Register line
 * for each class. A new class of these games needs its own line to be covered by the call.
 */
#include "viewer/games/hiddenobject/HiddenObjectGames.h"

#include "viewer/core/Engine.h"
#include "viewer/games/hiddenobject/hint/GHiddenHint.h"
#include "viewer/games/hiddenobject/list/GHiddenList.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"
#include "viewer/games/hiddenobject/tools/GActiveZoneManager.h"
#include "viewer/games/hiddenobject/tools/GInventory.h"
#include "viewer/games/hiddenobject/tools/GTool.h"

namespace tessarine::viewer {

void registerHiddenObjectGames(Engine& engine) {
    engine.factory.Register<GActiveZone>();
    engine.factory.Register<GActiveZoneManager>();
    engine.factory.Register<GHiddenHint>();
    engine.factory.Register<GHiddenList>();
    engine.factory.Register<GHiddenObject>();
    engine.factory.Register<GInventory>();
    engine.factory.Register<GTool>();
}

} // namespace tessarine::viewer
