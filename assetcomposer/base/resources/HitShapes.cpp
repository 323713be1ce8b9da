/*
 * Moves the hit shapes of an image between its XML element and plain geometry, and brings morph
 * outlines into one fixed order. Reading and writing agree on one attribute for each kind of
 * shape: "r" for a circle's radius, "v" for a polygon, "m" for the morph outline. Coordinates and
 * radii are clamped on reading, which keeps the later conversion of a radius to int in range.
 */
#include "assetcomposer/base/resources/HitShapes.h"

#include <QLineF>
#include <QStringList>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace tessarine::assets {

namespace {

/// Far beyond any image, and small enough for every conversion to int.
constexpr double kLargestCoordinate = 1e8;

// Text that is no number gives 0, as do "nan" and "inf"; 5e9 becomes 1e8.
double coordinate(const QString& text) {
    const double value = text.toDouble();
    return std::isfinite(value) ? std::clamp(value, -kLargestCoordinate, kLargestCoordinate) : 0;
}

QPolygonF parsePoints(const QString& text) {
    const QStringList numbers = text.split(',', Qt::SkipEmptyParts);
    QPolygonF points;
    // A last number without a partner is dropped: "1,2,3" gives the single point (1, 2).
    for (int i = 0; i + 1 < numbers.size(); i += 2)
        points << QPointF(coordinate(numbers[i]), coordinate(numbers[i + 1]));
    return points;
}

QString pointsText(const QPolygonF& points) {
    QStringList numbers;
    for (QPointF point : points)
        numbers << QString::number(point.x()) << QString::number(point.y());
    return numbers.join(',');
}

} // namespace

void HitShapes::translate(QPointF offset) {
    for (QPolygonF& polygon : polygons)
        polygon.translate(offset);
    morphPolygon.translate(offset);
}

HitShapes readShapes(const XmlElement& image) {
    HitShapes shapes;
    const XmlElement* list = image.child("shapes");
    if (!list)
        return shapes;
    for (const XmlElement* shape : list->children("shape")) {
        // The first non-empty attribute in the order r, v, m decides the kind. A later "m"
        // replaces an earlier outline, while circles and polygons add up.
        if (const QString radius = shape->attribute("r"); !radius.isEmpty())
            shapes.circleRadii << coordinate(radius);
        else if (const QString vertices = shape->attribute("v"); !vertices.isEmpty())
            shapes.polygons << parsePoints(vertices);
        else if (const QString outline = shape->attribute("m"); !outline.isEmpty())
            shapes.morphPolygon = parsePoints(outline);
    }
    return shapes;
}

void writeShapes(const HitShapes& shapes, XmlElement& image) {
    XmlElement& list = image.ensureChild("shapes");
    list.removeChildren("shape");
    // Radii lose their fraction here: 7.9 is stored as 7.
    for (double radius : shapes.circleRadii)
        list.append("shape").setAttribute("r", static_cast<int>(radius));
    for (const QPolygonF& polygon : shapes.polygons)
        list.append("shape").setAttribute("v", pointsText(polygon));
    if (!shapes.morphPolygon.isEmpty())
        list.append("shape").setAttribute("m", pointsText(shapes.morphPolygon));
    if (!list.child("shape"))
        image.take(list);
}

OrderedOutline normalizeMorphPolygon(const QPolygonF& outline) {
    if (outline.size() <= 1)
        return {outline, {}};

    const QRectF box = outline.boundingRect();
    const auto distanceToCorner = [&](QPointF point) { return QLineF(box.topLeft(), point).length(); };
    const QPointF start = std::ranges::min(outline, {}, distanceToCorner) - box.center();
    // The cross and dot products with the start ray give the turn from it, clockwise on screen
    // since y grows downwards. Negative turns get a full circle added, so that they sort last. For
    // (0,0), (0,10), (10,10), (10,0) the turns are 0, 270, 180 and 90 degrees, and the order
    // becomes 0, 3, 2, 1.
    const auto angleOf = [&](int index) {
        const QPointF ray = outline[index] - box.center();
        const double angle = std::atan2(start.x() * ray.y() - ray.x() * start.y(), QPointF::dotProduct(start, ray));
        return angle < 0 ? angle + 2 * std::numbers::pi : angle;
    };

    OrderedOutline result;
    for (int i = 0; i < outline.size(); ++i)
        result.order << i;
    // Points at the same angle keep the order they came in.
    std::stable_sort(result.order.begin(), result.order.end(), [&](int a, int b) { return angleOf(a) < angleOf(b); });
    for (int index : std::as_const(result.order))
        result.points << outline[index];
    return result;
}

} // namespace tessarine::assets
