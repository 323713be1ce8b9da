#include "viewer/app/SceneClasses.h"

#include "viewer/widgets/basic/BasicWidgets.h"
#include "viewer/widgets/table/TableWidgets.h"

namespace tessarine::viewer {

void registerSceneClasses(Engine& engine) {
    registerBasicWidgets(engine);
    registerTableWidgets(engine);
}

} // namespace tessarine::viewer
