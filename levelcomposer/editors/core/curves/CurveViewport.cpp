#include "levelcomposer/editors/core/curves/CurveViewport.h"

#include "levelcomposer/editors/core/curves/CurveEvaluator.h"

#include <algorithm>
#include <cmath>

namespace tessarine::level {
namespace {

constexpr double kCentreX = 51;
/// From the centre to each border.
constexpr double kExtent = 58;
constexpr double kReach = kExtent / 20;
constexpr float kScaleStep = 0.5;
constexpr float kLeastScale = 0.1F;
constexpr float kPanPerPixel = 0.3F;
constexpr double kSampleStep = 0.1;
constexpr double kFarthestPixel = 30'000;
constexpr double kLargestValue = 1e30;

} // namespace

void CurveViewport::turnWheel(int delta) {
    if (delta != 0)
        m_valueScale += delta > 0 ? -kScaleStep : kScaleStep;
    if (m_valueScale <= 0)
        m_valueScale = kLeastScale;
}

void CurveViewport::pan(int pixelsDown) {
    m_centreY += static_cast<float>(pixelsDown) * kPanPerPixel;
}

QSizeF CurveViewport::halfSize() const {
    return QSize(m_size.width() / 2, m_size.height() / 2).expandedTo({1, 1});
}

GraphPoint CurveViewport::toPoint(QPoint pixel) const {
    const QSizeF half = halfSize();
    return {static_cast<float>(kCentreX + (pixel.x() / half.width() - 1) * kExtent),
            static_cast<float>((m_centreY - (pixel.y() / half.height() - 1) * kExtent) * m_valueScale)};
}

QPointF CurveViewport::toPixel(GraphPoint point) const {
    const QSizeF half = halfSize();
    const double x = (1 + (point.x - kCentreX) / kExtent) * half.width();
    const double y = (1 - (double{point.y} / m_valueScale - m_centreY) / kExtent) * half.height();
    return {std::clamp(x, -kFarthestPixel, kFarthestPixel), std::clamp(y, -kFarthestPixel, kFarthestPixel)};
}

std::vector<float> CurveViewport::gridValues() const {
    std::vector<float> values;
    for (double step = std::ceil((m_centreY - kExtent) / kGridStep); step * kGridStep <= m_centreY + kExtent; ++step) {
        // The sum turns a negative zero into the one that a label should show.
        values.push_back(static_cast<float>(step * kGridStep * m_valueScale + 0.0));
    }
    return values;
}

int CurveViewport::findKnot(const GraphCurve& curve, GraphPoint position) const {
    const auto found = std::ranges::find_if(curve.points, [&](GraphPoint point) {
        return std::abs(position.x - point.x) < kReach && std::abs(position.y - point.y) < kReach * m_valueScale;
    });
    return found == curve.points.end() ? kNoPoint : static_cast<int>(found - curve.points.begin());
}

std::vector<GraphPoint> CurveViewport::line(const GraphCurve& curve) const {
    const std::optional<CurveEvaluator> evaluator = CurveEvaluator::createCurve(curve);
    if (!evaluator || curve.size() < 2)
        return {};
    const double first = std::max<double>(curve.points.front().x, kCentreX - kExtent - 1);
    const double last = std::min<double>(curve.points.back().x, kCentreX + kExtent + 1);

    std::vector<GraphPoint> vertices{curve.points.front()};
    for (double time = first + kSampleStep; time < last - kSampleStep; time += kSampleStep) {
        double value = std::clamp(evaluator->getValue(time).value_or(vertices.back().y), -kLargestValue, kLargestValue);
        if (curve.bounds)
            value = std::max<double>(std::min<double>(value, curve.bounds->top), curve.bounds->bottom);
        vertices.push_back({static_cast<float>(time), static_cast<float>(value)});
    }
    vertices.push_back(curve.points.back());
    return vertices;
}

} // namespace tessarine::level
