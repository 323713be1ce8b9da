#pragma once

#include "assetcomposer/base/TProject.h"

#include <QMap>

namespace tessarine::assets {

struct ImportResult {
    /// The old and the new id of each resource that has another here; for fonts these are font ids.
    QMap<int, int> newIds;
    /// Whether every resource is in the stored base.
    bool complete = false;
};

/// Takes the resources that an import file of LevelComposer lists into the project's first base.
[[nodiscard]] ImportResult importResources(TProject& project, const QString& filePath);

} // namespace tessarine::assets
