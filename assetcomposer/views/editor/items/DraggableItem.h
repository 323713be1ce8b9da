#pragma once

#include <QBrush>
#include <QGraphicsRectItem>
#include <QObject>

namespace tessarine::assets {

/// A small square that the mouse moves, and that reports its drag.
class DraggableItem : public QObject, public QGraphicsRectItem {
    Q_OBJECT

public:
    explicit DraggableItem(QGraphicsItem* parent = nullptr);

    void lock();
    void unlock();

signals:
    void mouseDown();
    void moved();
    void stoped();

protected:
    void setBrushes(const QBrush& normal, const QBrush& locked);

    void mousePressEvent(QGraphicsSceneMouseEvent* event) override;
    void mouseMoveEvent(QGraphicsSceneMouseEvent* event) override;
    bool sceneEvent(QEvent* event) override;

private:
    QBrush m_normalBrush;
    QBrush m_lockedBrush;
};

} // namespace tessarine::assets
