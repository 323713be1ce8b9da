#pragma once

#include "project/model/scans/ReferenceScans.h"
#include "project/storage/StorageContext.h"

namespace tessarine::level {

struct ShownResources : ResIds {
    /// The ids that the fonts have in the resource base.
    IdList fonts;
};

/// All that the game shows and plays in any layout, whether an object, a tile map or the loading screen names it.
[[nodiscard]] ShownResources shownResources(const StorageContext& context);

} // namespace tessarine::level
