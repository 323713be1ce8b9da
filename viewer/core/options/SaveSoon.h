#pragma once

namespace tessarine::viewer {

class Engine;

/// For whatever the player has won: writes the options a moment later, with all that it has set off. Otherwise it
/// would be gone when the game is killed before the next screen.
void saveSoon(Engine& engine);
/// The same for a value that a script or a counter has set, but rarer, since some do so in every frame.
void saveScriptValue(Engine& engine);

} // namespace tessarine::viewer
