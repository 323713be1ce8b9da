#pragma once

#include <QGraphicsEllipseItem>
#include <QGraphicsTextItem>
#include <QObject>
#include <QPolygonF>

#include <memory>
#include <vector>

namespace tessarine::assets {

/// The numbered drag marker of one vertex.
class PolyDragPoint : public QObject, public QGraphicsEllipseItem {
    Q_OBJECT

public:
    explicit PolyDragPoint(QGraphicsItem* parent);

    void setNumber(int number);

signals:
    void moved();

protected:
    void mouseMoveEvent(QGraphicsSceneMouseEvent* event) override;

private:
    QGraphicsTextItem* m_label;
};

/// Puts a marker on every vertex of a polygon, for as long as it lives.
class PolyEditor : public QObject {
    Q_OBJECT

public:
    PolyEditor(QPolygonF polygon, QGraphicsItem* parent);

    /// Numbers the markers anew: marker `order[i]` gets the number i + 1.
    void setOrder(const QList<int>& order);

signals:
    void polyChanged(const QPolygonF& poly);

private:
    void markerMoved(int index);

    QPolygonF m_polygon;
    std::vector<std::unique_ptr<PolyDragPoint>> m_markers;
};

} // namespace tessarine::assets
