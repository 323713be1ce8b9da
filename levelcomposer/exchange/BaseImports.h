#pragma once

// Imports that bring no items: they only have the other editors add to the project's bases.

#include "common/environment/FileChooser.h"
#include "levelcomposer/exchange/BaseEditors.h"
#include "project/storage/ProjectDataManager.h"

namespace tessarine::level {

/// Asks for a hidden-object configuration and imports its texts and pictures. Gives the configuration's id in the
/// project; empty when none was imported.
[[nodiscard]] QString importHiddenConfig(FileChooser& files, BaseEditors& editors, Prompts& prompts);

/// Offers to import the fonts that "app.icf" names into a resource base that has none, and then to let the objects use
/// one font id where several stand for the same file.
void importProjectFonts(ProjectDataManager& storage, BaseEditors& editors, Progress& progress,
                        const QString& applicationDir = programFolder());

} // namespace tessarine::level
