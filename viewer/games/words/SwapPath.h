#pragma once

#include "viewer/base/Math.h"

#include <string>
#include <vector>

namespace tessarine::viewer {
class GData;
}

namespace tessarine::viewer::words {

/// The shape of a letter's flight, as the designer drew it in the state "swap" of the letter machine.
class SwapPath {
public:
    /// A machine without such a shape is logged, and gives a straight line.
    explicit SwapPath(const GData& machine);

    /// The shape stretched and turned between two points, as the key of a spline.
    [[nodiscard]] std::string between(GVec2f from, GVec2f to) const;

private:
    /// From the first point.
    std::vector<GVec2f> m_offsets;
    float m_length = 0;
};

} // namespace tessarine::viewer::words
