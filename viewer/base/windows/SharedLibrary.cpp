#include "viewer/base/SharedLibrary.h"

#include <windows.h>

namespace tessarine::viewer {

void* openSharedLibrary(const std::string& file) {
    // Never from the working folder, which is a game's.
    return LoadLibraryExA(file.c_str(), nullptr, LOAD_LIBRARY_SEARCH_APPLICATION_DIR | LOAD_LIBRARY_SEARCH_SYSTEM32);
}

void* findFunction(void* library, const char* name) {
    return reinterpret_cast<void*>(GetProcAddress(static_cast<HMODULE>(library), name));
}

} // namespace tessarine::viewer
