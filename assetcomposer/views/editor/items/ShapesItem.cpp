/*
 * Paints the document's hit shapes, which it reads from the document at each paint, and stores
 * only the selection and the bounds itself. present() has to run after the shapes or the pivot
 * change, since it computes the bounds from them and asks for the repaint. The morph outline is
 * painted alone; otherwise circles about the pivot and polygons appear together.
 */
#include "assetcomposer/views/editor/items/ShapesItem.h"

#include <QPainter>

namespace tessarine::assets {

namespace {

/// Room for lines and the first-point marker at the smallest zoom.
constexpr double kMargin = 8;
constexpr QRectF kFirstPointMarker(-2, -2, 5, 5);
constexpr QColor kMorphFill(0xFF, 0x00, 0xFF, 0x30);

// Width 0 makes a cosmetic pen, which stays one pixel wide at any zoom.
QPen hairline(const QColor& colour) {
    return {colour, 0};
}

} // namespace

void ShapesItem::present(ShapeType type, int selected, bool drawing) {
    m_type = type;
    m_selected = selected;
    m_drawing = drawing;

    const HitShapes& shapes = m_document.shapes();
    QPolygonF extremes = shapes.morphPolygon;
    for (const QPolygonF& polygon : shapes.polygons)
        extremes += polygon;
    // A circle adds two opposite corners of the square around it: radius 30 about (0, 0) adds
    // (-30, -30) and (30, 30).
    for (double radius : shapes.circleRadii)
        extremes << m_document.pivot() - QPointF(radius, radius) << m_document.pivot() + QPointF(radius, radius);
    // This must come before m_bounds changes, as the scene still needs the old bounds to update
    // its index and repaint the area left behind.
    prepareGeometryChange();
    m_bounds = extremes.boundingRect().adjusted(-kMargin, -kMargin, kMargin, kMargin);
    update();
}

void ShapesItem::paint(QPainter* painter, const QStyleOptionGraphicsItem*, QWidget*) {
    const HitShapes& shapes = m_document.shapes();
    if (m_type == ShapeType::Morph) {
        painter->setPen(hairline(Qt::magenta));
        painter->setBrush(kMorphFill);
        painter->drawPolygon(shapes.morphPolygon);
        return;
    }

    for (int i = 0; i < shapes.circleRadii.size(); ++i) {
        painter->setPen(hairline(m_type == ShapeType::Circle && i == m_selected ? "lime" : "green"));
        painter->drawEllipse(m_document.pivot(), shapes.circleRadii[i], shapes.circleRadii[i]);
    }
    for (int i = 0; i < shapes.polygons.size(); ++i) {
        painter->setPen(hairline(m_type == ShapeType::Polygon && i == m_selected ? "cyan" : "blue"));
        painter->drawPolygon(shapes.polygons[i]);
    }
    // value() returns an empty polygon for an index out of range, such as the -1 that m_selected
    // starts with.
    if (const QPolygonF drawn = shapes.polygons.value(m_selected); m_drawing && !drawn.isEmpty()) {
        painter->setPen(hairline(Qt::red));
        painter->setBrush(Qt::red);
        painter->drawEllipse(kFirstPointMarker.translated(drawn.first()));
    }
}

} // namespace tessarine::assets
