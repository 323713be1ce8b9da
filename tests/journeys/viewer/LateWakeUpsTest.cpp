#include "tests/support/programs/Display.h"

#include "viewer/platform/window/LateWakeUps.h"

#include <X11/Xlib.h>

namespace tessarine::viewer {
namespace {

TEST(LateWakeUps, DoNotEndTheProgram) {
    const test::Display screen;
    forgiveLateWakeUps();
    ::Display* connection = XOpenDisplay(qPrintable(screen.name()));
    ASSERT_TRUE(connection);
    constexpr Window kGone = 12345;
    XEvent wakeUp{.type = ClientMessage};
    wakeUp.xclient.format = 8;
    XSendEvent(connection, kGone, False, NoEventMask, &wakeUp);
    // Xlib ends a program that has not said what else to do with an error.
    XCloseDisplay(connection);
}

} // namespace
} // namespace tessarine::viewer
