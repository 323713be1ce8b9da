#pragma once

#include "common/ui/DecimalSpinBox.h"

#include <functional>

namespace tessarine::assets {

class EditorCanvas;
class MouseTrackItem;

/// An angle that is typed, or turned by dragging on the canvas around a centre.
class AngleField : public DecimalSpinBox {
    Q_OBJECT

public:
    /// `centre` gives the scene point that a drag turns about.
    AngleField(const QString& name, int decimals, EditorCanvas& canvas, std::function<QPointF()> centre);

    /// Starts from 0 and listens to drags on the canvas.
    void startTracking();
    void stopTracking();

signals:
    /// Within one whole turn either way.
    void angleChanged(double degrees);

private:
    void wrap(double degrees);
    void turnTo(QPointF pos);

    std::function<QPointF()> m_centre;
    MouseTrackItem* m_track;
    QPointF m_dragStart;
    double m_startAngle = 0;
};

} // namespace tessarine::assets
