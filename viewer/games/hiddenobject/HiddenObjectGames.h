/*
 * Declares the one call that registers the hidden-object classes with an engine.
 */
#pragma once

namespace tessarine::viewer {

class Engine;

void registerHiddenObjectGames(Engine& engine);

} // namespace tessarine::viewer
