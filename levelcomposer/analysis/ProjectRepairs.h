#pragma once

// Mends what the checks of an opened project find. What fails has told the user why.

#include "levelcomposer/tree/core/Project.h"

namespace tessarine::level {

/// Scenes of the current layout. Taking a lock may bring in another user's deletion of one.
using LostScenes = QList<QPointer<Scene>>;

/// The scenes of the current layout that no screen shows.
[[nodiscard]] LostScenes lostScenesOf(Project& project);
/// Shows them on the screen "ERROR_SCREEN", which is made when there is none. A scene whose lock is refused stays lost.
void saveLostScenes(Project& project, const LostScenes& scenes);
void deleteLostScenes(Project& project, const LostScenes& scenes);
/// When there are lost scenes, asks which of the two is to be done with them.
void askLostScenes(Project& project);

/// Makes the text colours that old projects hold without an alpha byte opaque. False when there was none.
bool restoreTextColours(Project& project);

} // namespace tessarine::level
