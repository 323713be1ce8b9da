#include "common/formats/masks/PictureMask.h"

namespace tessarine {

HitMask hitMaskOf(const QImage& picture, int border) {
    const QSize size = (picture.size() - 2 * QSize(border, border)).expandedTo({0, 0});
    const QImage visible = picture.convertToFormat(QImage::Format_ARGB32).copy(QRect({border, border}, size));
    return HitMask::fromPixels(size.width(), size.height(),
                               [&](int x, int y) { return qAlpha(visible.pixel(x, y)) != 0; });
}

} // namespace tessarine
