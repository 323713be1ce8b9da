#pragma once

#include "levelcomposer/history/ProjectStructure.h"

namespace tessarine::level {

/// A copy of an object, scene, screen or folder of `layout` with all below it, whose references to what was copied
/// with it lead to the copies. A copied screen goes on sharing its shared scenes. Empty when the ids cannot be had.
[[nodiscard]] DetachedItem copyItem(const PropertyOwner& item, Layout& layout, CopyIds& ids);

/// Tells the user, if any were left out of what has been pasted or imported, since a game has only one of their type.
void reportLeftOut(Prompts& prompts, const QStringList& names);

/// Puts the copy of an object where its original is drawn.
void keepGlobalPosition(SceneObject& copy, const SceneObject& source, const SceneObject& parent);

/// For a copy that is to come under `parent`. Gives the other layouts copies of their own versions of the item, under
/// the ids that it has here, and adds to these what only they have. Screens and scenes are shown once the layouts are
/// synchronised. False when the ids cannot be had.
[[nodiscard]] bool copyInOtherLayouts(const PropertyOwner& item, const DetachedItem& copy, const PropertyOwner& parent,
                                      IdMap& copiedIds);
/// The same for a new item that no other layout has. They get all of it, as a new layout takes over everything.
void addInOtherLayouts(const DetachedItem& item, const PropertyOwner& parent);

/// How many ids the copies of an item take, in all layouts together.
[[nodiscard]] int countCopiedIds(const PropertyOwner& item);

} // namespace tessarine::level
