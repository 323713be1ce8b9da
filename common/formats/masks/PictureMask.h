#pragma once

#include "common/formats/HitMask.h"

#include <QImage>

namespace tessarine {

/// What a picture's record shows of its file: all within the border, when the file lacks the recorded part.
[[nodiscard]] QRect visiblePart(QSize file, QRect recorded, int border);

/// What is not fully transparent of a picture, or of a part of it.
[[nodiscard]] HitMask hitMaskOf(const QImage& picture);
[[nodiscard]] HitMask hitMaskOf(const QImage& picture, QRect part);

} // namespace tessarine
