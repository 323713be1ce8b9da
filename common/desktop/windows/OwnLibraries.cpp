/*
 * Takes the working folder out of the search for DLLs.
 */
#include "common/desktop/OwnLibraries.h"

#include <windows.h>

namespace tessarine {

void useOwnLibrariesOnly() {
    SetDllDirectoryW(L"");
}

} // namespace tessarine
