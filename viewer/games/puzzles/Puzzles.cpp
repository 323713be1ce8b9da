#include "viewer/games/puzzles/Puzzles.h"

namespace tessarine::viewer {

void registerPuzzles(Engine&) {}

} // namespace tessarine::viewer
