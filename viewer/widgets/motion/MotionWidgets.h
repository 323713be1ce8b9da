/*
 * Declares the one call that registers the motion widgets with an engine.
 */
#pragma once

namespace tessarine::viewer {

class Engine;

void registerMotionWidgets(Engine& engine);

} // namespace tessarine::viewer
