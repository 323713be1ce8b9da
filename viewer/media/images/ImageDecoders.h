#pragma once

#include "common/files/Result.h"
#include "viewer/media/images/Bitmap.h"

#include <string_view>

namespace tessarine::viewer {

/// A few kilobytes can stand for a picture of gigabytes. One beyond these is refused before any memory is taken for it.
struct PictureLimits {
    int longestSide = Bitmap::kMaxSide;
    /// What it takes as a texture, whose sides are powers of two.
    std::int64_t textureBytes = kMostTextureBytes;

    static constexpr std::int64_t kMostTextureBytes = std::int64_t{8192} * 8192 * Bitmap::kRgba;
};

/// Any kind of PNG, as 8-bit RGBA.
Result<Bitmap> decodePng(std::string_view bytes, const PictureLimits& limits = {});
/// A PNG whose grey values are the opacity of another image: one byte a pixel.
Result<Bitmap> decodeAlphaPlane(std::string_view bytes);
/// As RGB.
Result<Bitmap> decodeJpeg(std::string_view bytes, const PictureLimits& limits = {});
/// Either of these, whatever the file is called.
Result<Bitmap> decodePicture(std::string_view bytes, const PictureLimits& limits = {});
/// The DXT5 blocks of a PVR version 3 file, still compressed: one byte a pixel.
Result<Bitmap> readDxt5(std::string_view bytes);
/// The uncompressed RGBA of a PVR version 3 file.
Result<Bitmap> readPvr8888(std::string_view bytes);
/// An uncompressed, bottom-up, 24-bit BMP, as RGBA.
Result<Bitmap> decodeBmp(std::string_view bytes);

} // namespace tessarine::viewer
