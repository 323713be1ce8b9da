#pragma once

// The checks that walk the whole resource tree. Each tells the user its outcome.

#include "assetcomposer/base/TProject.h"

#include <QDateTime>
#include <QList>
#include <QSet>

#include <limits>

namespace tessarine::assets {

/// Lists and marks the resources whose files are missing.
void checkResourcesExist(TProject& project);

/// The ids that the game needs when it refers to these: also what no object names.
[[nodiscard]] QSet<int> neededIds(TRootBase& base, const QList<int>& usedIds);

/// Sets the use counts in the game's base from the ids that LevelComposer uses, and deletes the other resources when
/// asked, after a question. What is newer than `newestId` came after the question, and is left alone. So is a base
/// outside the game's folder, by default that of the resource project: a copy of a game goes on with the art of the
/// first.
void applyResourceUsage(TProject& project, const QList<int>& usedIds, bool deleteUnused,
                        int newestId = std::numeric_limits<int>::max(), const QString& gameFolder = {});

/// Notes the new sizes of pictures that another program has repainted since then, by which the game cuts them out.
void noteRepaintedPictures(TProject& project, const QDateTime& since = {});
/// Those that another program has saved since then, but not whole. It may still be at it.
[[nodiscard]] QStringList unreadablePictures(TProject& project, const QDateTime& since);

/// Makes the hit masks again that are missing or of the wrong size.
void checkAndUpdateMasks(TProject& project);
/// Makes all hit masks again.
void recreateMasks(TProject& project);

} // namespace tessarine::assets
