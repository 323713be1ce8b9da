#pragma once

// What may follow a finished export.

#include "common/environment/PlatformSets.h"
#include "common/environment/ProcessStarter.h"
#include "project/settings/AppIcfOptions.h"

namespace tessarine::exporting {

inline constexpr char kLayoutBuildScript[] = "build_layout";

/// Starts the script of this base name in the system folder's "scripts" for the platform, or warns that it cannot.
void launchBuildScript(const QString& name, const PlatformTypeDef& platform, ProcessStarter& starter, Prompts& prompts);

/// Makes "exportall" in a build, which the Viewer plays as it is: "common", the folder of `layoutFolderName` in
/// "platforms", the settings and "viewer.xml" of the project that `icf` was read from, and the fonts that it names.
/// Gives the folder's path.
Result<QString> makePlayableFolder(const QString& buildFolder, const QString& layoutFolderName,
                                   const level::AppIcfOptions& icf, Prompts& prompts,
                                   const QString& applicationDir = programFolder());

/// Puts the Viewer for Windows and what it uses into a playable folder, so that a player needs nothing else. Does
/// nothing when the programs' folder has none.
Status addWindowsPlayer(const QString& playableFolder, const QString& applicationDir = programFolder());

} // namespace tessarine::exporting
