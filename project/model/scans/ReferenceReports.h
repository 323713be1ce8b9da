#pragma once

// Where in a layout an id is used, in lines for the user.

#include "project/model/items/Layout.h"
#include "project/model/scans/ReferenceScans.h"

namespace tessarine::level {

/// Under which of its screens a shared scene is reported.
enum class SharedScenes { FirstScreen, EveryScreen };

/// The reference lines of each of the ids that has any, screen after screen by rising id.
[[nodiscard]] QHash<int, QStringList> findReferences(const Layout& layout, UsageKind kind, const QList<int>& ids,
                                                     SharedScenes shared, ScanOptions options = {});

/// By rising id, the scenes and screens that refer to a resource or a text. Images of "chr" blocks do not count.
[[nodiscard]] QList<Scene*> getScenesUsingResource(const Layout& layout, UsageKind kind, int id);
[[nodiscard]] QList<Screen*> getScreensUsingResource(const Layout& layout, UsageKind kind, int id);

} // namespace tessarine::level
