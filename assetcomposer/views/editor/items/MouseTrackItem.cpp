/*
 * Turns presses, moves and releases on a large rectangle without an outline into signals that
 * carry scene positions.
 */
#include "assetcomposer/views/editor/items/MouseTrackItem.h"

#include <QGraphicsSceneMouseEvent>
#include <QPen>

namespace tessarine::assets {

namespace {

constexpr QRectF kSheet(-5000, -5000, 10000, 10000);

} // namespace

MouseTrackItem::MouseTrackItem(QGraphicsItem* parent) : QGraphicsRectItem(kSheet, parent) {
    setPen(Qt::NoPen);
}

// The base handler would ignore the press on an item that is neither movable nor selectable, and
// the moves and the release would then not come here.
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
