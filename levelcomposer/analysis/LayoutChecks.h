#pragma once

// The checks of the project analyser. Each gives false when it was cancelled, and leaves the lines written until then.

#include "levelcomposer/analysis/AnalysisReport.h"
#include "project/model/items/Layout.h"
#include "project/storage/resources/ProjectResources.h"

namespace tessarine::level {

/// How many objects of each type there are at and below `roots`. With `allTypes`, also the types that have none.
bool countObjects(AnalysisReport& report, const Layout& layout, const QList<SceneObject*>& roots, bool allTypes);

/// The images that more than one screen uses. One that appears only after a click does not count.
bool reportSharedImages(AnalysisReport& report, const Layout& layout, const ProjectResources& resources);

/// The empty states and unset object references of each state machine, and its size.
bool checkMachines(AnalysisReport& report, const QList<Screen*>& screens, bool firstState);

/// The images of each screen with their memory and their users, and a table of the totals.
bool reportScreenImages(AnalysisReport& report, const QList<Screen*>& screens, const ResourceBase& base);

inline constexpr qint64 kBytesPerPixel = 4;

/// To six significant digits.
[[nodiscard]] QString megabytesText(qint64 bytes);

} // namespace tessarine::level
