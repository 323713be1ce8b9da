#include "viewer/platform/window/LateWakeUps.h"

#include "viewer/base/SharedLibrary.h"

#include <X11/Xlib.h>
#include <X11/Xproto.h>

namespace tessarine::viewer {
namespace {

XErrorHandler otherErrors = nullptr;

int onError(Display* display, XErrorEvent* error) {
    const bool isLateWakeUp = error->request_code == X_SendEvent && error->error_code == BadWindow;
    return isLateWakeUp || !otherErrors ? 0 : otherErrors(display, error);
}

} // namespace

void forgiveLateWakeUps() {
    // The one that SDL uses. A desktop without X may have none.
    void* library = openSharedLibrary("libX11.so.6");
    if (void* setHandler = library ? findFunction(library, "XSetErrorHandler") : nullptr)
        otherErrors = reinterpret_cast<decltype(&XSetErrorHandler)>(setHandler)(&onError);
}

} // namespace tessarine::viewer
