#pragma once

#include "common/files/Result.h"
#include "project/model/ModelContext.h"

namespace tessarine::level {

/// Gives the pictures and texts that the XML level files below a folder name their new ids. All else stays as it is.
Status renumberLevelFiles(const QString& folder, const IdMap& resourceIds, const IdMap& textIds);

} // namespace tessarine::level
