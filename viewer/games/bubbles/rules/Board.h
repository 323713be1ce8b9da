#pragma once

#include "viewer/games/bubbles/rules/GameRecord.h"
#include "viewer/games/bubbles/rules/Goals.h"
#include "viewer/games/bubbles/rules/field/Particles.h"
#include "viewer/games/bubbles/rules/field/Removals.h"
#include "viewer/games/bubbles/rules/field/RowMoves.h"
#include "viewer/games/bubbles/rules/shots/BombDraw.h"
#include "viewer/games/bubbles/rules/shots/Bullet.h"
#include "viewer/games/bubbles/rules/shots/Flight.h"
#include "viewer/games/bubbles/rules/shots/GBSCursor.h"
#include "viewer/games/bubbles/rules/shots/Gun.h"

namespace tessarine::viewer::bubbles {

/// Everything of a shooter that moves or counts, and that needs no engine.
struct Board {
    /// `seed` starts the game's own dice; `random` is the engine's.
    Board(Generation generation, std::uint32_t seed, Random& random);

    /// An empty field, an empty gun and nothing in the air.
    void reset(const Geometry& geometry, const Physics& physics, const GunPlaces& places);
    /// One step of all animations. Gives the number of bursts that are to be heard.
    int animate();
    /// Those of the field and, unless the colours are numbers, that of the next bubble.
    [[nodiscard]] ColorSet presentColors() const;

    Dice dice;
    GameRecord record;
    Goals goals;
    GBSField field;
    Particles particles;
    Removals removals{field};
    RowMoves rows{field};
    Gun gun{field};
    Flight flight{field, particles, gun.current};
    Bullet bullet;
    GBSCursor cursor{field};
    BombDraw bombs;
    /// The cells at which "addrowt" pushes columns down after each new row. No rule of the games names any.
    std::vector<Cell> columnPushes;
};

} // namespace tessarine::viewer::bubbles
