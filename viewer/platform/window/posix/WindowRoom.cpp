#include "viewer/platform/window/WindowRoom.h"

namespace tessarine::viewer {

/// The window manager knows its room, and lets the user move any window.
void fitIntoRoom(SDL_Window*) {}

} // namespace tessarine::viewer
