#pragma once

#include "common/files/Result.h"

#include <QString>

namespace tessarine::texts {

/// A texts file and the project it belongs to. All paths are absolute.
struct ProjectLocation {
    QString textsFile;
    /// Empty when the texts stand alone.
    QString projectFile;
    /// By which the hub knows the project.
    QString folder;
    /// Empty unless the project file itself was opened.
    QString name;

    /// Whether an export has put its lock into the project's folder or beside the texts.
    [[nodiscard]] bool isBeingExported() const;
};

/// A project file gives the texts that it names. A texts file belongs to the nearest project, at or above its folder,
/// that names it, and without one stands alone.
Result<ProjectLocation> locateProject(const QString& path);

/// The folder of the resource base of the project that names the texts file. Empty when there is none.
[[nodiscard]] QString projectResourceFolder(const QString& textsFile);

} // namespace tessarine::texts
