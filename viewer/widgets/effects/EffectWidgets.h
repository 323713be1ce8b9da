/*
 * Declares the registration of the effect widgets with a given engine.
 */
#pragma once

namespace tessarine::viewer {

class Engine;

void registerEffectWidgets(Engine& engine);

} // namespace tessarine::viewer
