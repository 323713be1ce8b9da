#include "assetcomposer/views/editor/items/DraggableItem.h"

namespace tessarine::assets {

namespace {

constexpr QRectF kSquare(-5, -5, 10, 10);
constexpr QColor kFill(0xFF, 0xA0, 0x7A);
constexpr QColor kLockedFill(0xC1, 0xAC, 0xA4, 0xCC);

} // namespace

DraggableItem::DraggableItem(QGraphicsItem* parent) : QGraphicsRectItem(kSquare, parent) {
    setBrushes(kFill, kLockedFill);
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

bool DraggableItem::sceneEvent(QEvent* event) {
    const bool used = QGraphicsRectItem::sceneEvent(event);
    // The release of the button is not the only end: a shortcut may hide the item in the middle of a drag.
    if (event->type() == QEvent::UngrabMouse)
        emit stoped();
    return used;
}

} // namespace tessarine::assets
