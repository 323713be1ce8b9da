/*
 * Gives up this process's hold on the foreground, so that any other process may bring its window
 * to the front.
 */
#include "common/link/Foreground.h"

#include <windows.h>

namespace tessarine {

void letOthersComeToFront() {
    AllowSetForegroundWindow(ASFW_ANY);
}

} // namespace tessarine
