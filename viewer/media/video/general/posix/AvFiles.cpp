#include "viewer/base/SharedLibrary.h"
#include "viewer/media/video/general/AvLibraries.h"

namespace tessarine::viewer {

std::vector<void*> AvLibraries::openLibraries() {
    std::vector<void*> libraries;
    // Exactly the versions whose headers were compiled against. They bring libavcodec and libavutil along.
    for (const char* name : {"libavformat.so." AV_STRINGIFY(LIBAVFORMAT_VERSION_MAJOR),
                             "libswresample.so." AV_STRINGIFY(LIBSWRESAMPLE_VERSION_MAJOR),
                             "libswscale.so." AV_STRINGIFY(LIBSWSCALE_VERSION_MAJOR)}) {
        if (void* library = openSharedLibrary(name))
            libraries.push_back(library);
    }
    return libraries;
}

} // namespace tessarine::viewer
