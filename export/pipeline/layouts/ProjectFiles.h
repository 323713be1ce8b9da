#pragma once

// The files of a project that are no resources, and are copied as they are.

#include "export/assets/state/ExportContext.h"

namespace tessarine::exporting {

/// Copies the file `name` of one folder to the same place in another, in place of an older copy. A name that leaves
/// the folders is refused. The reason of a failure is the message for the user.
Status copyProjectFile(const QString& name, const QString& toFolder, const QString& fromFolder);

/// Copies the data files, level configurations and scripts that the object and its children name.
/// Gives a message for each that was not copied.
QStringList copyObjectFiles(const level::SceneObject& object, const QString& toFolder, const QString& fromFolder);

/// Copies the data files that the layout's objects name, and the levels that no additional pack holds.
/// A file that is not copied is reported, and the export goes on.
void copyLevelFiles(ExportContext& context, const level::Layout& layout, const QString& targetFolder);

/// Puts a fresh copy of the project's "viewer.db", if it has one, above the export's resource folder.
[[nodiscard]] bool copyModelsDatabase(ExportContext& context);

} // namespace tessarine::exporting
