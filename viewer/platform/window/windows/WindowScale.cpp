/*
 * Takes the scale from the screen's dots per inch, rounded down: 144 over 96 give 1, 192 give 2.
 */
#include "viewer/platform/window/WindowScale.h"

#include <algorithm>
#include <windows.h>

namespace tessarine::viewer {

int windowScale() {
    const HDC screen = GetDC(nullptr);
    const int dotsPerInch = GetDeviceCaps(screen, LOGPIXELSX);
    ReleaseDC(nullptr, screen);
    return std::max(dotsPerInch / USER_DEFAULT_SCREEN_DPI, 1);
}

} // namespace tessarine::viewer
