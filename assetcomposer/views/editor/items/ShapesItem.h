#pragma once

#include "assetcomposer/views/editor/document/ImageDocument.h"

#include <QGraphicsItem>

namespace tessarine::assets {

enum class ShapeType { Circle, Polygon, Morph };

/// Draws a document's hit shapes: its circles and polygons, or its morph outline.
class ShapesItem : public QGraphicsItem {
public:
    ShapesItem(const ImageDocument& document, QGraphicsItem* parent) : QGraphicsItem(parent), m_document(document) {}

    /// Draws anew, with shape `selected` of that type highlighted; while `drawing`, its first point is marked.
    void present(ShapeType type, int selected, bool drawing);

    [[nodiscard]] QRectF boundingRect() const override { return m_bounds; }
    void paint(QPainter* painter, const QStyleOptionGraphicsItem* option, QWidget* widget) override;

private:
    const ImageDocument& m_document;
    ShapeType m_type = ShapeType::Circle;
    int m_selected = -1;
    bool m_drawing = false;
    QRectF m_bounds;
};

} // namespace tessarine::assets
