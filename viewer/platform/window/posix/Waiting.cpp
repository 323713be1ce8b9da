/*
 * Leaves both the clock and the wait to SDL; a wait of 0 just polls.
 */
#include "viewer/platform/window/Waiting.h"

#include <SDL.h>

namespace tessarine::viewer {

std::int64_t millisecondsAwake() {
    return static_cast<std::int64_t>(SDL_GetTicks64());
}

bool awaitEvent(SDL_Event& event, int milliseconds) {
    return SDL_WaitEventTimeout(&event, milliseconds) != 0;
}

} // namespace tessarine::viewer
