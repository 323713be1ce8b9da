#pragma once

// The files of a project that are no resources, and that the properties of objects name.

#include "common/files/qt/QtFiles.h"
#include "project/model/items/SceneObject.h"

namespace tessarine::level {

/// Copies the file `name` of one folder to the same place in another. A name that leaves the folders is refused.
/// The reason of a failure is the message for the user.
Status copyProjectFile(const QString& name, const QString& toFolder, const QString& fromFolder,
                       IfExists ifExists = IfExists::Replace);

/// Copies the data files, level configurations and scripts that the object and its children name.
/// Gives a message for each that was not copied.
QStringList copyObjectFiles(const SceneObject& object, const QString& toFolder, const QString& fromFolder,
                            IfExists ifExists = IfExists::Replace);

} // namespace tessarine::level
