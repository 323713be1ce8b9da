#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/tapthebubble/BubbleSettings.h"

#include <optional>

namespace tessarine::viewer::tapbubble {

/// One bubble in flight. It points into the settings.
struct Bubble {
    const BubbleType* type;
    const BubbleSize* size;
    const BubbleBonus* bonus = nullptr;
    GVec2f position;
    /// Pixels a second.
    GVec2f velocity;
    /// Milliseconds, for the frame of its images.
    float age = 0;
    bool popped = false;

    [[nodiscard]] GVec2f halfSize() const { return type->halfSize * size->scale; }
    [[nodiscard]] bool isBomb() const { return bonus && bonus->blastRadius > 0; }
};

/// The bubbles of a game: how they are chosen, where they appear and how they drift.
class BubbleField {
public:
    enum class Place { Inside, AtEdge };

    BubbleField(const BubbleSettings& settings, Random& random) : m_settings(settings), m_random(random) {}

    /// Empties the field and favours another type.
    void reset();
    void spawnBubble(Place place = Place::Inside);
    /// Adds a bubble with a random bonus, if there are any. False when no size has the tag for those.
    [[nodiscard]] bool spawnBonus();
    /// Bubbles that drift out come back in at an edge.
    void advance(float dt);
    /// The index of the topmost bubble at a point.
    [[nodiscard]] std::optional<std::size_t> bubbleAt(GVec2f point) const;

    GVec2f size;
    /// In drawing order.
    std::vector<Bubble> bubbles;

private:
    [[nodiscard]] Bubble pickBubble();
    void placeBubble(Bubble& bubble, Place place);
    [[nodiscard]] float pickInside(float length, float half);
    [[nodiscard]] bool hasLeft(const Bubble& bubble) const;

    const BubbleSettings& m_settings;
    Random& m_random;
    const BubbleType* m_favoured = nullptr;
};

} // namespace tessarine::viewer::tapbubble
