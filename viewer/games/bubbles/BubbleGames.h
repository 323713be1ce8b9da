/*
 * Declares the call that registers the bubble games with an engine.
 */
#pragma once

namespace tessarine::viewer {

class Engine;

void registerBubbleGames(Engine& engine);

} // namespace tessarine::viewer
