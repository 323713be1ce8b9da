/*
 * Connects a program without a console to that of its starter, and sends text to a debugger.
 */
#include "common/desktop/Console.h"

#include "common/files/Paths.h"

#include <cstdio>
#include <cstdlib>
#include <windows.h>

namespace tessarine {

void useStartersConsole() {
    // Output that already has a handle, as when it is redirected, stays where it goes.
    if (!GetStdHandle(STD_OUTPUT_HANDLE) && AttachConsole(ATTACH_PARENT_PROCESS)) {
        std::freopen("CONOUT$", "w", stdout);
        std::freopen("CONOUT$", "w", stderr);
    }
    // Qt would send its warnings to a debugger.
    if (GetStdHandle(STD_ERROR_HANDLE))
        _putenv("QT_FORCE_STDERR_LOGGING=1");
}

void leaveStartersConsole() {
    FreeConsole();
}

void tellDebugger(const std::string& text) {
    OutputDebugStringW(pathFromUtf8(text).c_str());
}

} // namespace tessarine
