/*
 * Declares the call that registers the video widgets with an engine.
 */
#pragma once

namespace tessarine::viewer {

class Engine;

void registerVideoWidgets(Engine& engine);

} // namespace tessarine::viewer
