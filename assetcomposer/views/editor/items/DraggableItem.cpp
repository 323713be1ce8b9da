#include "assetcomposer/views/editor/items/DraggableItem.h"

namespace tessarine::assets {

DraggableItem::DraggableItem(QGraphicsItem* parent) : QGraphicsRectItem(-5, -5, 10, 10, parent) {
    setBrushes(QColor("#FFffa07a"), QColor("#ccC1ACA4"));
}

void DraggableItem::lock() {
    setFlag(ItemIsMovable, false);
    setBrush(m_lockedBrush);
}

void DraggableItem::unlock() {
    setFlag(ItemIsMovable, true);
    setBrush(m_normalBrush);
}

void DraggableItem::setBrushes(const QBrush& normal, const QBrush& locked) {
    m_normalBrush = normal;
    m_lockedBrush = locked;
    unlock();
}

void DraggableItem::mousePressEvent(QGraphicsSceneMouseEvent* event) {
    QGraphicsRectItem::mousePressEvent(event);
    // A locked item gets no release, so it reports no press either.
    if (flags().testFlag(ItemIsMovable))
        emit mouseDown();
}

void DraggableItem::mouseMoveEvent(QGraphicsSceneMouseEvent* event) {
    QGraphicsRectItem::mouseMoveEvent(event);
    emit moved();
}

void DraggableItem::mouseReleaseEvent(QGraphicsSceneMouseEvent* event) {
    QGraphicsRectItem::mouseReleaseEvent(event);
    emit stoped();
}

} // namespace tessarine::assets
