/*
 * Wraps dlopen and dlsym; RTLD_LOCAL keeps a library's symbols from resolving references in later
 * ones.
 */
#include "viewer/base/SharedLibrary.h"

#include <dlfcn.h>

namespace tessarine::viewer {

void* openSharedLibrary(const std::string& file) {
    return dlopen(file.c_str(), RTLD_LAZY | RTLD_LOCAL);
}

void* findFunction(void* library, const char* name) {
    return dlsym(library, name);
}

} // namespace tessarine::viewer
