/*
 * Shows a draggable, numbered marker for each vertex of a polygon and writes every drag back into
 * its own copy of that polygon, which polyChanged then hands out whole. Marker i stays tied to
 * vertex i; setOrder changes only the numbers shown.
 */
#include "assetcomposer/views/editor/items/PolyEditor.h"

#include <QBrush>
#include <QPen>

namespace tessarine::assets {

namespace {

constexpr QRectF kDisc(-5, -5, 10, 10);
constexpr QPointF kLabelOffset(-6, -20);
constexpr QColor kRim(0xFF, 0x50, 0x4A);
constexpr QColor kFill(0xFF, 0x50, 0x4A, 0x55);

} // namespace

PolyDragPoint::PolyDragPoint(QGraphicsItem* parent)
    : QGraphicsEllipseItem(kDisc, parent), m_label(new QGraphicsTextItem(this)) {
    setFlag(ItemIsMovable);
    setPen(kRim);
    setBrush(kFill);
    m_label->setPos(kLabelOffset);
    // Presses on the number fall through to what lies beneath it, so the label takes no drag.
    m_label->setAcceptedMouseButtons(Qt::NoButton);
}

void PolyDragPoint::setNumber(int number) {
    m_label->setPlainText(QString::number(number));
}

void PolyDragPoint::mouseMoveEvent(QGraphicsSceneMouseEvent* event) {
    QGraphicsEllipseItem::mouseMoveEvent(event);
    emit moved();
}

PolyEditor::PolyEditor(QPolygonF polygon, QGraphicsItem* parent) : m_polygon(std::move(polygon)) {
    for (int i = 0; i < m_polygon.size(); ++i) {
        PolyDragPoint& marker = *m_markers.emplace_back(std::make_unique<PolyDragPoint>(parent));
        marker.setPos(m_polygon[i]);
        marker.setNumber(i + 1);
        connect(&marker, &PolyDragPoint::moved, this, [this, i] { markerMoved(i); });
    }
}

// With the order {2, 0, 1}, marker 2 shows 1, marker 0 shows 2 and marker 1 shows 3. An order
// shorter than the polygon would be read past its end, so it leaves the old numbers standing.
void PolyEditor::setOrder(const QList<int>& order) {
    if (order.size() < m_polygon.size())
        return;
    for (int i = 0; i < m_polygon.size(); ++i)
        m_markers[order[i]]->setNumber(i + 1);
}

// Vertices snap to whole units while the marker stays where it was dropped: a marker at (3.6, 7.2)
// gives the vertex (4, 7).
void PolyEditor::markerMoved(int index) {
    m_polygon[index] = m_markers[index]->pos().toPoint();
    emit polyChanged(m_polygon);
}

} // namespace tessarine::assets
