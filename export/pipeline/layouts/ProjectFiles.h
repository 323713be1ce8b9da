#pragma once

// The files of a project that are no resources, and are copied as they are.

#include "export/assets/state/ExportContext.h"
#include "project/storage/project/ObjectFiles.h"

namespace tessarine::exporting {

/// False, with a report, when the file exists and could not be copied.
[[nodiscard]] bool copyBuildFile(ExportReporter& reporter, const QString& name, const QString& fromFolder,
                                 const QStringList& toFolders);
/// Warns of those files that the folder does not hold, and of those that are damaged.
void warnOfUnusable(ExportReporter& reporter, const QString& folder, const QStringList& names);

/// Copies the data files that the layout's objects name, and the levels that no additional pack holds.
[[nodiscard]] bool copyLevelFiles(ExportContext& context, const level::Layout& layout, const QString& targetFolder);

/// Puts a fresh copy of the project's "viewer.db", if it has one, above the export's resource folder.
[[nodiscard]] bool copyModelsDatabase(ExportContext& context);

} // namespace tessarine::exporting
