#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/bubbles/rules/field/GBSBubble.h"

#include <span>

namespace tessarine::viewer::bubbles {

/// A fixed number of free pieces, so that nothing is allocated while they fly.
template <std::size_t Size>
class Pool {
public:
    Pool() { reset(); }

    void reset() {
        m_slots.fill({.state = GBSBubble::State::FreeSlot});
        m_count = 0;
    }
    [[nodiscard]] int count() const { return m_count; }
    [[nodiscard]] std::span<const GBSBubble> slots() const { return m_slots; }

    /// A blank piece; null when all are in use.
    [[nodiscard]] GBSBubble* take() {
        if (m_count == Size)
            return nullptr;
        ++m_count;
        return &(*std::ranges::find(m_slots, GBSBubble::State::FreeSlot, &GBSBubble::state) = {});
    }
    /// Frees the pieces for which `livesOn` is false.
    template <typename Step>
    void update(Step&& livesOn) {
        for (GBSBubble& piece : m_slots) {
            if (piece.state != GBSBubble::State::FreeSlot && !livesOn(piece)) {
                piece.state = GBSBubble::State::FreeSlot;
                --m_count;
            }
        }
    }

private:
    std::array<GBSBubble, Size> m_slots;
    int m_count = 0;
};

/// The fragments of burst bubbles, the bubbles that fall and the fireworks after a game.
class Particles {
public:
    using GBSBurstPool = Pool<150>;
    using GBSFallPool = Pool<30>;

    Particles(Generation generation, const Geometry& geometry, Random& visual)
        : m_generation(generation), m_geometry(geometry), m_random(visual) {}

    void reset();
    void update();
    [[nodiscard]] const GBSBurstPool& bursts() const { return m_bursts; }
    [[nodiscard]] const GBSFallPool& falls() const { return m_falls; }

    // Each of these gives false when its pool is too full.

    /// One or two fragments, which grow and then split.
    bool burst(const GBSBubble& source);
    /// Lets a bubble fall in the state that it has.
    bool fall(const GBSBubble& source);
    /// A rocket toward some point of the field, where it turns into `sparks`.
    bool spark(GVec2f from);
    bool sparks(GVec2f from, float depth);

    /// One step of the fireworks, which are denser after a win.
    void celebrate(bool won);

private:
    [[nodiscard]] GBSBubble* takeFragment(const GBSBubble& source);
    void split(const GBSBubble& source);
    [[nodiscard]] bool advancePiece(GBSBubble& piece);
    [[nodiscard]] bool advanceFalling(GBSBubble& bubble);
    /// Gives the number of steps in which it grows to its full size.
    int ignite(GBSBubble& piece, GBSBubble::State state, int fullSize, int leastSteps);
    [[nodiscard]] GVec2f scatter();
    [[nodiscard]] GVec2f randomPoint(int range, bool downFirst);
    [[nodiscard]] bool isFirst() const { return m_generation == Generation::First; }

    Generation m_generation;
    const Geometry& m_geometry;
    Random& m_random;
    GBSBurstPool m_bursts;
    GBSFallPool m_falls;
};

} // namespace tessarine::viewer::bubbles
