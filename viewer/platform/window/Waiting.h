#pragma once

#include <cstdint>

union SDL_Event;

namespace tessarine::viewer {

/// A steady count that stands still while the computer sleeps, or Windows lets the player move the window: that time is
/// none of the game's.
[[nodiscard]] std::int64_t millisecondsAwake();

/// Takes the next event, for which it waits that long. False when none has come; on Windows that may be sooner.
bool awaitEvent(SDL_Event& event, int milliseconds);

} // namespace tessarine::viewer
