#pragma once

#include "levelcomposer/analysis/DependenceNode.h"

namespace tessarine::level {

/// Leaves the root at the origin and puts each level of its tree on a wider ring. The children of a node are reordered
/// so that the heavy ones lie far apart.
void layoutRadially(DependenceNode& root);

} // namespace tessarine::level
