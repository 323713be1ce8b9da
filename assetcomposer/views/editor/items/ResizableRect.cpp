/*
 * Keeps a rectangle, its eight handles and a centre mark in step. m_corners is the source:
 * dragging a handle moves the sides that the handle sits on, and updateAnchors() then derives the
 * drawn rectangle and the size and place of each handle from it. Moving the whole frame changes
 * its pos() instead and leaves m_corners alone, as the corners are in the frame's own coordinates.
 */
#include "assetcomposer/views/editor/items/ResizableRect.h"

#include <QPen>

namespace tessarine::assets {

namespace {

constexpr double kCornerSize = 20;
constexpr double kEdgeThickness = 16;
constexpr QRectF kCentreDisc(-2, -2, 4, 4);
constexpr QColor kFill(0x00, 0xFF, 0xFF, 0x10);
constexpr QColor kLockedFill(0x00, 0xAA, 0xAA, 0x10);
constexpr QColor kCentreFill(0xFF, 0x00, 0x00, 0x20);
constexpr QColor kHandleFill(0xFF, 0x76, 0x1C, 0x40);

enum class Side { First, Middle, Second };

/// Where an anchor sits along each axis. It drags the sides that it sits on.
struct AnchorPlace {
    Side x;
    Side y;
    Qt::CursorShape cursor;
};

// Indexed by Anchor, so the rows must keep the order of that enum: row 2 is BottomLeft, the first
// side in x and the second in y.
constexpr AnchorPlace kPlaces[ResizableRect::AnchorCount] = {
    {Side::First, Side::First, Qt::SizeFDiagCursor},  {Side::Second, Side::Second, Qt::SizeFDiagCursor},
    {Side::First, Side::Second, Qt::SizeBDiagCursor}, {Side::Second, Side::First, Qt::SizeBDiagCursor},
    {Side::Middle, Side::First, Qt::SizeVerCursor},   {Side::Middle, Side::Second, Qt::SizeVerCursor},
    {Side::First, Side::Middle, Qt::SizeHorCursor},   {Side::Second, Side::Middle, Qt::SizeHorCursor},
};

double along(Side side, double first, double second) {
    return side == Side::First ? first : side == Side::Second ? second : (first + second) / 2;
}

// Edge handles fill the gap between the corner handles, which are centred on the corners and so
// cover half their size of the edge at either end. At scale 1 a frame 100 wide gets a top handle
// 80 wide, from 10 to 90. On a frame narrower than a corner handle the length stops at 0 and does
// not turn negative.
QSizeF handleSize(const AnchorPlace& place, QSizeF frame, double scale) {
    const double corner = kCornerSize * scale;
    if (place.x == Side::Middle)
        return {std::max(0.0, frame.width() - corner), kEdgeThickness * scale};
    if (place.y == Side::Middle)
        return {kEdgeThickness * scale, std::max(0.0, frame.height() - corner)};
    return {corner, corner};
}

} // namespace

ResizableRect::ResizableRect(QGraphicsItem* parent)
    : DraggableItem(parent), m_centreMarker(new QGraphicsEllipseItem(kCentreDisc, this)) {
    setBrushes(kFill, kLockedFill);
    m_centreMarker->setBrush(kCentreFill);
    for (int i = 0; i < AnchorCount; ++i) {
        const auto which = static_cast<Anchor>(i);
        // As a child of the frame the handle moves and turns with it, and its pos() is in the same
        // coordinates as m_corners.
        auto* handle = m_anchors[i] = new DraggableItem(this);
        handle->setBrush(kHandleFill);
        connect(handle, &DraggableItem::mouseDown, this, [this, which] { startAnchorDrag(which); });
        connect(handle, &DraggableItem::moved, this, [this, which] { followAnchor(which); });
        connect(handle, &DraggableItem::stoped, this, [this] {
            showAnchors(true);
            emit anchorEndMove();
        });
    }
    connect(this, &DraggableItem::mouseDown, this, [this] { showAnchors(false); });
    connect(this, &DraggableItem::stoped, this, [this] { showAnchors(true); });
}

void ResizableRect::setCorners(const QRectF& corners) {
    m_corners = corners;
    updateAnchors();
}

// At zoom 4 the scale is 0.25, so a corner handle is 5 units wide and still covers 20 pixels.
void ResizableRect::setHandleScale(double scale) {
    m_handleScale = scale;
    const QPen pen(Qt::black, scale, Qt::SolidLine, Qt::SquareCap, Qt::BevelJoin);
    setPen(pen);
    for (DraggableItem* handle : m_anchors)
        handle->setPen(pen);
    m_centreMarker->setScale(scale);
    updateAnchors();
}

// The grabbed handle has to stay visible, because hiding an item that holds the mouse grab ends
// the grab and with it the drag.
void ResizableRect::startAnchorDrag(Anchor which) {
    for (DraggableItem* handle : m_anchors)
        handle->setVisible(handle == m_anchors[which]);
    emit anchorStartMove(kPlaces[which].cursor);
}

// A Middle place leaves its axis alone, so edge handles resize in one direction only. Sides may
// cross: with left at 0 and right at 100, dragging the left handle to 130 gives a width of -30,
// and the handle goes on moving the same side.
void ResizableRect::followAnchor(Anchor which) {
    const QPointF pos = m_anchors[which]->pos();
    const AnchorPlace& place = kPlaces[which];
    if (place.x == Side::First)
        m_corners.setLeft(pos.x());
    else if (place.x == Side::Second)
        m_corners.setRight(pos.x());
    if (place.y == Side::First)
        m_corners.setTop(pos.y());
    else if (place.y == Side::Second)
        m_corners.setBottom(pos.y());
    // This also pulls an edge handle back to the middle of its edge when the mouse has strayed
    // sideways.
    updateAnchors();
    emit anchorMoved();
}

void ResizableRect::showAnchors(bool shown) {
    for (DraggableItem* handle : m_anchors)
        handle->setVisible(shown);
}

void ResizableRect::updateAnchors() {
    // Drawing and hit tests need a positive size, while the handles below keep to the signed
    // corners. Corners from x = 130 to x = 100 are drawn as a rectangle from 100 to 130.
    setRect(m_corners.normalized());
    m_centreMarker->setPos(m_corners.center());
    for (int i = 0; i < AnchorCount; ++i) {
        const AnchorPlace& place = kPlaces[i];
        const QSizeF size = handleSize(place, rect().size(), m_handleScale);
        // The rectangle is centred on the handle's origin, so that pos() is exactly the point on
        // the frame that followAnchor() reads back.
        m_anchors[i]->setRect(QRectF(QPointF(-size.width() / 2, -size.height() / 2), size));
        m_anchors[i]->setPos(along(place.x, m_corners.left(), m_corners.right()),
                             along(place.y, m_corners.top(), m_corners.bottom()));
    }
}

} // namespace tessarine::assets
