/*
 * Makes new images from old ones and tells, by a matrix, where the old points went. Rotating and
 * scaling share transformed(), while cropping and trimming cut out a rectangle and shift by its
 * corner. Trimming takes an earlier outcome and extends its matrix, so that one matrix covers both
 * steps.
 */
#include "assetcomposer/views/editor/document/ImageOperations.h"

#include "assetcomposer/base/resources/Pictures.h"

namespace tessarine::assets {

namespace {

// QImage::transformed moves the result to start at (0, 0), and trueMatrix includes that shift:
// turning a 100 by 50 image by 90 degrees takes its origin to (50, 0).
MovedImage transformed(const QImage& image, const QTransform& transform) {
    return {image.transformed(transform, Qt::FastTransformation).convertToFormat(QImage::Format_ARGB32),
            QImage::trueMatrix(transform, image.width(), image.height())};
}

void keepFromTrim(QImage& image, QPoint pixel) {
    if (qAlpha(image.pixel(pixel)) == 0)
        image.setPixel(pixel, qRgba(0, 0, 0, 1));
}

} // namespace

QImage stripBorder(const QImage& image, int border) {
    if (border <= 0)
        return image;
    // A side of 10 allows a border of 4, which leaves 2 pixels; 5 would leave none.
    if (border > (std::min(image.width(), image.height()) - 1) / 2)
        return {};
    return image.copy(image.rect().adjusted(border, border, -border, -border));
}

MovedImage trimTransparentBorder(const MovedImage& source) {
    const QRect bounds = opaqueBounds(source.image);
    if (bounds.isEmpty())
        return {{}, source.mapping};
    return {source.image.copy(bounds), source.mapping * QTransform::fromTranslate(-bounds.x(), -bounds.y())};
}

MovedImage cropToPolygon(const QImage& image, const QPolygonF& outline, bool cropAlpha) {
    const QRect box = outline.boundingRect().toRect();
    if (box.isEmpty())
        return {};
    // QImage::copy fills what lies outside the picture with transparent pixels, so the outline may
    // reach beyond it.
    MovedImage result{image.copy(box), QTransform::fromTranslate(-box.x(), -box.y())};
    if (result.image.isNull())
        return result;

    for (int y = 0; y < box.height(); ++y) {
        auto* row = reinterpret_cast<QRgb*>(result.image.scanLine(y));
        for (int x = 0; x < box.width(); ++x) {
            // Neither a corner nor the very centre, which may lie exactly on the edge of an unturned frame.
            constexpr double kNearCentre = 0.499;
            const QPointF inside(box.x() + x + kNearCentre, box.y() + y + kNearCentre);
            if (row[x] != 0 && !outline.containsPoint(inside, Qt::OddEvenFill))
                row[x] = 0;
        }
    }
    // Two opposite corners are enough to hold the bounds at the whole box.
    if (!cropAlpha) {
        keepFromTrim(result.image, result.image.rect().topLeft());
        keepFromTrim(result.image, result.image.rect().bottomRight());
    }
    return result;
}

MovedImage rotatePixmap(const QImage& image, double degrees) {
    return transformed(image, QTransform().rotate(degrees));
}

MovedImage scalePixmap(const QImage& image, double scaleX, double scaleY) {
    return transformed(image, QTransform::fromScale(scaleX, scaleY));
}

} // namespace tessarine::assets
