#pragma once

namespace tessarine::viewer {
class GObject;
}

namespace tessarine::viewer::bubbles {

struct GameRecord;

// The file "trackFile" in the user's folder, with the shots and the time of every game that a tester has played.
// Whatever goes wrong with it is logged, and no more.

/// Adds a game to those of the level "levelNum".
void saveTracking(const GObject& game, const GameRecord& record);
/// Lists the games of that level in the table "trackTable".
void showTracking(const GObject& game);

} // namespace tessarine::viewer::bubbles
