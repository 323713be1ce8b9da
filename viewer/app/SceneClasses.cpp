#include "viewer/app/SceneClasses.h"

#include "viewer/widgets/basic/BasicWidgets.h"
#include "viewer/widgets/effects/EffectWidgets.h"
#include "viewer/widgets/motion/MotionWidgets.h"
#include "viewer/widgets/physics/PhysicsWidgets.h"
#include "viewer/widgets/table/TableWidgets.h"
#include "viewer/widgets/video/VideoWidgets.h"

namespace tessarine::viewer {

void registerSceneClasses(Engine& engine) {
    registerBasicWidgets(engine);
    registerTableWidgets(engine);
    registerVideoWidgets(engine);
    registerEffectWidgets(engine);
    registerMotionWidgets(engine);
    registerPhysicsWidgets(engine);
}

} // namespace tessarine::viewer
