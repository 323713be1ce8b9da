#pragma once

#include "viewer/base/Math.h"

#include <string>
#include <vector>

namespace tessarine::viewer::hidden {

/// The shape of a curve that a designer drew from left to right, to be laid between any two points.
class FlightPath {
public:
    /// From the "key" of a spline command: x, y, x, y and so on.
    explicit FlightPath(std::string_view key);

    /// The curve stretched and turned to run from one point to the other, as a new "key".
    [[nodiscard]] std::string buildSplineKey(GVec2f from, GVec2f to) const;

private:
    std::vector<GVec2f> m_offsets;
    /// The farthest that it gets to the right, in whole pixels.
    float m_reach = 0;
};

} // namespace tessarine::viewer::hidden
