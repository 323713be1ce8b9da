#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

/// For the classes that also stop taking input once they have faded out.
[[nodiscard]] inline bool canBeTouched(const GObject& object) {
    constexpr float kFaintestAlpha = 0.01F;
    return object.takesInput() && object.alpha() > kFaintestAlpha;
}

} // namespace tessarine::viewer
