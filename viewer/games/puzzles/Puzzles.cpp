#include "viewer/games/puzzles/Puzzles.h"

#include "viewer/core/Engine.h"
#include "viewer/games/puzzles/isomap/GIsoMap.h"
#include "viewer/games/puzzles/isomap/GIsoMover.h"

namespace tessarine::viewer {

void registerPuzzles(Engine& engine) {
    engine.factory.Register<GIsoMap>();
    engine.factory.Register<GIsoMover>();
}

} // namespace tessarine::viewer
