/*
 * Fills, copies and converts pixel buffers. The two conversions take their bitmap by value and
 * hand it back as it is when there is nothing to do, so a caller that moves it in pays for no
 * copy.
 */
#include "viewer/media/images/Bitmap.h"

#include <algorithm>
#include <bit>

namespace tessarine::viewer {

// The bare height would be the unclamped parameter. The class declares data last, so rowBytes()
// finds the other members set.
Bitmap::Bitmap(int width, int height, int bytesPerPixel)
    : width(std::max(width, 0)), height(std::max(height, 0)), bytesPerPixel(bytesPerPixel),
      data(rowBytes() * this->height) {}

void Bitmap::paste(const Bitmap& source, int x, int y) {
    for (int row = 0; row < source.height; ++row)
        std::copy_n(source.pixel(0, row), source.rowBytes(), pixel(x, y + row));
}

// 300 gives 512, 256 stays, and 0 gives 1. The side must not be negative.
int powerOfTwoFrom(int side) {
    return static_cast<int>(std::bit_ceil(static_cast<unsigned>(side)));
}

Bitmap enlargedToPowerOfTwo(Bitmap bitmap) {
    const int width = powerOfTwoFrom(bitmap.width);
    const int height = powerOfTwoFrom(bitmap.height);
    if (width == bitmap.width && height == bitmap.height)
        return bitmap;
    Bitmap result(width, height, bitmap.bytesPerPixel);
    result.paste(bitmap, 0, 0);
    return result;
}

Bitmap convertedToRgba(Bitmap bitmap) {
    if (bitmap.bytesPerPixel == Bitmap::kRgba)
        return bitmap;
    Bitmap result(bitmap.width, bitmap.height);
    // With a step of 0 the one grey byte is read for all three channels.
    const int channelStep = bitmap.bytesPerPixel == Bitmap::kGrey ? 0 : 1;
    const std::uint8_t* from = bitmap.data.data();
    for (auto to = result.data.begin(); to != result.data.end(); from += bitmap.bytesPerPixel) {
        *to++ = from[0];
        *to++ = from[channelStep];
        *to++ = from[2 * channelStep];
        *to++ = 255;
    }
    return result;
}

} // namespace tessarine::viewer
