#pragma once

// What the image editor does to pixels. Every image here is 32-bit ARGB.

#include <QImage>
#include <QPolygonF>
#include <QTransform>

namespace tessarine::assets {

/// The outcome of an operation, with the mapping from the old image's points to the new one's.
struct MovedImage {
    QImage image;
    QTransform mapping;
};

/// Empty when the border leaves nothing.
[[nodiscard]] QImage stripBorder(const QImage& image, int border);

/// Cuts off the margins that are wholly transparent; an image without a visible pixel becomes empty.
[[nodiscard]] MovedImage trimTransparentBorder(const MovedImage& source);

/// The box around the outline, cleared outside it. Without `cropAlpha` two corners get the faintest alpha, so that
/// no later trim shrinks the box.
[[nodiscard]] MovedImage cropToPolygon(const QImage& image, const QPolygonF& outline, bool cropAlpha);

[[nodiscard]] MovedImage rotatePixmap(const QImage& image, double degrees);

/// A negative factor mirrors.
[[nodiscard]] MovedImage scalePixmap(const QImage& image, double scaleX, double scaleY);

} // namespace tessarine::assets
