#pragma once

#include "assetcomposer/base/TProject.h"

#include <QMap>

namespace tessarine::assets {

/// Takes the resources that an import file of LevelComposer lists into the project's first base.
/// Gives, for each that has another id here, the old id and the new; for fonts these are font ids.
[[nodiscard]] QMap<int, int> importResources(TProject& project, const QString& filePath);

} // namespace tessarine::assets
