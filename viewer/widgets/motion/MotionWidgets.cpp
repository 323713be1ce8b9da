/*
 * Enters the five motion widget classes in the engine's factory, one call for each. A new class of
 * this group needs its own include and call here.
 */
#include "viewer/widgets/motion/MotionWidgets.h"

#include "viewer/core/Engine.h"
#include "viewer/widgets/motion/GEmitter.h"
#include "viewer/widgets/motion/GObject3D.h"
#include "viewer/widgets/motion/GRibbon.h"
#include "viewer/widgets/motion/flyer/GFlyer.h"
#include "viewer/widgets/motion/graph/GGraphProgress.h"

namespace tessarine::viewer {

void registerMotionWidgets(Engine& engine) {
    engine.factory.Register<GEmitter>();
    engine.factory.Register<GFlyer>();
    engine.factory.Register<GGraphProgress>();
    engine.factory.Register<GObject3D>();
    engine.factory.Register<GRibbon>();
}

} // namespace tessarine::viewer
