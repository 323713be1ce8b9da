#pragma once

#include "common/files/Result.h"
#include "viewer/media/images/Bitmap.h"

#include <string_view>

namespace tessarine::viewer {

/// Any kind of PNG, as 8-bit RGBA.
Result<Bitmap> decodePng(std::string_view bytes);
/// A PNG whose grey values are the opacity of another image: one byte a pixel.
Result<Bitmap> decodeAlphaPlane(std::string_view bytes);
/// As RGB.
Result<Bitmap> decodeJpeg(std::string_view bytes);
/// For pictures from outside: one with a longer side is refused before any memory is taken for it.
Result<Bitmap> decodePngUpTo(std::string_view bytes, int longestSide);
Result<Bitmap> decodeJpegUpTo(std::string_view bytes, int longestSide);
/// The DXT5 blocks of a PVR version 3 file, still compressed: one byte a pixel.
Result<Bitmap> readDxt5(std::string_view bytes);
/// The uncompressed RGBA of a PVR version 3 file.
Result<Bitmap> readPvr8888(std::string_view bytes);
/// An uncompressed, bottom-up, 24-bit BMP, as RGBA.
Result<Bitmap> decodeBmp(std::string_view bytes);

} // namespace tessarine::viewer
