#pragma once

#include "project/model/items/SceneObject.h"

namespace tessarine::level {

/// Makes `target` and its descendants match the same object of another layout: all of them when `full`, else those
/// that have "sync". A scene keeps its own values. True when anything changed; nothing is marked.
bool syncWith(SceneObject& target, const SceneObject& source, bool full);

} // namespace tessarine::level
