/*
 * Adds the scene classes of the economy, from collections and stores to tasks and wallets, to the
 * engine's factory in one call. Each registration hands over nothing but the type, so whatever the
 * factory learns about a class has to come from the class itself. A new scene class of this folder
 * needs its header and a line here.
 */
#include "viewer/economy/EconomyClasses.h"

#include "viewer/economy/collectables/GCollection.h"
#include "viewer/economy/economics/GECollection.h"
#include "viewer/economy/economics/GEconomics.h"
#include "viewer/economy/items/rows/GECraftItem.h"
#include "viewer/economy/items/rows/GEInventoryItem.h"
#include "viewer/economy/items/rows/GEStoreItem.h"
#include "viewer/economy/sales/GSalesManager.h"
#include "viewer/economy/sales/GSplitManager.h"
#include "viewer/economy/store/GErrorManager.h"
#include "viewer/economy/store/GStore.h"
#include "viewer/economy/store/GWallet.h"
#include "viewer/economy/tasks/GETaskItem.h"
#include "viewer/economy/tasks/GLNCustomLogbook.h"
#include "viewer/economy/tasks/GTaskOrganizer.h"

namespace tessarine::viewer {

void registerEconomyClasses(Engine& engine) {
    engine.factory.Register<GCollection>();
    engine.factory.Register<GECollection>();
    engine.factory.Register<GEconomics>();
    engine.factory.Register<GECraftItem>();
    engine.factory.Register<GEInventoryItem>();
    // No include above is named after this class, so its declaration arrives through one of the
    // others; keep that in mind when removing a header.
    engine.factory.Register<GEItems>();
    engine.factory.Register<GErrorManager>();
    engine.factory.Register<GEStoreItem>();
    engine.factory.Register<GETaskItem>();
    engine.factory.Register<GLNCustomLogbook>();
    engine.factory.Register<GSalesManager>();
    engine.factory.Register<GSplitManager>();
    engine.factory.Register<GStore>();
    engine.factory.Register<GTaskOrganizer>();
    engine.factory.Register<GWallet>();
}

} // namespace tessarine::viewer
