#include "viewer/media/video/general/AvLibraries.h"

#include "common/formats/PictureLimits.h"
#include "viewer/base/SharedLibrary.h"

namespace tessarine::viewer {
namespace {

/// Some formats tell of their tracks only in the midst of the file, so that the first pictures are decoded whatever
/// their size. This is enough for the colours of the largest that a game can show.
constexpr std::size_t kMostBytesAtOnce = std::size_t{kMostPicturePixels} * 3;

} // namespace

const AvLibraries* AvLibraries::get() {
    static const AvLibraries libraries;
    if (!libraries.m_complete)
        return nullptr;
    libraries.av_log_set_level(AV_LOG_QUIET);
    libraries.av_max_alloc(kMostBytesAtOnce);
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
