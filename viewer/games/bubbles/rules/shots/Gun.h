#pragma once

#include "viewer/games/bubbles/rules/Goals.h"

namespace tessarine::viewer::bubbles {

/// Where the bubble in the gun and those behind it are.
struct GunPlaces {
    GVec2f muzzle;
    /// From the gun down to the next bubble, when that has no place of its own.
    float drop = 0;
    /// With a place for the next bubble, each appears where it belongs and none rises.
    std::optional<GVec2f> next;
    GVec2f third;
};

/// The bubble that is shot next and the one or two that wait behind it.
class Gun {
public:
    explicit Gun(GBSField& field) : m_field(field) {}

    /// Empty, for a new game.
    void reset(const GunPlaces& places);
    /// Hides all three and forgets their bombs.
    void unload();

    [[nodiscard]] GVec2f muzzle() const { return m_places.muzzle; }
    /// It holds a bubble that has not been shot.
    [[nodiscard]] bool isLoaded() const { return m_loaded; }
    [[nodiscard]] bool isRising() const { return m_loaded && current.velocity.y != 0; }

    /// Each bubble moves up a place. The last keeps its colour until it is given another.
    void advance();
    /// A bomb that the rules hand out goes to the first waiting bubble without one.
    void offer(EBomb bomb);
    /// Shows the bubbles with the colours that they have now.
    void load();
    /// One step of the bubble's way up into the gun.
    void rise();
    void fire() { m_loaded = false; }
    /// One step of the bubbles' animations.
    void update();

    // What the player can ask for. These two give false when it makes no sense.

    /// Into the gun, whose bubble steps back, or into the next bubble while the gun is empty. A bomb that waits there
    /// steps back as well, and with no room for it there is none for another.
    bool give(EBomb bomb);
    bool swap();
    /// One of the field's colours becomes another, in the gun too.
    void mergeColors(Random& random, Goals& goals);

    /// It is also the first of the shots in flight.
    GBSBubble current;
    GBSBubble next;
    GBSBubble third;
    bool hasThird = false;

private:
    GBSField& m_field;
    GunPlaces m_places;
    bool m_loaded = false;
};

} // namespace tessarine::viewer::bubbles
