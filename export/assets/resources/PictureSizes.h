#pragma once

// Growing single pictures. Nothing here touches shared state.

#include "common/files/Result.h"

#include <QImage>

namespace tessarine::exporting {

/// The picture with its edge pixels repeated `width` times on every side.
[[nodiscard]] QImage addBorder(const QImage& picture, int width);

/// Whether the platform's compressed format for this setting takes only square textures.
[[nodiscard]] bool needsSquareTextures(int platformTypeId, int quality, int optimization);

/// Grows the picture in that file to at least `size`, with zero pixels on the right and below.
Status extendPicture(const QString& path, QSize size);

/// Pads a PNG or JPEG file to sides that are powers of two. Other files, and unreadable ones, are left alone.
Status setImageSizePower2(const QString& path, bool square);

} // namespace tessarine::exporting
