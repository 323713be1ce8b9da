/*
 * Holds an angle that is typed or turned by a drag. Both ways set the spin box's value, and wrap()
 * passes a change on only once it lies within one turn. The sheet that reports the drags is shown
 * by startTracking() and hidden by stopTracking().
 */
#include "assetcomposer/views/editor/modes/AngleField.h"

#include "assetcomposer/views/editor/EditorCanvas.h"
#include "assetcomposer/views/editor/items/MouseTrackItem.h"
#include "common/ui/Controls.h"

#include <QtMath>

namespace tessarine::assets {

namespace {

constexpr double kTurn = 360;

} // namespace

AngleField::AngleField(const QString& name, int decimals, EditorCanvas& canvas, std::function<QPointF()> centre)
    : m_centre(std::move(centre)), m_track(canvas.addHidden<MouseTrackItem>()) {
    setObjectName(name);
    setDecimals(decimals);
    // Twice the range that is announced, which leaves room for a drag: from 360 it can add up to
    // 180 before wrap() brings the value back.
    setRange(-2 * kTurn, 2 * kTurn);
    connect(this, kDoubleSpinBoxChanged, this, &AngleField::wrap);
    connect(m_track, &MouseTrackItem::mouseDown, this, [this, &canvas](QPointF pos) {
        m_dragStart = pos;
        m_startAngle = value();
        emit canvas.changeViewerCursor(Qt::ClosedHandCursor);
    });
    connect(m_track, &MouseTrackItem::mouseMove, this, &AngleField::turnTo);
    connect(m_track, &MouseTrackItem::mouseUp, this, [&canvas] { emit canvas.changeViewerCursor(Qt::ArrowCursor); });
}

void AngleField::startTracking() {
    setValue(0);
    m_track->show();
}

void AngleField::stopTracking() {
    m_track->hide();
}

// Two turns the other way keep the direction: 370 becomes -350. That setValue() comes back here
// through the value's signal, and the second call announces the angle.
void AngleField::wrap(double degrees) {
    if (std::abs(degrees) > kTurn)
        setValue(degrees - std::copysign(2 * kTurn, degrees));
    else
        emit angleChanged(degrees);
}

// The cross and dot products give the signed angle from the start of the drag to the mouse, within
// half a turn either way. From (10, 0) to (0, 10) they are 100 and 0, so the turn is 90 degrees.
// Measuring from the start, not from the last move, keeps rounding from adding up.
void AngleField::turnTo(QPointF pos) {
    const QPointF from = m_dragStart - m_centre();
    const QPointF to = pos - m_centre();
    const double turn = std::atan2(from.x() * to.y() - from.y() * to.x(), QPointF::dotProduct(from, to));
    setValue(m_startAngle + qRadiansToDegrees(turn));
}

} // namespace tessarine::assets
