#pragma once

#include "levelcomposer/editors/core/curves/GraphCurve.h"

#include <QPointF>
#include <QSize>

namespace tessarine::level {

/// What a curve view shows of the plane: always the whole time axis, and a range of values that is scaled and panned.
class CurveViewport {
public:
    /// In percent, and in values divided by the scale.
    static constexpr int kGridStep = 10;

    void setSize(QSize size) { m_size = size; }
    [[nodiscard]] float valueScale() const { return m_valueScale; }
    /// A turn away from the user, which is positive, makes the values look larger.
    void turnWheel(int delta);
    void pan(int pixelsDown);

    [[nodiscard]] GraphPoint toPoint(QPoint pixel) const;
    /// Stays within what a painter can cope with, however far off the point lies.
    [[nodiscard]] QPointF toPixel(GraphPoint point) const;
    /// The values of the grid's horizontal lines that are in view.
    [[nodiscard]] std::vector<float> gridValues() const;

    /// The first point within reach of the position, or `kNoPoint`.
    [[nodiscard]] int findKnot(const GraphCurve& curve, GraphPoint position) const;
    /// The curve's line, sampled where it is in view. Empty for a curve that is not drawn at all.
    [[nodiscard]] std::vector<GraphPoint> line(const GraphCurve& curve) const;

private:
    [[nodiscard]] QSizeF halfSize() const;

    QSize m_size;
    float m_centreY = 39;
    float m_valueScale = 15.5;
};

} // namespace tessarine::level
