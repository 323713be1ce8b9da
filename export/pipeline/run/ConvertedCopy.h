#pragma once

// The copies between an export folder, its converted copy `pvrFolder` and earlier exports.

#include "common/environment/EditorProjectOptions.h"
#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// In "common": the project that an export comes from, by its place on this machine.
inline constexpr char kOriginFileName[] = "fromProject.ini";

/// Merges a folder into another and reports a failure.
[[nodiscard]] bool copyExportFolder(ExportContext& context, const QString& source, const QString& target);

/// Begins the converted copy with the resources; other exports may lie beside them.
[[nodiscard]] bool copyExportedResources(ExportContext& context, const QString& pvrFolder);

/// For an express export: takes both "common" folders from the last full one.
[[nodiscard]] bool copyPreviousResources(ExportContext& context, const PlatformExportPaths& previous,
                                         const QString& pvrFolder);

/// Gives the converted copy the layouts' folders, and both folders the name of the project that they come from.
[[nodiscard]] bool copyPlatformFolders(ExportContext& context, const QString& pvrFolder);

} // namespace tessarine::exporting
