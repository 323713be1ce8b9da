#pragma once

namespace tessarine::viewer {

class Engine;

/// Registers every scene class and service that is not the core's own.
void registerSceneClasses(Engine& engine);

} // namespace tessarine::viewer
