/*
 * Runs two pools of loose pieces, one for fragments and fireworks and one for falling bubbles.
 * Each step moves a piece and then acts on its state; a callback that gives false frees the slot.
 * Fragments grow and split into shrinking ones, rockets turn into small sparks and those into
 * fragments, and falling bubbles may end in a burst as well. Because most of these changes take
 * new slots from the burst pool, the code either keeps room in reserve or lets a piece wait and
 * try again.
 */
#include "viewer/games/bubbles/rules/field/Particles.h"

namespace tessarine::viewer::bubbles {
namespace {

using State = GBSBubble::State;

/// Above these counts the burst pool takes no more, so that the pieces in it have room to split.
constexpr int kMostForBurst = 141;
// With 144 of 150 slots in use, six are left for the at most five pieces of `sparks`.
constexpr int kMostForSparks = 144;
constexpr float kFragmentGrowth = 0.25F;
constexpr float kFragmentSpeed = 0.75F;
constexpr int kRocketSteps = 40;
constexpr int kSparkSteps = 20;
constexpr int kStepsSpread = 20;
/// A bubble falls by this part of its size in a step, or by up to twice that.
constexpr int kFallDivisor = 5;

} // namespace

void Particles::reset() {
    m_bursts.reset();
    m_falls.reset();
}

// Each axis gets -0.75, 0 or 0.75 on its own, so a piece may also stay where it is.
GVec2f Particles::scatter() {
    const int across = 1 - m_random.below(3);
    const int down = 1 - m_random.below(3);
    return GVec2f{static_cast<float>(across), static_cast<float>(down)} * kFragmentSpeed;
}

// Both numbers are drawn before either is assigned, so `downFirst` only decides which axis gets
// the first one. The lower limit of 1 keeps the range from being empty on a tiny field.
GVec2f Particles::randomPoint(int range, bool downFirst) {
    const auto first = static_cast<float>(m_random.below(std::max(range, 1)));
    const auto second = static_cast<float>(m_random.below(std::max(range, 1)));
    return downFirst ? GVec2f{second, first} : GVec2f{first, second};
}

// Sets only what a fragment inherits; sizes, speed and state are left to the caller, who also has
// to expect null unless room was checked before.
GBSBubble* Particles::takeFragment(const GBSBubble& source) {
    GBSBubble* piece = m_bursts.take();
    if (piece) {
        piece->position = source.position;
        piece->depth = source.depth;
        piece->growth = kFragmentGrowth;
        piece->color = source.color;
        piece->kind = isFirst() ? BSFunc::Plain : source.kind;
        piece->bomb = source.bomb;
    }
    return piece;
}

bool Particles::burst(const GBSBubble& source) {
    if (m_bursts.count() > kMostForBurst)
        return false;
    for (int count = 1 + m_random.below(2); count > 0; --count) {
        // Needs no null check: at most 141 slots are in use before the loop, which takes two at
        // most. The source may lie in the same pool, but its slot is not free until its own step
        // has ended, so it is not overwritten.
        GBSBubble& piece = *takeFragment(source);
        piece.startSize = static_cast<float>(m_random.below(2) + m_geometry.radius / 4);
        piece.fullSize = static_cast<float>(m_random.below(2) + m_geometry.radius / 2);
        piece.velocity = scatter();
        piece.depthVelocity = static_cast<float>(1 + m_random.below(2));
        piece.setState(State::Growing);
    }
    return true;
}

// Unlike `burst`, this makes do with fewer pieces, or none, when the pool is full.
void Particles::split(const GBSBubble& source) {
    for (int count = 1 + m_random.below(2); count > 0; --count) {
        GBSBubble* piece = takeFragment(source);
        if (!piece)
            return;
        piece->startSize = static_cast<float>(m_geometry.minDrawn);
        // These pieces start at full size, since from here they only shrink.
        piece->size = piece->fullSize = static_cast<float>(m_random.below(2) + m_geometry.radius / 2);
        piece->velocity = scatter();
        piece->depthVelocity = static_cast<float>(1 + m_random.below(2)) * kFragmentSpeed;
        piece->setState(State::Shrinking);
    }
}

bool Particles::fall(const GBSBubble& source) {
    GBSBubble* bubble = m_falls.take();
    if (!bubble)
        return false;
    const int size = m_geometry.radius;
    bubble->init(m_geometry, source.color);
    bubble->kind = isFirst() ? BSFunc::Plain : source.kind;
    bubble->direction = source.direction;
    bubble->position = source.position;
    bubble->size = bubble->fullSize;
    // The divisions are whole: a radius of 11 gives 0 to 2 plus 2, so 2 to 4 pixels a step.
    bubble->velocity.y = static_cast<float>(m_random.below(size) / kFallDivisor + size / kFallDivisor);
    bubble->wait(source.state, m_random.below(std::max(size / 2, 1)) + size / 2);
    return true;
}

int Particles::ignite(GBSBubble& piece, State state, int fullSize, int leastSteps) {
    piece.init(m_geometry, 1 + m_random.below(highestColor(m_generation)));
    piece.fullSize = static_cast<float>(fullSize);
    const int steps = leastSteps + m_random.below(kStepsSpread);
    // Growth is spread over the drawn number of steps, and callers divide the distance by the same
    // number, so that a piece arrives about when it is fully grown.
    piece.growth = (piece.fullSize - piece.startSize) / static_cast<float>(steps);
    piece.setState(state);
    return steps;
}

bool Particles::spark(GVec2f from) {
    GBSBubble* piece = m_bursts.take();
    if (!piece)
        return false;
    const int radius = m_geometry.radius;
    const int steps = ignite(*piece, State::Spark, 2 * radius / 3, kRocketSteps);
    const GVec2f corner{static_cast<float>(m_geometry.left), static_cast<float>(m_geometry.top)};
    piece->position = from;
    piece->velocity = (corner + randomPoint(m_geometry.width(), isFirst()) - from) * (1.0F / steps);
    piece->depthVelocity = static_cast<float>((m_random.below(radius) + radius) / steps);
    return true;
}

bool Particles::sparks(GVec2f from, float depth) {
    if (m_bursts.count() > kMostForSparks)
        return false;
    const int quarter = m_geometry.quarterRadius();
    const auto reach = static_cast<float>(m_geometry.width() / 4);
    for (int count = 2 + m_random.below(4); count > 0; --count) {
        GBSBubble& piece = *m_bursts.take();
        const int steps = ignite(piece, State::SmallSpark, m_geometry.radius / 2, kSparkSteps);
        piece.position = from;
        piece.depth = depth;
        // Taking off a quarter of the width centres the spread on the origin: at a width of 203
        // the offsets run from -50 to 50, so sparks fly to all sides.
        piece.velocity = (randomPoint(m_geometry.width() / 2, isFirst()) - GVec2f{reach, reach}) * (1.0F / steps);
        piece.depthVelocity = static_cast<float>((m_random.below(quarter) + quarter) / steps);
    }
    return true;
}

void Particles::celebrate(bool won) {
    constexpr int kRocketChances = 3;
    constexpr int kSparksChances = 2;
    constexpr int kOutOfAfterWin = 100;
    constexpr int kOutOfAfterLoss = 300;
    const int outOf = won ? kOutOfAfterWin : kOutOfAfterLoss;
    // At 17 ms a step, 3 in 100 makes nearly two rockets a second after a win, and a third of that
    // after a loss. One that finds no slot is simply dropped.
    if (m_random.below(outOf) < kRocketChances)
        spark({m_geometry.centreX(), static_cast<float>(m_geometry.height() - 2 * m_geometry.radius - 1)});
    if (m_random.below(outOf) < kSparksChances) {
        const GVec2f corner{static_cast<float>(m_geometry.left), static_cast<float>(m_geometry.top)};
        sparks(corner + randomPoint(m_geometry.width(), !isFirst()), static_cast<float>(m_geometry.radius));
    }
}

void Particles::update() {
    // Fragments go first, so those released by a falling bubble make their first move in the next
    // step.
    m_bursts.update([this](GBSBubble& piece) { return advancePiece(piece); });
    m_falls.update([this](GBSBubble& bubble) { return advanceFalling(bubble); });
}

bool Particles::advancePiece(GBSBubble& piece) {
    piece.move(m_geometry.radius);
    switch (piece.state) {
    case State::Hidden:
        return false;
    case State::Shown:
        split(piece);
        return false;
    case State::Spark:
    case State::SmallSpark:
        piece.size = std::min(piece.size + piece.growth, piece.fullSize);
        // Without positive growth the full size might never be reached, so such a piece counts as
        // grown at once.
        if (piece.growth > 0 && piece.size < piece.fullSize)
            return true;
        // When the pool has no room the piece lives on, keeps moving and tries again in the next
        // step.
        return !(piece.state == State::Spark ? sparks(piece.position, piece.depth) : burst(piece));
    default:
        piece.update();
        return true;
    }
}

bool Particles::advanceFalling(GBSBubble& bubble) {
    bubble.move(m_geometry.radius);
    switch (bubble.state) {
    case State::Hidden:
        return false;
    case State::Splashing:
        // The delay is tested before it is lowered, so a delay of 0 still waits one step. Once it
        // has run out, the bubble stays until `burst` finds room.
        return bubble.delay-- >= 0 || !burst(bubble);
    case State::Fading:
        // Shrinking is left to the default branch, and the slot is freed once the bubble is
        // hidden.
        if (bubble.delay-- < 0)
            bubble.setState(State::Shrinking);
        return true;
    default:
        bubble.update();
        return true;
    }
}

} // namespace tessarine::viewer::bubbles
