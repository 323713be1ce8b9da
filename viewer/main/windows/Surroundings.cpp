#include "viewer/main/Surroundings.h"

#include "common/desktop/OwnLibraries.h"
#include "viewer/platform/window/windows/WindowClass.h"

#include <cstdio>
#include <windows.h>

#include <SDL.h>

namespace tessarine::viewer {

void prepareSurroundings() {
    useOwnLibrariesOnly();
    SDL_RegisterApp(kWindowClass, 0, nullptr);
    // A program with a window has no console. One that was started from a console may write there.
    if (!GetStdHandle(STD_OUTPUT_HANDLE) && AttachConsole(ATTACH_PARENT_PROCESS)) {
        std::freopen("CONOUT$", "w", stdout);
        std::freopen("CONOUT$", "w", stderr);
    }
}

} // namespace tessarine::viewer
