#pragma once

#include "levelcomposer/editors/core/curves/GraphCurve.h"

namespace tessarine::level {

/// The values of a curve between its points, as they were when it was made. Two points give a line whatever the type,
/// and three a parabola unless the curve is linear.
class CurveEvaluator {
public:
    /// Nothing for a type that has no evaluator.
    [[nodiscard]] static std::optional<CurveEvaluator> createCurve(const GraphCurve& curve);

    /// Nothing with fewer than two points, and with points that do not suit the type.
    [[nodiscard]] std::optional<double> getValue(double x) const;

private:
    explicit CurveEvaluator(const GraphCurve& curve);

    GraphCurveType m_type;
    std::vector<double> m_times;
    std::vector<double> m_values;
    /// Of a cubic spline that could be set up.
    std::optional<std::vector<double>> m_curvatures;
};

} // namespace tessarine::level
