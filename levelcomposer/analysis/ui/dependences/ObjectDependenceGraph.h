#pragma once

#include "levelcomposer/analysis/DependenceNode.h"

#include <QGraphicsObject>
#include <QIcon>

namespace tessarine::level {

/// The icon of an object or a scene of that type.
[[nodiscard]] QIcon dependenceIcon(const QString& type);

/// Draws a dependency tree in rings around its root. A click highlights a node's branch, hovering describes a node,
/// and Ctrl with the wheel zooms; dots and labels keep their size meanwhile. Positions are in item coordinates.
class ObjectDependenceGraph : public QGraphicsObject {
    Q_OBJECT

public:
    ObjectDependenceGraph();

    /// Lays the tree out and shows it.
    void setRoot(std::unique_ptr<DependenceNode> root);
    /// Zooms out for a graph that is larger, until somebody zooms by hand.
    void fitInto(QSize room);
    /// Leaves a grey dot.
    void clear();

    [[nodiscard]] const DependenceNode& root() const { return *m_root; }
    [[nodiscard]] const DependenceNode* hoveredNode() const { return m_hovered; }

    void mouseClick(QPointF position);
    void mouseDoubleClick(QPointF position);
    void mouseMove(QPointF position);
    void zoomEvent(double delta);

    [[nodiscard]] QRectF boundingRect() const override { return {-m_side / 2, -m_side / 2, m_side, m_side}; }
    void paint(QPainter* painter, const QStyleOptionGraphicsItem* option, QWidget* widget) override;

signals:
    void rectSizeChanged();
    void centerScene();
    void requestNewData(int objectId);

protected:
    void hoverMoveEvent(QGraphicsSceneHoverEvent* event) override;
    void mousePressEvent(QGraphicsSceneMouseEvent* event) override;
    void mouseDoubleClickEvent(QGraphicsSceneMouseEvent* event) override;
    void wheelEvent(QGraphicsSceneWheelEvent* event) override;

private:
    void updateSize();
    /// The nearest within reach, of equally near ones the later; else null.
    [[nodiscard]] DependenceNode* nodeAt(QPointF position) const;
    void logMouse(const char* what, const DependenceNode* node, QPointF position) const;
    void paintNode(QPainter& painter, const DependenceNode& node, const QRectF& exposed) const;
    void paintInformation(QPainter& painter, const DependenceNode& node) const;

    std::unique_ptr<DependenceNode> m_root;
    /// Empty while only the grey dot is shown.
    std::vector<DependenceNode*> m_nodes;
    qreal m_side = 0;
    qreal m_zoom = 1;
    /// By the user.
    bool m_isZoomed = false;
    const DependenceNode* m_hovered = nullptr;
    QPoint m_hoverPosition;
};

} // namespace tessarine::level
