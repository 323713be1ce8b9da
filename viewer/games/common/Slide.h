#pragma once

#include "viewer/base/Math.h"

namespace tessarine::viewer {

/// A piece's straight way to another place of its board.
struct Slide {
    GVec2f target;
    /// Pixels a millisecond. A piece without a usable speed is there at once.
    float speed = 0;

    /// Moves `position` on, and tells whether it has arrived.
    bool advance(GVec2f& position, float dt) const {
        const GVec2f rest = target - position;
        const float distance = rest.length();
        const float step = speed * dt;
        const bool arrives = !(speed > 0) || !(step <= std::floor(distance));
        if (arrives)
            position = target;
        else if (distance > 0)
            position = position + rest * (step / distance);
        return arrives;
    }
};

} // namespace tessarine::viewer
