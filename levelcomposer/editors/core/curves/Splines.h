#pragma once

// Interpolation through points (t[i], y[i]) of ascending t. Beyond its ends a curve goes on as its end pieces do.
// Points that a routine cannot work with are reported on the standard output, and it gives nothing.

#include <optional>
#include <span>
#include <vector>

namespace tessarine::level::splines {

using Numbers = std::span<const double>;

struct Sample {
    double value = 0;
    double slope = 0;
    /// Only of a cubic spline.
    double curvature = 0;
};

/// What holds at one end of a cubic spline.
struct Boundary {
    enum class Code { EqualCurvatures = 0, Slope = 1, Curvature = 2 };

    Code code = Code::Curvature;
    double value = 0;
};

/// One equation: sub * x[i - 1] + diagonal * x[i] + super * x[i + 1] = right.
struct BandRow {
    double sub = 0;
    double diagonal = 0;
    double super = 0;
    double right = 0;
};

/// For two points or more.
[[nodiscard]] Sample spline_linear_val(Numbers t, Numbers y, double x);
/// Parabolas through the points 0 to 2, 2 to 4 and so on, of which there must be an odd number.
[[nodiscard]] std::optional<Sample> spline_quadratic_val(Numbers t, Numbers y, double x);
/// The second derivatives of the cubic spline at its points.
[[nodiscard]] std::optional<std::vector<double>> spline_cubic_set(Numbers t, Numbers y, Boundary begin = {},
                                                                  Boundary end = {});
[[nodiscard]] Sample spline_cubic_val(Numbers t, Numbers y, Numbers ypp, double x);
/// Without pivoting; nothing when a diagonal entry is 0.
[[nodiscard]] std::optional<std::vector<double>> solve_tridiagonal(std::vector<BandRow> rows);

} // namespace tessarine::level::splines
