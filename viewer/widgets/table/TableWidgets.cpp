/*
 * Registers the game list and the plain table with the engine's factory, which can then create
 * objects of both.
 */
#include "viewer/widgets/table/TableWidgets.h"

#include "viewer/core/Engine.h"
#include "viewer/widgets/table/GTable.h"
#include "viewer/widgets/table/lists/GMoreGameList.h"

namespace tessarine::viewer {

void registerTableWidgets(Engine& engine) {
    engine.factory.Register<GMoreGameList>();
    engine.factory.Register<GTable>();
}

} // namespace tessarine::viewer
