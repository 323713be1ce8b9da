#pragma once

#include "project/storage/ProjectDataManager.h"

namespace tessarine::level {

/// Gives an item folder copies of the resources and texts that the items use, each with a base of its own.
/// False when the folder has resources already, and after a failure, which is reported.
[[nodiscard]] bool exportItemResources(ProjectDataManager& storage, const QList<PropertyOwner*>& items,
                                       const QString& folder);

} // namespace tessarine::level
