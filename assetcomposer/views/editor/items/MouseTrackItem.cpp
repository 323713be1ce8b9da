#include "assetcomposer/views/editor/items/MouseTrackItem.h"

#include <QGraphicsSceneMouseEvent>
#include <QPen>

namespace tessarine::assets {

MouseTrackItem::MouseTrackItem(QGraphicsItem* parent) : QGraphicsRectItem(-5000, -5000, 10000, 10000, parent) {
    setPen(Qt::NoPen);
}

void MouseTrackItem::mousePressEvent(QGraphicsSceneMouseEvent* event) {
    emit mouseDown(event->scenePos());
}

void MouseTrackItem::mouseMoveEvent(QGraphicsSceneMouseEvent* event) {
    emit mouseMove(event->scenePos());
}

void MouseTrackItem::mouseReleaseEvent(QGraphicsSceneMouseEvent* event) {
    emit mouseUp(event->scenePos());
}

} // namespace tessarine::assets
