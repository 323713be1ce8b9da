/*
 * Adds the physics joint, object and world classes to an engine's factory. A new physics widget
 * needs its own Register line here.
 */
#include "viewer/widgets/physics/PhysicsWidgets.h"

#include "viewer/core/Engine.h"
#include "viewer/widgets/physics/GPhysicsJoint.h"
#include "viewer/widgets/physics/GPhysicsObject.h"
#include "viewer/widgets/physics/GPhysicsWorld.h"

namespace tessarine::viewer {

void registerPhysicsWidgets(Engine& engine) {
    engine.factory.Register<GPhysicsJoint>();
    engine.factory.Register<GPhysicsObject>();
    engine.factory.Register<GPhysicsWorld>();
}

} // namespace tessarine::viewer
