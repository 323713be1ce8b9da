#include "viewer/base/SharedLibrary.h"
#include "viewer/media/video/general/AvLibraries.h"

namespace tessarine::viewer {

/// One file, which ships beside the Viewer, has them all.
std::vector<void*> AvLibraries::openLibraries() {
    void* library = openSharedLibrary("ffmpeg.dll");
    return library ? std::vector{library} : std::vector<void*>();
}

} // namespace tessarine::viewer
