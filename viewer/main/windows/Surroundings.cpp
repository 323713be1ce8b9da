/*
 * Gives SDL the window class name before SDL registers one of its own, between the library and
 * console setup.
 */
#include "viewer/main/Surroundings.h"

#include "common/desktop/Console.h"
#include "common/desktop/OwnLibraries.h"
#include "viewer/platform/window/windows/WindowClass.h"

#include <SDL.h>

namespace tessarine::viewer {

void prepareSurroundings() {
    useOwnLibrariesOnly();
    SDL_RegisterApp(kWindowClass, 0, nullptr);
    useStartersConsole();
}

} // namespace tessarine::viewer
