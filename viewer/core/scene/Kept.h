#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// In `init`: whether the object is kept between visits, and only reads what a script has set since. How the player has
/// left it, such as closed, is no matter of its parameters then.
[[nodiscard]] inline bool staysAsLeft(const GObject& object) {
    return !object.begins() && object.isFrozen() && !object.isGiven("state");
}

} // namespace tessarine::viewer
