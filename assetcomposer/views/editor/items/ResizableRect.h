#pragma once

#include "assetcomposer/views/editor/items/DraggableItem.h"

#include <array>

namespace tessarine::assets {

/// A frame that is moved as a whole and resized by its corners and edges.
class ResizableRect : public DraggableItem {
    Q_OBJECT

public:
    enum Anchor { TopLeft, BottomRight, BottomLeft, TopRight, Top, Bottom, Left, Right, AnchorCount };

    explicit ResizableRect(QGraphicsItem* parent = nullptr);

    /// From the first defining corner to the second, so a frame dragged inside out has a negative size.
    [[nodiscard]] QRectF corners() const { return m_corners; }
    void setCorners(const QRectF& corners);

    [[nodiscard]] DraggableItem& anchor(Anchor which) const { return *m_anchors[which]; }

    /// Pass 1 / zoom, and handles and lines keep their size on screen.
    void setHandleScale(double scale);

signals:
    /// With the cursor that shows the anchor's direction.
    void anchorStartMove(Qt::CursorShape cursor);
    void anchorMoved();
    void anchorEndMove();

private:
    void startAnchorDrag(Anchor which);
    void followAnchor(Anchor which);
    void showAnchors(bool shown);
    void updateAnchors();

    QRectF m_corners;
    std::array<DraggableItem*, AnchorCount> m_anchors{};
    QGraphicsEllipseItem* m_centreMarker;
    double m_handleScale = 1;
};

} // namespace tessarine::assets
