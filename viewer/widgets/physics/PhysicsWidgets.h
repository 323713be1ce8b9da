/*
 * Declares the function that registers the physics widgets with an engine.
 */
#pragma once

namespace tessarine::viewer {

class Engine;

void registerPhysicsWidgets(Engine& engine);

} // namespace tessarine::viewer
