#pragma once

struct SDL_Window;

namespace tessarine::viewer {

/// Makes a window small enough for what the taskbar leaves of the screen, its title bar included.
void fitIntoRoom(SDL_Window* window);

} // namespace tessarine::viewer
