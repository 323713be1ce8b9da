#pragma once

#include "project/model/items/Scene.h"

#include <functional>

namespace tessarine::level {

/// Gives the objects that share an id, as two that were made in two clones of a project, ids of their own: the first
/// keeps it, and each other gets the same new one in every layout. What it says of itself and its parts follows.
/// `copies` are the objects of each layout, or of its copy of one scene; the `taken` ids belong to others. True when
/// that has changed any.
bool renumberRepeated(const std::vector<QVector<SceneObject*>>& copies, const std::function<int()>& createId,
                      const QSet<int>& taken = {});

} // namespace tessarine::level
