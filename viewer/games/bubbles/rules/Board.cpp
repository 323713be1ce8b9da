/*
 * Starts, resets and steps the engine-free half of a shooter, in which most parts hold references
 * to the field. A reset leaves the dice, the record and the goals as they are.
 */
#include "viewer/games/bubbles/rules/Board.h"

namespace tessarine::viewer::bubbles {

// Members are built in the order of their declaration: dice before field, field before gun, gun
// before bullet.
Board::Board(Generation generation, std::uint32_t seed, Random& random)
    : dice(seed), field(generation, dice), particles(generation, field.geometry(), dice.visual),
      bullet(field, gun.current, random), bombs(generation) {}

void Board::reset(const Geometry& geometry, const Physics& physics, const GunPlaces& places) {
    flight.cancel();
    bullet.stop();
    field.layout(geometry, physics);
    particles.reset();
    rows.reset();
    gun.reset(places);
    bombs = BombDraw(field.generation());
}

int Board::animate() {
    // Goes first, as bursting cells hand their fragments to the particles.
    const int bursts = field.update(particles);
    gun.update();
    particles.update();
    if (field.isSecond())
        cursor.pulse();
    return bursts;
}

ColorSet Board::presentColors() const {
    ColorSet colors = field.colors();
    if (field.rules.topNumber == 0)
        colors.add(gun.next.color);
    return colors;
}

} // namespace tessarine::viewer::bubbles
