/*
 * Maps between widget pixels and the times and values of a curve, and works out which grid lines
 * and curve samples to draw. The visible part is a centre and an extent that reaches equally far
 * to every border, with values divided by a scale before they are placed. Wheel and pan change
 * that state, and the conversions, the grid, the hit test and the sampling all read it. The size
 * must be set before pixels mean anything.
 */
#include "levelcomposer/editors/core/curves/CurveViewport.h"

#include "levelcomposer/editors/core/curves/CurveEvaluator.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace tessarine::level {
namespace {

constexpr QPointF kPlainCentre(55, 43);
constexpr double kPlainExtent = 80;
constexpr float kPlainAxisLength = 1000;
constexpr double kZoomStep = 3;
constexpr double kLeastExtent = 10;
/// How near a click must come to a point, as a share of the extent.
constexpr double kReachShare = 0.05;
constexpr float kScaleStep = 0.5;
constexpr float kLeastScale = 0.1F;
constexpr double kPanPerPixel = 0.3;
constexpr double kSampleStep = 0.1;
constexpr double kFarthestPixel = 30'000;
constexpr double kLargestValue = 1e30;

// The table must run from the largest limit down, as the first one exceeded decides: 250 gives 40,
// while exactly 80 gives the finest step, 10.
double gridStepFor(double extent) {
    constexpr std::pair<double, double> kStepsAbove[] = {{300, 80}, {220, 40}, {80, 20}};
    constexpr double kFinestStep = 10;
    for (const auto& [least, step] : kStepsAbove) {
        if (extent > least)
            return step;
    }
    return kFinestStep;
}

} // namespace

// Percent keeps the defaults of the members, whose centre 51 and extent 58 show the times from -7
// to 109.
CurveViewport::CurveViewport(CurveUnits units) : m_units(units) {
    if (units == CurveUnits::Plain) {
        m_centre = kPlainCentre;
        m_extent = kPlainExtent;
        m_valueScale = 1;
    }
}

void CurveViewport::turnWheel(int delta) {
    if (delta == 0)
        return;
    // A smaller extent enlarges both axes at once, for example from 80 to 77, and it stops at 10.
    if (m_units == CurveUnits::Plain) {
        m_extent = std::max(m_extent + (delta > 0 ? -kZoomStep : kZoomStep), kLeastExtent);
        return;
    }
    // Dividing by a smaller scale spreads the values out. A step from 0.5 would reach zero, by
    // which `toPixel` could not divide, so it ends at 0.1.
    m_valueScale += delta > 0 ? -kScaleStep : kScaleStep;
    if (m_valueScale <= 0)
        m_valueScale = kLeastScale;
}

void CurveViewport::pan(QPoint pixels) {
    // The centre moves against a drag to the right and with one downwards, as pixels count down
    // and values up; either way the curve follows the pointer. Ten pixels are three units at any
    // zoom.
    m_centre += QPointF(m_units == CurveUnits::Plain ? -pixels.x() : 0, pixels.y()) * kPanPerPixel;
}

float CurveViewport::lastTime() const {
    return m_units == CurveUnits::Plain ? std::numeric_limits<float>::max() : GraphCurve::kLastTime;
}

std::pair<float, float> CurveViewport::timeAxis() const {
    if (m_units == CurveUnits::Plain)
        return {-kPlainAxisLength, kPlainAxisLength};
    return {0.F, GraphCurve::kLastTime};
}

QSizeF CurveViewport::halfSize() const {
    // At least 1 in each direction, since `toPoint` divides by it even when no size has been set.
    // Whole numbers are halved, so a width of 101 gives 50.
    return QSize(m_size.width() / 2, m_size.height() / 2).expandedTo({1, 1});
}

// With the Percent defaults and a view of 200 by 100, pixel (100, 50) is time 51 and value 39 *
// 15.5 = 604.5, and pixel (0, 0) is time -7 and value 1503.5.
GraphPoint CurveViewport::toPoint(QPoint pixel) const {
    const QSizeF half = halfSize();
    return {static_cast<float>(m_centre.x() + (pixel.x() / half.width() - 1) * m_extent),
            static_cast<float>((m_centre.y() - (pixel.y() / half.height() - 1) * m_extent) * m_valueScale)};
}

// The inverse of `toPoint`, but for the limit on far pixels.
QPointF CurveViewport::toPixel(GraphPoint point) const {
    const QSizeF half = halfSize();
    const double x = (1 + (point.x - m_centre.x()) / m_extent) * half.width();
    const double y = (1 - (double{point.y} / m_valueScale - m_centre.y()) / m_extent) * half.height();
    return {std::clamp(x, -kFarthestPixel, kFarthestPixel), std::clamp(y, -kFarthestPixel, kFarthestPixel)};
}

// The range is in units before scaling, and `scale` applies to the results alone. From -19 to 97
// with step 10 and scale 15.5, the lines run from -155 to 1395. Multiplying a count keeps rounding
// errors from adding up.
std::vector<float> CurveViewport::gridLines(double from, double to, double scale) const {
    const double step = gridStepFor(m_extent);
    std::vector<float> lines;
    for (double count = std::ceil(from / step); count * step <= to; ++count) {
        // The sum turns a negative zero into the one that a label should show.
        lines.push_back(static_cast<float>(count * step * scale + 0.0));
    }
    return lines;
}

std::vector<float> CurveViewport::gridTimes() const {
    if (m_units == CurveUnits::Percent)
        return gridLines(0, GraphCurve::kLastTime, 1);
    return gridLines(m_centre.x() - m_extent, m_centre.x() + m_extent, 1);
}

std::vector<float> CurveViewport::gridValues() const {
    return gridLines(m_centre.y() - m_extent, m_centre.y() + m_extent, m_valueScale);
}

int CurveViewport::findKnot(const GraphCurve& curve, GraphPoint position) const {
    const double reach = m_extent * kReachShare;
    const auto found = std::ranges::find_if(curve.points, [&](GraphPoint point) {
        // With extent 58 and scale 15.5 the reach is 2.9 in time and 44.95 in value, which is the
        // same distance on both axes of the view.
        return std::abs(position.x - point.x) < reach && std::abs(position.y - point.y) < reach * m_valueScale;
    });
    return found == curve.points.end() ? kNoPoint : static_cast<int>(found - curve.points.begin());
}

std::vector<GraphPoint> CurveViewport::line(const GraphCurve& curve) const {
    const std::optional<CurveEvaluator> evaluator = CurveEvaluator::createCurve(curve);
    if (!evaluator || curve.size() < 2)
        return {};
    // One unit beyond each border, so that the straight pieces to the end points begin out of
    // view.
    const double first = std::max<double>(curve.points.front().x, m_centre.x() - m_extent - 1);
    const double last = std::min<double>(curve.points.back().x, m_centre.x() + m_extent + 1);

    std::vector<GraphPoint> vertices{curve.points.front()};
    for (double time = first + kSampleStep; time < last - kSampleStep; time += kSampleStep) {
        // Where the evaluator has no value, the previous height goes on. The limit keeps the
        // number within what a float can hold.
        double value = std::clamp(evaluator->getValue(time).value_or(vertices.back().y), -kLargestValue, kLargestValue);
        if (curve.bounds)
            value = std::max<double>(std::min<double>(value, curve.bounds->top), curve.bounds->bottom);
        vertices.push_back({static_cast<float>(time), static_cast<float>(value)});
    }
    vertices.push_back(curve.points.back());
    return vertices;
}

} // namespace tessarine::level
