#pragma once

#include "levelcomposer/history/ProjectStructure.h"

namespace tessarine::level {

/// A copy of an object, scene, screen or folder of `layout` with all below it, whose references to what was copied
/// with it lead to the copies. A copied screen goes on sharing its shared scenes. Empty when the ids cannot be had.
[[nodiscard]] DetachedItem copyItem(const PropertyOwner& item, Layout& layout, CopyIds& ids);

/// Gives the other layouts copies of their own versions of the scene, under the ids that its copy has here. They are on
/// no screen until the layouts are synchronised. False when the ids cannot be had.
[[nodiscard]] bool copyInOtherLayouts(const Scene& scene, const IdMap& copiedIds);

/// How many ids that copy takes.
[[nodiscard]] int countCopiedIds(const PropertyOwner& item, const Layout& layout);

} // namespace tessarine::level
