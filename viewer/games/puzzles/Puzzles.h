/*
 * Declares the call that registers the puzzle games with an engine.
 */
#pragma once

namespace tessarine::viewer {

class Engine;

void registerPuzzles(Engine& engine);

} // namespace tessarine::viewer
