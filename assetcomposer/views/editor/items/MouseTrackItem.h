#pragma once

#include <QGraphicsRectItem>
#include <QObject>

namespace tessarine::assets {

/// An invisible sheet over the scene that reports drags in scene coordinates.
class MouseTrackItem : public QObject, public QGraphicsRectItem {
    Q_OBJECT

public:
    explicit MouseTrackItem(QGraphicsItem* parent = nullptr);

signals:
    void mouseDown(QPointF pos);
    void mouseMove(QPointF pos);
    void mouseUp(QPointF pos);

protected:
    void mousePressEvent(QGraphicsSceneMouseEvent* event) override;
    void mouseMoveEvent(QGraphicsSceneMouseEvent* event) override;
    void mouseReleaseEvent(QGraphicsSceneMouseEvent* event) override;
};

} // namespace tessarine::assets
