#pragma once

#include "common/formats/xml/XmlElement.h"

#include <QList>
#include <QPolygonF>

namespace tessarine::assets {

/// The hit shapes of an image, in its pixel coordinates.
struct HitShapes {
    /// Circles are centred on the pivot.
    QList<double> circleRadii;
    QList<QPolygonF> polygons;
    /// Empty when the image has no morph outline.
    QPolygonF morphPolygon;

    void translate(QPointF offset);
    bool operator==(const HitShapes&) const = default;
};

[[nodiscard]] HitShapes readShapes(const XmlElement& image);

/// Replaces the "shape" elements of the image; without any shape its "shapes" element goes.
void writeShapes(const HitShapes& shapes, XmlElement& image);

struct OrderedOutline {
    QPolygonF points;
    /// For each point, its index before the ordering.
    QList<int> order;
};

/// Orders a morph outline clockwise about its centre, from the point nearest to its top-left.
[[nodiscard]] OrderedOutline normalizeMorphPolygon(const QPolygonF& outline);

} // namespace tessarine::assets
