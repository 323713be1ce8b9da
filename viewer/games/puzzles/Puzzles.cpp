/*
 * Makes the puzzle games known to an engine by registering their classes with its factory, which
 * does not know them from here before. The isometric map and its mover are registered as two
 * separate classes. No puzzle is created here.
 */
#include "viewer/games/puzzles/Puzzles.h"

#include "viewer/core/Engine.h"
#include "viewer/games/puzzles/digitz/GDigitz.h"
#include "viewer/games/puzzles/dragbox/GDragBox.h"
#include "viewer/games/puzzles/isomap/GIsoMap.h"
#include "viewer/games/puzzles/isomap/GIsoMover.h"
#include "viewer/games/puzzles/labyrinth/GLabyrinth.h"
#include "viewer/games/puzzles/patchwork/GPatchwork.h"
#include "viewer/games/puzzles/pipes/GPipes.h"

namespace tessarine::viewer {

void registerPuzzles(Engine& engine) {
    engine.factory.Register<GIsoMap>();
    engine.factory.Register<GIsoMover>();
    engine.factory.Register<digitz::GDigitz>();
    engine.factory.Register<dragbox::GDragBox>();
    engine.factory.Register<labyrinth::GLabyrinth>();
    engine.factory.Register<patchwork::GPatchwork>();
    engine.factory.Register<pipes::GPipes>();
}

} // namespace tessarine::viewer
