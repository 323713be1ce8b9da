#pragma once

// Textures in the PVR 3 container: a header of 52 bytes, no metadata, one surface.

#include "common/files/Result.h"

#include <QImage>

namespace tessarine::encoders {

/// `format` is "BC3", "r8g8b8a8" or "r8"; the failure for any other says what to install.
Result<QByteArray> encodePvr(const QImage& picture, const QString& format);

/// The picture of an "r8g8b8a8" or "r8" file; null for anything else.
[[nodiscard]] QImage decodeUncompressedPvr(const QByteArray& file);

} // namespace tessarine::encoders
