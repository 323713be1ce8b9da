/*
 * Checks the curve mathematics from the spline functions up to the curve that a user drags. The
 * evaluator tests go through createCurve and getValue, while the spline tests call the functions
 * directly with samples of known polynomials, so that the expected values, slopes and curvatures
 * can be worked out by hand. Bad input has to give an empty result, and the spline functions also
 * explain it on standard output. The last test covers how a dragged point and the drawn line are
 * held within limits.
 */
#include "tests/support/qt/QtTesting.h"

#include "levelcomposer/editors/core/curves/CurveEvaluator.h"
#include "levelcomposer/editors/core/curves/CurveViewport.h"
#include "levelcomposer/editors/core/curves/Splines.h"

namespace tessarine::level {
namespace {

using namespace splines;
using enum GraphCurveType;
using Points = std::vector<GraphPoint>;
using Code = Boundary::Code;

TEST(CurveEvaluator, EachTypeInterpolatesAsItsPointsAllow) {
    const Points zigzag{{0, 0}, {1, 1}, {2, 0}, {3, 1}, {4, 0}};
    // Two points give a straight line that goes on outside them: slope 2 makes 6 at x = 3. Three
    // points give a parabola, here x * x. The cubic through four points has no curvature at its
    // ends and -1.2 at both inner points, hence 1 + 2.4 / 16 = 1.15 in the middle. The quadratic
    // type joins parabolas over three points each, x * (2 - x) = 0.75 at 1.5, and so has no value
    // for an even count above two.
    const std::tuple<GraphCurveType, Points, double, std::optional<double>> cases[] = {
        {Linear, {{1, 1}}, 1, std::nullopt},
        {Cubic, {{0, 0}, {2, 4}}, 3, 6},
        {Quadratic, {{0, 0}, {2, 4}}, -1, -2},
        {Linear, zigzag, 2.25, 0.25},
        {Cubic, {{0, 0}, {1, 1}, {3, 9}}, 2, 4},
        {Quadratic, zigzag, 1.5, 0.75},
        {Cubic, {{0, 0}, {1, 1}, {2, 1}, {3, 0}}, 1.5, 1.15},
        {Quadratic, {{0, 0}, {1, 1}, {2, 1}, {3, 0}}, 1, std::nullopt},
        {Cubic, {{0, 0}, {1, 1}, {1, 2}, {3, 0}}, 1, std::nullopt},
    };
    for (const auto& [type, points, x, expected] : cases) {
        const std::optional<double> value = CurveEvaluator::createCurve({.type = type, .points = points})->getValue(x);
        // Both sides must agree on having a value first, because the next check turns a missing
        // one into 0.
        ASSERT_EQ(value.has_value(), expected.has_value()) << points.size() << " points at " << x;
        EXPECT_NEAR(value.value_or(0), expected.value_or(0), 1e-9) << points.size() << " points at " << x;
    }
    EXPECT_FALSE(CurveEvaluator::createCurve({.type = static_cast<GraphCurveType>(3)}));
}

TEST(Splines, TheRightBoundariesGiveBackAPolynomial) {
    const std::vector<double> t{0, 1, 3, 4};
    const std::vector<double> cubes{0, 1, 27, 64};
    // For the cube of t the slope is 3 * t * t and the curvature 6 * t, so the ends have slopes 0
    // and 48 and curvatures 0 and 24. At t = 2 this gives 8, 12 and 12.
    for (const auto& [begin, end] : {std::pair(Boundary{Code::Slope, 0}, Boundary{Code::Curvature, 24}),
                                     std::pair(Boundary{Code::Curvature, 0}, Boundary{Code::Slope, 48})}) {
        const Sample sample = spline_cubic_val(t, cubes, *spline_cubic_set(t, cubes, begin, end), 2);
        EXPECT_THAT(sample, testing::FieldsAre(testing::DoubleNear(8, 1e-9), testing::DoubleNear(12, 1e-9),
                                               testing::DoubleNear(12, 1e-9)));
    }
    const std::vector<double> squares{0, 1, 9, 16};
    const Boundary equal{Code::EqualCurvatures};
    // The result holds the second derivative at each knot, which is 2 everywhere for a square.
    EXPECT_THAT(*spline_cubic_set(t, squares, equal, equal), testing::Each(testing::DoubleNear(2, 1e-9)));
    // A single interval with equal curvatures is a straight line, so both second derivatives are
    // 0.
    EXPECT_EQ(spline_cubic_set(Numbers(t).first(2), squares, equal, equal), std::vector<double>(2));
    EXPECT_DOUBLE_EQ(spline_quadratic_val(Numbers(t).first(3), squares, 2)->slope, 4);
}

TEST(Splines, BadPointsAreExplainedAndGiveNothing) {
    const std::vector<double> t{0, 2.5, 2.5};
    testing::internal::CaptureStdout();
    // The chain reaches its next call only if the one before gave nothing, so the messages appear
    // in the order of the calls. The last call adds none.
    EXPECT_FALSE(spline_cubic_set(t, t) || spline_quadratic_val(t, t, 1) ||
                 spline_cubic_set(Numbers(t).first(2), t, {}, {static_cast<Code>(5)}) || solve_tridiagonal({{}}));
    EXPECT_EQ(
        testing::internal::GetCapturedStdout(),
        "\nSPLINE_CUBIC_SET - Fatal error!\n  The knots must be strictly increasing, but\n  T(1) = 2.5\n  T(2) = 2.5\n"
        "\nSPLINE_QUADRATIC_VAL - Fatal error!\n  T2 <= T1 or T3 <= T2.\n"
        "\nSPLINE_CUBIC_SET - Fatal error!\n  IBCEND must be 0, 1 or 2.\n  The input value is 5.\n");
}

TEST(GraphCurve, ADraggedPointStaysBetweenItsNeighboursAndInsideTheBounds) {
    // A point keeps at least one unit from its neighbours, and the limit is a whole number: below
    // 70.5 it is 69, above 10 it is 11. A position within the limits is not rounded. Without
    // bounds of its own the curve runs from 0 to 100.
    const std::tuple<int, float, float> cases[] = {{1, 33.7F, 33.7F}, {1, 90, 69}, {1, 70.2F, 69},
                                                   {1, 10.5F, 11},    {0, -5, 0},  {3, 140, 100}};
    for (const auto& [index, to, expected] : cases) {
        GraphCurve curve{.points = {{10, 0}, {30, 0}, {70.5F, 0}, {90, 0}}};
        curve.movePoint(index, {to, 7});
        EXPECT_EQ(curve.points[index], (GraphPoint{expected, 7})) << to;
    }

    GraphCurve bounded{.points = {{10, 0}, {30, 50}}, .bounds = GraphCurve::Bounds{.left = 5, .top = 20, .right = 40}};
    bounded.movePoint(0, {0, -9});
    EXPECT_EQ(bounded.points[0], (GraphPoint{5, 0}));
    const Points line = CurveViewport().line(bounded);
    // The second point lies at 50, above the top of 20, and the line is cut to the top there.
    EXPECT_EQ(line[line.size() - 2].y, 20);
}

} // namespace
} // namespace tessarine::level
