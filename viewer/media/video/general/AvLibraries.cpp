#include "viewer/media/video/general/AvLibraries.h"

#include <dlfcn.h>

namespace tessarine::viewer {

const AvLibraries* AvLibraries::get() {
    static const AvLibraries libraries;
    if (!libraries.m_complete)
        return nullptr;
    libraries.av_log_set_level(AV_LOG_QUIET);
    return &libraries;
}

std::vector<void*> AvLibraries::openLibraries() {
    std::vector<void*> libraries;
    // Exactly the versions whose headers were compiled against. They bring libavcodec and libavutil along.
    for (const char* name : {"libavformat.so." AV_STRINGIFY(LIBAVFORMAT_VERSION_MAJOR),
                             "libswresample.so." AV_STRINGIFY(LIBSWRESAMPLE_VERSION_MAJOR),
                             "libswscale.so." AV_STRINGIFY(LIBSWSCALE_VERSION_MAJOR)}) {
        if (void* library = dlopen(name, RTLD_LAZY | RTLD_LOCAL))
            libraries.push_back(library);
    }
    return libraries;
}

void* AvLibraries::find(const char* name) {
    for (void* library : m_libraries) {
        if (void* function = dlsym(library, name))
            return function;
    }
    m_complete = false;
    return nullptr;
}

} // namespace tessarine::viewer
