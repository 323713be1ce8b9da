#pragma once

#include "common/files/Result.h"

#include <QImage>
#include <QRect>

namespace tessarine::assets {

/// No graphics card takes a texture with a longer side.
inline constexpr int kLargestPictureSide = 16384;

/// Fails, in words for the user, on a file that is no picture or too large a one.
Result<QImage> loadPicture(const QString& path);
/// As `loadPicture`, and fails on a file whose end is missing, which would only leave a part of the picture grey.
Result<QImage> loadNewPicture(const QString& path);
/// Whether a game reads the file as it is. Its name proves nothing.
[[nodiscard]] bool isPngOrJpeg(const QString& path);
/// Whether its end is there, too.
[[nodiscard]] bool isWholePngOrJpeg(const QString& path);
/// In the format of the file name's suffix; empty when there is no such format.
[[nodiscard]] QByteArray encodePicture(const QImage& picture, const QString& fileName);
/// From the file's header; invalid when it is no picture.
[[nodiscard]] QSize pictureSize(const QString& path);
[[nodiscard]] bool isJpegName(const QString& fileName);
/// "image-png", "image-jpg" or "image".
[[nodiscard]] QString pictureIconName(const QString& fileName);

/// The smallest rectangle around the pixels that are not fully transparent; empty at (0, 0) when there are none.
[[nodiscard]] QRect opaqueBounds(const QImage& picture);
/// The picture inside a border that repeats its edge pixels, so that texture filtering finds no foreign colour.
[[nodiscard]] QImage withBorder(const QImage& picture, int border);

} // namespace tessarine::assets
