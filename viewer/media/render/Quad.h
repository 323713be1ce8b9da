#pragma once

#include "viewer/media/render/RenderTypes.h"

namespace tessarine::viewer {

[[nodiscard]] inline bool contains(const QuadPoints& corners, GVec2f point) {
    // Inside when a line from the point to the right crosses an odd number of sides.
    bool inside = false;
    IGVector3 from = corners.back();
    for (const IGVector3 to : corners) {
        if ((from.y > point.y) != (to.y > point.y) &&
            point.x < from.x + (to.x - from.x) * (point.y - from.y) / (to.y - from.y))
            inside = !inside;
        from = to;
    }
    return inside;
}

} // namespace tessarine::viewer
