/*
 * Derives the video memory of an atlas from its sides and the bits that one pixel takes in its
 * format.
 */
#include "viewer/media/images/ImageRecords.h"

namespace tessarine::viewer {
namespace {

int bitsPerPixel(AtlasFormat format) {
    switch (format) {
    case AtlasFormat::Pvr:
    case AtlasFormat::Etc1:
        return 4;
    case AtlasFormat::Dxt5:
        return 8;
    case AtlasFormat::Etc1WithPngAlpha:
    case AtlasFormat::PvrWithPngAlpha:
    case AtlasFormat::PvrWithPvrAlpha:
    case AtlasFormat::Etc1WithPvrAlpha:
        return 12;
    default:
        return 32;
    }
}

} // namespace

std::int64_t Atlas::videoBytes() const {
    // Widened before multiplying, so large sides cannot overflow an int: 2048 x 2048 at 4 bits
    // gives 2097152 bytes.
    return std::int64_t{width} * height * bitsPerPixel(format) / 8;
}

} // namespace tessarine::viewer
