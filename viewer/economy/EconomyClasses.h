/*
 * Declares the economy's one entry point, which takes the engine by reference.
 */
#pragma once

namespace tessarine::viewer {

class Engine;

void registerEconomyClasses(Engine& engine);

} // namespace tessarine::viewer
