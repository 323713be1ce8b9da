#include "common/ui/ForeignWindows.h"

#include <qt_windows.h>

namespace tessarine {

bool raiseWindowOfProcess(qint64 processId) {
    const auto visit = [](HWND window, LPARAM wanted) -> BOOL {
        DWORD owner = 0;
        GetWindowThreadProcessId(window, &owner);
        // Each program also has windows that nobody sees.
        if (owner != static_cast<DWORD>(wanted) || !IsWindowVisible(window))
            return TRUE;
        if (IsIconic(window))
            ShowWindow(window, SW_RESTORE);
        SetForegroundWindow(window);
        return FALSE;
    };
    return !EnumWindows(visit, static_cast<LPARAM>(processId));
}

} // namespace tessarine
