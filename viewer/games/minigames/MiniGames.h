/*
 * Declares the call that registers the mini-games with an engine.
 */
#pragma once

namespace tessarine::viewer {

class Engine;

void registerMiniGames(Engine& engine);

} // namespace tessarine::viewer
