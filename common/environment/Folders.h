#pragma once

// The folders of the installation, found once at start. Each ends with "/".

#include "common/environment/Programs.h"

#include <QString>

namespace tessarine {

/// The data that ships beside the programs. "system/" until `setSystemDir` has found it.
[[nodiscard]] QString systemDir();
/// The outside tools. "tools/" until `setToolsDir` has found them.
[[nodiscard]] QString toolsDir();
/// The folder of the Viewer program. Empty until `findViewerDir` has found it.
[[nodiscard]] QString viewerDir();

/// Where this user's programs put their own files that belong into `folder` of the installation: there or, when it is
/// closed to him, into his documents. The folder exists, and ends with "/".
[[nodiscard]] QString folderToWriteIn(const QString& folder);

/// The folder of "projects.ini" that the settings hold, or that of the programs when it is gone, as after a move.
[[nodiscard]] QString optionsFolder(const QString& chosen);
/// A path that the settings hold, or `usual` when it is what another installation has there, or one that has gone or is
/// closed to the user.
[[nodiscard]] QString pathOfThisInstallation(const QString& stored, const QString& usual);

/// Takes `customPath` when it exists, else "system" in the program's folder or beside it.
void setSystemDir(const QString& customPath, const QString& programDir = programFolder());
/// As `setSystemDir`, for "tools".
void setToolsDir(const QString& customPath, const QString& programDir = programFolder());
/// Looks for the Viewer in `customPath`, then in and around the program's folder. False when it is nowhere.
bool findViewerDir(const QString& customPath, const QString& buildSuffix, const QString& programDir = programFolder());

} // namespace tessarine
