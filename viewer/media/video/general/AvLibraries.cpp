#include "viewer/media/video/general/AvLibraries.h"

#include "viewer/base/SharedLibrary.h"

namespace tessarine::viewer {

const AvLibraries* AvLibraries::get() {
    static const AvLibraries libraries;
    if (!libraries.m_complete)
        return nullptr;
    libraries.av_log_set_level(AV_LOG_QUIET);
    return &libraries;
}

void* AvLibraries::find(const char* name) {
    for (void* library : m_libraries) {
        if (void* function = findFunction(library, name))
            return function;
    }
    m_complete = false;
    return nullptr;
}

} // namespace tessarine::viewer
