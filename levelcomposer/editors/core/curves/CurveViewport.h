#pragma once

#include "levelcomposer/editors/core/curves/GraphCurve.h"

#include <QPointF>
#include <QSize>

namespace tessarine::level {

enum class CurveUnits {
    /// The whole time from 0 to 100 is in view, and only the values are scaled and panned.
    Percent,
    /// Both axes have one unit, and are zoomed and panned together.
    Plain,
};

/// What a curve view shows of the plane.
class CurveViewport {
public:
    explicit CurveViewport(CurveUnits units = CurveUnits::Percent);

    void setSize(QSize size) { m_size = size; }
    [[nodiscard]] float valueScale() const { return m_valueScale; }
    /// A turn away from the user, which is positive, makes the curve look larger.
    void turnWheel(int delta);
    void pan(QPoint pixels);

    /// No point is dragged beyond it.
    [[nodiscard]] float lastTime() const;
    /// The times between which the grid's horizontal lines run.
    [[nodiscard]] std::pair<float, float> timeAxis() const;

    [[nodiscard]] GraphPoint toPoint(QPoint pixel) const;
    /// Stays within what a painter can cope with, however far off the point lies.
    [[nodiscard]] QPointF toPixel(GraphPoint point) const;
    // The grid's vertical and horizontal lines that are in view.
    [[nodiscard]] std::vector<float> gridTimes() const;
    [[nodiscard]] std::vector<float> gridValues() const;

    /// The first point within reach of the position, or `kNoPoint`.
    [[nodiscard]] int findKnot(const GraphCurve& curve, GraphPoint position) const;
    /// The curve's line, sampled where it is in view. Empty for a curve that is not drawn at all.
    [[nodiscard]] std::vector<GraphPoint> line(const GraphCurve& curve) const;

private:
    [[nodiscard]] QSizeF halfSize() const;
    [[nodiscard]] std::vector<float> gridLines(double from, double to, double scale) const;

    CurveUnits m_units;
    QSize m_size;
    QPointF m_centre{51, 39};
    /// From the centre to each border.
    double m_extent = 58;
    float m_valueScale = 15.5;
};

} // namespace tessarine::level
