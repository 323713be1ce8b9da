#pragma once

#include "viewer/base/Math.h"

namespace tessarine::viewer {

/// Stretches or shortens a vector. One without a direction stays as it is.
inline void setLength(GVec2f& vector, float length) {
    if (const float present = vector.length(); present > 0)
        vector = {vector.x / present * length, vector.y / present * length};
}

} // namespace tessarine::viewer
