#include "viewer/app/SceneClasses.h"

#include "viewer/widgets/basic/BasicWidgets.h"

namespace tessarine::viewer {

void registerSceneClasses(Engine& engine) {
    registerBasicWidgets(engine);
}

} // namespace tessarine::viewer
