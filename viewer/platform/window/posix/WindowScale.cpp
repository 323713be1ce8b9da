/*
 * Keeps one pixel of the game to one of the window.
 */
#include "viewer/platform/window/WindowScale.h"

namespace tessarine::viewer {

int windowScale() {
    return 1;
}

} // namespace tessarine::viewer
