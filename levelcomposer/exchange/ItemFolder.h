#pragma once

// The folder in which items travel from one project to another.

#include "common/files/qt/QtFiles.h"
#include "project/model/items/SceneObject.h"
#include "project/storage/project/ObjectFiles.h"

namespace tessarine::level {

namespace item_folder {
inline constexpr char kItemSuffix[] = "expobj";
inline constexpr char kItemFile[] = "/item.expobj";
inline constexpr char kScreensFile[] = "/items.expobj";
inline constexpr char kResources[] = "/imgs";
inline constexpr char kResourceBase[] = "/imgs/imgs.vova";
inline constexpr char kTexts[] = "/text.xml";

// The elements of an item file.
inline constexpr char kRoot[] = "exp_object";
inline constexpr char kScenes[] = "stages";
inline constexpr char kScreens[] = "screens";
inline constexpr char kObjects[] = "objects";
} // namespace item_folder

/// The scenes of a screen, or a scene or an object itself; nothing for a layout or a folder.
[[nodiscard]] QList<SceneObject*> contentOf(PropertyOwner& item);

/// Copies the files that the objects in an item name. One that is not copied is reported, and the others still are.
void copyItemFiles(PropertyOwner& item, const QString& toFolder, const QString& fromFolder,
                   const NameCheck& mayCopy = {});

/// Warns that a resource's file was not copied, and logs it. Gives false.
bool reportCopyFailure(Prompts& prompts, const QString& text);

} // namespace tessarine::level
