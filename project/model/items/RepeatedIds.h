#pragma once

#include "project/model/items/Layout.h"

#include <functional>

namespace tessarine::level {

/// Gives the objects that share an id, as two that were made in two clones of a project, ids of their own: the first
/// keeps it, and each other gets the same new one in every layout. What it says of itself and its parts follows.
void renumberRepeated(const std::vector<std::unique_ptr<Layout>>& layouts, const std::function<int()>& createId);

} // namespace tessarine::level
