#pragma once

#include "common/files/qt/KnownFile.h"
#include "project/storage/ProjectDataManager.h"

namespace tessarine::level {

/// Brings the file of the resource base in line with the loaded records, after a backup. The file is AssetComposer's:
/// whatever the records do not speak of stays in it, and nothing is deleted. A failure is reported, such as a version
/// that AssetComposer has saved since they were loaded from `known`.
[[nodiscard]] bool saveVova(ProjectDataManager& storage, const KnownFile& known);

} // namespace tessarine::level
