#pragma once

#include "viewer/core/GObject.h"

#include <algorithm>

namespace tessarine::viewer {

/// In a game's `init`: whether it makes its board anew. That goes for a new visit, and when a script sets one of the
/// parameters that the board is made from. Any other leaves the game in play as it is.
[[nodiscard]] inline bool dealsAnew(const GObject& game, std::initializer_list<std::string_view> source) {
    return game.begins() || std::ranges::any_of(source, [&](std::string_view key) { return game.isGiven(key); });
}

} // namespace tessarine::viewer
