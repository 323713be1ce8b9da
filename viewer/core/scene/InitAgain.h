#pragma once

#include "viewer/core/GObject.h"

#include <algorithm>

// What a class asks in `init`, which also runs when a script has set a parameter.

namespace tessarine::viewer {

/// Whether the object is kept between visits, and only reads what a script has set since. How the player has left it,
/// such as closed, is no matter of its parameters then.
[[nodiscard]] inline bool staysAsLeft(const GObject& object) {
    return !object.begins() && object.isFrozen() && !object.isGiven("state");
}

/// `GObject::isGiven` for any of these.
[[nodiscard]] inline bool isAnyGiven(const GObject& object, std::initializer_list<std::string_view> keys) {
    return std::ranges::any_of(keys, [&object](std::string_view key) { return object.isGiven(key); });
}

/// Whether the object begins anew: with a visit, and when a script sets one of these parameters, such as those that a
/// game's board is made from. Any other leaves what is in play as it is.
[[nodiscard]] inline bool beginsAnew(const GObject& object, std::initializer_list<std::string_view> keys) {
    return object.begins() || isAnyGiven(object, keys);
}

} // namespace tessarine::viewer
