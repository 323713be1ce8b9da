#pragma once

#include "common/formats/HitMask.h"

#include <QImage>

namespace tessarine {

/// What is not fully transparent of a picture without its border.
[[nodiscard]] HitMask hitMaskOf(const QImage& picture, int border = 0);

} // namespace tessarine
