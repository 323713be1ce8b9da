#pragma once

// The commands that change the structure of the resource tree. Each asks and tells the user what it must.

#include "assetcomposer/base/TProject.h"
#include "assetcomposer/base/TResourcesDir.h"
#include "common/environment/OtherGames.h"

#include <QByteArray>
#include <QList>

namespace tessarine::assets {

using TreeItems = QList<TTreeItem*>;

/// Gives an item the name that the user typed, trimmed and in lower case.
bool renameItem(TTreeItem& item, const QString& typedName);

/// The payload of a drag. Every resource in it counts as used once more, by whoever receives it.
[[nodiscard]] QByteArray beginDrag(TProject& project, const TreeItems& items);
/// Takes those uses back, for a drag that nobody took or that ended inside the tree.
void revokeDrag(const TreeItems& items);

/// Moves items to `row` of a folder, for a drop and for Paste. Bases and containers are left out. When the folder
/// cannot take one of the others, the user is told and nothing moves. Gives the last item that moved, or null.
TTreeItem* moveItems(const TreeItems& items, TTreeItem& target, int row = 0);

/// Writes a line to the log when the user wants the steps of a deletion there.
void logStep(const TTreeItem& item, const char* line);
/// Deletes items with their files, after one question. False when the user declined. `used` is about the game's base;
/// where it doesn't tell all, what the stored counts say is in use as well.
bool deleteItems(const TreeItems& items, const UsedIds& used = {{}, Failure{}});
/// The same for frames of an animation.
bool deleteFrames(TAnimationResource& animation, const QList<int>& indexes, const UsedIds& used = {{}, Failure{}});
/// What a question says about the files that go from the disk.
[[nodiscard]] QString filesToDelete(int count);
/// Deletes one resource that the game does not use, with a line in the log. It does not save.
void deleteUnusedResource(TBaseResource& resource);
/// Deletes the resources of these ids, as LevelComposer asks, and saves.
void deleteResourcesById(TProject& project, const QList<int>& ids);
/// Asks, then deletes the files of the first base that no resource uses.
void removeNotAddedResources(TProject& project);

// Each gives the item that takes the folder's place, or null when the folder stays.
TResourcesContainer* convertDirToContainer(TResourcesDir& folder);
TResourcesDir* convertContainerToDir(TResourcesContainer& container);
TAnimationResource* convertDirToAnimation(TResourcesDir& folder, const UsedIds& used = {{}, Failure{}});

/// Sees to it that the project holds the image of id 0, made from `systemImageFile`.
void ensureSystemImage(TProject& project, const QString& systemImageFile);

} // namespace tessarine::assets
