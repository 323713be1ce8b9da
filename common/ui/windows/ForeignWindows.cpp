#include "common/ui/ForeignWindows.h"

#include <qt_windows.h>

namespace tessarine {

bool raiseWindowOfProcess(qint64 processId) {
    const auto visit = [](HWND window, LPARAM wanted) -> BOOL {
        DWORD owner = 0;
        GetWindowThreadProcessId(window, &owner);
        if (owner != static_cast<DWORD>(wanted))
            return TRUE;
        BringWindowToTop(window);
        return FALSE;
    };
    return !EnumWindows(visit, static_cast<LPARAM>(processId));
}

} // namespace tessarine
