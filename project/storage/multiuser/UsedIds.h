#pragma once

#include "project/storage/StorageContext.h"

namespace tessarine::level {

/// Keeps an id that was met in a shared project from its new items, and the stored counter above it.
void noteUsedId(StorageContext& context, int id);
/// The same for all that somebody has written since this program read it. A checkout brings ids that the shared counter
/// has yet to reach.
void noteUsedIdsOnDisk(StorageContext& context);

} // namespace tessarine::level
