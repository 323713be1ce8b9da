#pragma once

#include "project/model/items/SceneObject.h"

namespace tessarine::level {

/// The game gives groups no place of their own: what lies in one stands as if it lay beside it.
[[nodiscard]] inline bool hasPlace(const SceneObject& object) {
    return object.type() != QLatin1String("group");
}

} // namespace tessarine::level
