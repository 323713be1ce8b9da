#pragma once

// The files of a project that are no resources, and that the properties of objects name.

#include "common/files/qt/QtFiles.h"
#include "project/model/ProjectDocument.h"

#include <functional>

namespace tessarine::level {

/// Copies the file `name` of one folder to the same place in another. A name that leaves the folders is refused.
/// The reason of a failure is the message for the user.
Status copyProjectFile(const QString& name, const QString& toFolder, const QString& fromFolder,
                       IfExists ifExists = IfExists::Replace);

/// Tells whether a data file of this name may be copied.
using NameCheck = std::function<bool(const QString& name)>;

/// Copies the data files, level configurations and scripts that the object and its children name.
/// Gives a message for each that was not copied.
QStringList copyObjectFiles(const SceneObject& object, const QString& toFolder, const QString& fromFolder,
                            IfExists ifExists = IfExists::Replace, const NameCheck& mayCopy = {});

/// Which of these files the target folder has already, with another content.
QStringList differingObjectFiles(const SceneObject& object, const QString& toFolder, const QString& fromFolder);

/// Whether both folders have the file, and not the same.
[[nodiscard]] bool haveOtherContent(const QString& toFolder, const QString& fromFolder, const QString& name);

/// The names in the project's folder of what its game reads there beside the project's own files and its bases: the
/// settings, the scripts, and what the objects name, with the levels that this lists. A named file may be missing.
[[nodiscard]] QStringList gameFilesOf(const ProjectDocument::Layouts& layouts, const QString& folder);

} // namespace tessarine::level
