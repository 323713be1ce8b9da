#include "viewer/economy/EconomyClasses.h"

#include "viewer/core/Engine.h"
#include "viewer/economy/economics/GEconomics.h"
#include "viewer/economy/sales/GSalesManager.h"
#include "viewer/economy/sales/GSplitManager.h"
#include "viewer/economy/tasks/GTaskOrganizer.h"

namespace tessarine::viewer {

void registerEconomyClasses(Engine& engine) {
    engine.factory.Register<GEconomics>();
    engine.factory.Register<GSalesManager>();
    engine.factory.Register<GSplitManager>();
    engine.factory.Register<GTaskOrganizer>();
}

} // namespace tessarine::viewer
