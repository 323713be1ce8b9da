#pragma once

#include "viewer/base/IGColor.h"
#include "viewer/media/images/Bitmap.h"

#include <string>

namespace tessarine::test {

/// Every pixel holds the first `bytesPerPixel` channels of the colour.
[[nodiscard]] viewer::Bitmap filledBitmap(int width, int height, viewer::IGColor color,
                                          int bytesPerPixel = viewer::Bitmap::kRgba);
/// Of an RGBA bitmap.
[[nodiscard]] viewer::IGColor colorAt(const viewer::Bitmap& bitmap, int x, int y);

[[nodiscard]] std::string encodePng(const viewer::Bitmap& bitmap);
/// Of an RGB bitmap; four bytes a pixel are the light that each printing ink leaves.
[[nodiscard]] std::string encodeJpeg(viewer::Bitmap bitmap);
/// A loud mono tone.
[[nodiscard]] std::string encodeWav(int milliseconds);

} // namespace tessarine::test
