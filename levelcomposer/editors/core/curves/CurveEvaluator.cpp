/*
 * Copies a curve's points into separate lists of times and values, settles in the constructor
 * which kind of interpolation suits their number, and hands each request to the matching spline
 * function.
 */
#include "levelcomposer/editors/core/curves/CurveEvaluator.h"

#include "levelcomposer/editors/core/curves/Splines.h"

namespace tessarine::level {
namespace {

constexpr int kPointsOfLine = 2;
constexpr int kPointsOfParabola = 3;

} // namespace

std::optional<CurveEvaluator> CurveEvaluator::createCurve(const GraphCurve& curve) {
    // Relies on the order of the enumerators, from Cubic as 0 to Linear as 2; a stored number such
    // as 3 gets no evaluator.
    if (curve.type < GraphCurveType::Cubic || curve.type > GraphCurveType::Linear)
        return std::nullopt;
    return CurveEvaluator(curve);
}

CurveEvaluator::CurveEvaluator(const GraphCurve& curve) : m_type(curve.type) {
    for (const GraphPoint& point : curve.points) {
        m_times.push_back(point.x);
        m_values.push_back(point.y);
    }
    // The count of points outranks the type: a cubic curve becomes a line with two points and a
    // parabola with three, and its curvatures are worked out only from four on.
    if (curve.size() == kPointsOfLine)
        m_type = GraphCurveType::Linear;
    else if (m_type == GraphCurveType::Cubic && curve.size() == kPointsOfParabola)
        m_type = GraphCurveType::Quadratic;
    else if (m_type == GraphCurveType::Cubic && curve.size() > kPointsOfParabola)
        m_curvatures = splines::spline_cubic_set(m_times, m_values);
}

std::optional<double> CurveEvaluator::getValue(double x) const {
    if (m_times.size() < kPointsOfLine)
        return std::nullopt;
    std::optional<splines::Sample> sample;
    if (m_type == GraphCurveType::Linear)
        sample = splines::spline_linear_val(m_times, m_values, x);
    else if (m_type == GraphCurveType::Quadratic)
        sample = splines::spline_quadratic_val(m_times, m_values, x);
    else if (m_curvatures)
        sample = splines::spline_cubic_val(m_times, m_values, *m_curvatures, x);
    return sample ? std::optional(sample->value) : std::nullopt;
}

} // namespace tessarine::level
