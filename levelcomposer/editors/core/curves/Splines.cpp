/*
 * Evaluates linear, quadratic and cubic curves through given points, and prepares the cubic ones.
 * A cubic spline takes two steps: spline_cubic_set builds a tridiagonal system from the points and
 * the two end conditions and solves it for the second derivatives, which spline_cubic_val then
 * takes as `ypp` along with the same `t` and `y`. Nothing is kept between calls. The linear and
 * cubic evaluations check nothing, so the caller must pass spans of equal length with two points
 * or more.
 */
#include "levelcomposer/editors/core/curves/Splines.h"

#include <QStringList>

#include <algorithm>
#include <iostream>

namespace tessarine::level::splines {
namespace {

using Code = Boundary::Code;

// The result converts to an empty optional of whatever type the caller returns, so a refusal fits
// in one return statement.
std::nullopt_t refuse(const char* routine, const QStringList& lines) {
    std::cout << '\n' << routine << " - Fatal error!\n";
    for (const QString& line : lines)
        std::cout << "  " << line.toStdString() << '\n';
    return std::nullopt;
}

std::nullopt_t refuseCubic(const QStringList& lines) {
    return refuse("SPLINE_CUBIC_SET", lines);
}

QString inputValue(int value) {
    return QString("The input value is %1.").arg(value);
}

/// The piece that holds `x`; the first or the last for an `x` outside.
std::size_t intervalOf(Numbers t, double x) {
    // The search leaves out the first and the last point, which keeps the result between 0 and
    // size - 2. With t = {0, 1, 2}, x = -3 gives piece 0 and x = 5 gives piece 1; x = 1 belongs to
    // the piece on its right, 1.
    return std::upper_bound(t.begin() + 1, t.end() - 1, x) - t.begin() - 1;
}

double chordSlope(Numbers t, Numbers y, std::size_t interval) {
    return (y[interval + 1] - y[interval]) / (t[interval + 1] - t[interval]);
}

/// The equation of the first point. That of the last one is its mirror image, with `direction` -1.
std::optional<BandRow> endRow(Boundary boundary, double width, double slope, double direction) {
    switch (boundary.code) {
    case Code::EqualCurvatures:
        // Says x[0] - x[1] = 0, so the curvature is constant over the end piece.
        return BandRow{.diagonal = 1, .super = -1};
    case Code::Slope:
        // Makes the slope of the end piece equal boundary.value at its outer point. The right side
        // is chord slope minus wanted slope at the beginning and the reverse at the end, hence the
        // sign.
        return BandRow{.diagonal = width / 3, .super = width / 6, .right = direction * (slope - boundary.value)};
    case Code::Curvature:
        return BandRow{.diagonal = 1, .right = boundary.value};
    }
    // Reached by a code outside the enumeration, such as a number cast to it.
    return std::nullopt;
}

} // namespace

Sample spline_linear_val(Numbers t, Numbers y, double x) {
    const std::size_t left = intervalOf(t, x);
    const double slope = chordSlope(t, y, left);
    return {y[left] + (x - t[left]) * slope, slope};
}

std::optional<Sample> spline_quadratic_val(Numbers t, Numbers y, double x) {
    constexpr auto kRoutine = "SPLINE_QUADRATIC_VAL";
    if (t.size() < 3)
        return refuse(kRoutine, {"NDATA < 3."});
    if (t.size() % 2 == 0)
        return refuse(kRoutine, {"NDATA must be odd."});
    // Rounds down to the even point where a parabola starts: piece 3 gives 2, so points 2, 3 and 4
    // are used. The odd number of points keeps left + 2 in range.
    const std::size_t left = intervalOf(t, x) / 2 * 2;
    const double t1 = t[left];
    const double t2 = t[left + 1];
    const double t3 = t[left + 2];
    if (t2 <= t1 || t3 <= t2)
        return refuse(kRoutine, {"T2 <= T1 or T3 <= T2."});

    const double first = chordSlope(t, y, left);
    // Newton's divided differences. For the points (0, 0), (1, 1), (2, 4), `first` and `second`
    // are both 1, and x = 3 gives 3 * (1 + 2 * 1) = 9 with slope 6.
    const double second = ((y[left + 2] - y[left]) / (t3 - t1) - first) / (t3 - t2);
    return Sample{y[left] + (x - t1) * (first + (x - t2) * second), first + second * (2 * x - t1 - t2)};
}

std::optional<std::vector<double>> spline_cubic_set(Numbers t, Numbers y, Boundary begin, Boundary end) {
    const std::size_t n = t.size();
    if (n < 2)
        return refuseCubic({"The number of data points N must be at least 2.", inputValue(static_cast<int>(n))});
    // Equal neighbours count as a fall too, since their distance of 0 would be a divisor further
    // down.
    if (const auto fall = std::ranges::adjacent_find(t, std::greater_equal()); fall != t.end()) {
        const auto knot = [&](auto at) { return QString("T(%1) = %2").arg(at - t.begin()).arg(*at); };
        return refuseCubic({"The knots must be strictly increasing, but", knot(fall), knot(fall + 1)});
    }

    const std::optional<BandRow> first = endRow(begin, t[1] - t[0], chordSlope(t, y, 0), 1);
    const std::optional<BandRow> last = endRow(end, t[n - 1] - t[n - 2], chordSlope(t, y, n - 2), -1);
    if (!first)
        return refuseCubic({"IBCBEG must be 0, 1 or 2.", inputValue(static_cast<int>(begin.code))});
    if (!last)
        return refuseCubic({"IBCEND must be 0, 1 or 2.", inputValue(static_cast<int>(end.code))});
    // Both equations would say that the two curvatures are equal, and elimination would end on a
    // diagonal of 0. Zeros give the straight line.
    if (n == 2 && begin.code == Code::EqualCurvatures && end.code == Code::EqualCurvatures)
        return std::vector<double>(n);

    std::vector<BandRow> rows{*first};
    for (std::size_t i = 1; i + 1 < n; ++i) {
        // Makes the slopes of the two adjoining pieces agree at point i. For the points (0, 0),
        // (1, 1), (2, 4) the row is 1/6, 2/3, 1/6 = 2, and with curvature 0 at both ends the
        // middle one becomes 3.
        rows.push_back({(t[i] - t[i - 1]) / 6, (t[i + 1] - t[i - 1]) / 3, (t[i + 1] - t[i]) / 6,
                        chordSlope(t, y, i) - chordSlope(t, y, i - 1)});
    }
    rows.push_back({.sub = last->super, .diagonal = last->diagonal, .right = last->right});
    std::optional<std::vector<double>> solution = solve_tridiagonal(std::move(rows));
    return solution ? solution : refuseCubic({"The linear system could not be solved."});
}

Sample spline_cubic_val(Numbers t, Numbers y, Numbers ypp, double x) {
    const std::size_t left = intervalOf(t, x);
    const double dt = x - t[left];
    const double width = t[left + 1] - t[left];
    // The slope at the left point, from which the cubic is expanded in powers of dt. With ypp =
    // {0, 3, 0} for the points above, the first piece starts with 1 - 3/6 = 0.5, and x = 0.5 gives
    // 0.3125.
    const double startSlope = chordSlope(t, y, left) - (ypp[left + 1] / 6 + ypp[left] / 3) * width;
    const double jerk = (ypp[left + 1] - ypp[left]) / width;
    return {y[left] + dt * (startSlope + dt * (ypp[left] / 2 + dt * jerk / 6)),
            startSlope + dt * (ypp[left] + dt * jerk / 2), ypp[left] + dt * jerk};
}

std::optional<std::vector<double>> solve_tridiagonal(std::vector<BandRow> rows) {
    if (std::ranges::any_of(rows, [](const BandRow& row) { return row.diagonal == 0; }))
        return std::nullopt;
    // Subtracts the multiple of the row before that cancels `sub`, going downwards because each
    // step needs the already reduced row above.
    for (std::size_t i = 1; i < rows.size(); ++i) {
        const double factor = rows[i].sub / rows[i - 1].diagonal;
        rows[i].diagonal -= factor * rows[i - 1].super;
        rows[i].right -= factor * rows[i - 1].right;
    }
    std::vector<double> x(rows.size());
    // Solves from the last row upwards. Starting with 0 makes the `super` of the last row, which
    // has no neighbour, count for nothing.
    double following = 0;
    for (std::size_t i = rows.size(); i-- > 0;)
        following = x[i] = (rows[i].right - rows[i].super * following) / rows[i].diagonal;
    return x;
}

} // namespace tessarine::level::splines
