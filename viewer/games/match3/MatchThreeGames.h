/*
 * Declares the one call that registers the match-three games.
 */
#pragma once

namespace tessarine::viewer {

class Engine;

void registerMatchThreeGames(Engine& engine);

} // namespace tessarine::viewer
