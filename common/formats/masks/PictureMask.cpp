/*
 * Chooses which part of a picture file is shown, and makes a hit mask of the pixels with any
 * alpha.
 */
#include "common/formats/masks/PictureMask.h"

namespace tessarine {

QRect visiblePart(QSize file, QRect recorded, int border) {
    if (!recorded.isEmpty() && QRect({}, file).contains(recorded))
        return recorded;
    // A file of 100 by 60 with a border of 2 gives 96 by 56 at (2, 2).
    return {QPoint(border, border), (file - 2 * QSize(border, border)).expandedTo({0, 0})};
}

HitMask hitMaskOf(const QImage& picture) {
    return hitMaskOf(picture, picture.rect());
}

HitMask hitMaskOf(const QImage& picture, QRect part) {
    const QImage visible = picture.convertToFormat(QImage::Format_ARGB32).copy(part);
    return HitMask::fromPixels(part.width(), part.height(),
                               [&](int x, int y) { return qAlpha(visible.pixel(x, y)) != 0; });
}

} // namespace tessarine
