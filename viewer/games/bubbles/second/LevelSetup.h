#pragma once

#include "viewer/games/bubbles/scene/Play.h"
#include "viewer/games/bubbles/storage/GBSLevel.h"

namespace tessarine::viewer::bubbles {

// What "bs2" does around it when a level has been read.

/// Tells the object "newbub" of the first special kind that the player has not met, and remembers them all as met.
void noticeNewKinds(GObject& game, const GBS2LevelData& level);
/// Makes the battle one of turns or of time, as the level asks. Without the booster the level loses its extra moves.
void setUpBattle(Play& play, GBS2LevelData& level);
/// The level's, but for those that the game's parameters replace for this one start.
[[nodiscard]] ColorWeights takeWeights(GObject& game, ColorWeights levelWeights);
/// A parameter that a booster sets for one start: tells whether it is 1, and then sets it to `spent`.
[[nodiscard]] bool takeBooster(GObject& game, const char* key, const char* spent);

} // namespace tessarine::viewer::bubbles
