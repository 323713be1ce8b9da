/*
 * Keeps one atomic count of the pixels of all open videos, which take() raises even when the sum
 * is too large, since the destructor subtracts the same m_pixels.
 */
#include "viewer/media/video/VideoRoom.h"

#include "common/formats/PictureLimits.h"

#include <atomic>

namespace tessarine::viewer {
namespace {

std::atomic<std::int64_t> pixelsInUse = 0;

} // namespace

VideoRoom::~VideoRoom() {
    pixelsInUse -= m_pixels;
}

bool VideoRoom::take(std::int64_t width, std::int64_t height) {
    if (width > kLongestPictureSide || height > kLongestPictureSide)
        return false;
    m_pixels = width * height;
    return (pixelsInUse += m_pixels) <= kMostPicturePixels;
}

} // namespace tessarine::viewer
