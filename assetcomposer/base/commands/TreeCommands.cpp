/*
 * Changes the structure of the resource tree on the user's behalf: renames, drags, moves,
 * deletions, conversions between kinds of folder, and the system image. Selections may overlap, so
 * moving and deleting first cut them down to the outermost items. A deletion works out uses and
 * files while the tree is still whole, asks one question, and only then removes items and saves.
 * What counts as used comes from the given ids for the game's base, and from the stored use counts
 * where the ids don't tell. Those same counts are raised when a drag begins and lowered when it is
 * revoked.
 */
#include "assetcomposer/base/commands/TreeCommands.h"

#include "assetcomposer/base/BaseFiles.h"
#include "assetcomposer/base/FilesInUse.h"
#include "assetcomposer/base/TResourcesContainer.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/UnlistedFiles.h"
#include "assetcomposer/base/UserTexts.h"
#include "assetcomposer/base/commands/ResourceAdder.h"
#include "assetcomposer/base/resources/TAnimationResource.h"
#include "assetcomposer/base/resources/TFontResource.h"
#include "assetcomposer/base/resources/TImageResource.h"
#include "common/environment/Log.h"
#include "common/environment/Questions.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/FilesWithin.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/drag/DragPayload.h"

#include <QCollator>

namespace tessarine::assets {

namespace {

/// The resources at and below the items, without the nodes that only show an export.
std::vector<TBaseResource*> resourcesIn(const TreeItems& items) {
    std::vector<TBaseResource*> resources;
    // A resource that lies below two of the items is listed twice.
    for (TTreeItem* item : items)
        std::ranges::copy_if(item->all<TBaseResource>(), std::back_inserter(resources), &TTreeItem::canDrag);
    return resources;
}

/// Each item once, and none that lies inside another of them.
TreeItems outermost(const TreeItems& items) {
    const QSet<TTreeItem*> all(items.begin(), items.end());
    QSet<TTreeItem*> taken;
    TreeItems result;
    for (TTreeItem* item : items) {
        // Climbs until a selected ancestor turns up or the tree ends. With folder A, an image
        // inside A and an image y selected, the inner image meets A and is dropped, so A and y
        // remain, in the order given.
        TTreeItem* ancestor = item->parent();
        while (ancestor && !all.contains(ancestor))
            ancestor = ancestor->parent();
        // An item without a parent is the top of the tree and cannot be moved or removed, so it is
        // left out as well.
        if (!ancestor && item->parent() && !taken.contains(item)) {
            taken << item;
            result << item;
        }
    }
    return result;
}

bool lowerName(TTreeItem& item) {
    // A name that is in lower case already counts as success without a call to setName; otherwise
    // the result tells whether the item took the new name.
    return item.name() == item.name().toLower() || item.setName(item.name().toLower());
}

/// Only what has a directory of its own gives that its name.
bool checkNewName(const TTreeItem& item, const QString& name) {
    if (!(item.isFolder() || item.type() == ItemType::Animation) || isPortableName(name))
        return true;
    item.context().prompts.warn("Invalid folder name", localised(kNameRule));
    return false;
}

/// Warns when the items' directories would meet others, or each other, in `folder`.
bool checkDirectoryNames(const TreeItems& items, const TResourcesDir& folder) {
    QSet<QString> arriving;
    for (const TTreeItem* item : items) {
        if (!item->isFolder() && item->type() != ItemType::Animation)
            continue;
        // Both spellings are checked because moveItems moves an item under its present name and
        // puts it in lower case afterwards.
        const QString stored = item->name().toLower();
        if (!folder.checkFolderName(item->name()) || !folder.checkFolderName(stored))
            return false;
        // The folder cannot know of items that are still on their way. "Walk" and "walk" from two
        // different folders would both end up as "walk", so the second one is refused here.
        if (arriving.contains(stored)) {
            folder.context().prompts.warn("Invalid folder name", "Folder with such name already exists.");
            return false;
        }
        arriving << stored;
    }
    return true;
}

/// A folder goes with all that its directory holds, unless that is also another item's directory.
void deleteFolder(TResourcesDir& folder) {
    logStep(folder, "deleting Folder");
    TTreeItem& parent = *folder.parent();
    // Name and directory are copied because they are still needed once the folder has left the
    // tree.
    const QString name = folder.name();
    const QString directory = folder.directory();
    if (parent.isFolder()) {
        // Has to be decided before removeChild, while the folder can still be compared with those
        // that may share its directory.
        const bool ownDirectory =
            isPlainName(name) && isInsideBase(folder, directory) && !parent.enclosingFolder()->sharesDirectory(folder);
        parent.removeChild(folder);
        // A folder without a directory yet may be named like a resource's file.
        if (ownDirectory && QFileInfo(directory).isDir())
            removeDirectoryOnceSaved(parent, directory);
        return;
    }
    // A parent that is no folder means that this folder is a base. The project takes it out, and
    // when it refuses, the directory stays untouched.
    TProject& project = folder.project();
    if (!project.removeBase(folder.rootBase()))
        return;
    // Asked after the base has gone from the project, so a base found by this name is another one
    // that still needs the directory.
    const bool ownDirectory = isPlainName(name) && !project.hasBase(name);
    if (ownDirectory && QFileInfo(directory).isDir() && !removeFolder(directory))
        parent.context().prompts.inform(kWarningTitle, QString("Directory %1 not deleted.").arg(directory));
}

bool isInGameBase(const TTreeItem& item) {
    // Compares identity, not names. Without a game base this is false for each item, and the
    // stored counts decide.
    return &item.rootBase() == item.project().gameBase();
}

/// Whether the ids tell which of the item's resources are used.
bool isUseKnown(const TTreeItem& item, const UsedIds& used) {
    return used.complete && isInGameBase(item);
}

/// The names of the resources at and below the items that a game uses.
QStringList namesInUse(const TreeItems& items, const UsedIds& used) {
    QStringList names;
    for (const TBaseResource* resource : resourcesIn(items)) {
        // Complete ids outweigh the stored count: a resource of the game's base with a count of 2
        // that the ids lack is not listed. With incomplete ids, or in another base, the same count
        // of 2 lists it.
        if ((isInGameBase(*resource) && used.ids.contains(resource->id())) ||
            (!isUseKnown(*resource, used) && resource->use() > 0))
            names << resource->dir() + resource->name();
    }
    return names;
}

/// The stored counts may lack what was chosen since.
QString noteOn(const UsedIds& used) {
    return used.complete ? QString() : '\n' + reasonOf(used.complete);
}

/// The files of the items, and whether each goes with them: shared art stays. A folder's directory goes with all that
/// is in it.
QHash<QString, bool> filesOf(const TreeItems& items) {
    // Keyed by path, so a file that several items own is counted once. When a path is inserted
    // again, the later flag replaces the earlier one.
    QHash<QString, bool> files;
    for (const TTreeItem* item : items) {
        // The names from ownedFiles are relative to the directory of the item's parent.
        const QString directory = item->parent()->directory() + '/';
        for (const QString& file : item->ownedFiles()) {
            if (QFileInfo::exists(directory + file))
                files.insert(directory + file, isOwnedByBase(*item, directory + file));
        }
        if (item->type() == ItemType::Folder) {
            // All of it, also a link to a picture elsewhere.
            const bool isOwned = isOwnDirectory(*item, item->directory());
            for (const QString& file : filesWithin(item->directory(), QDir::Files | QDir::Hidden | QDir::System))
                files.insert(file, isOwned);
        }
    }
    return files;
}

bool isEditable(const TTreeItem& item) {
    return !item.rootBase().readOnly();
}

/// Asks before that many files go from the disk with the items of these names. `inUse` names what the game would miss,
/// `note` adds to the question.
bool mayDeleteFiles(Prompts& prompts, int count, const QStringList& names, const QStringList& inUse,
                    const QString& note) {
    // No is the preferred answer, so that a hasty key press deletes nothing.
    Prompt question{.title = kWarningTitle,
                    .text = filesToDelete(count) + note,
                    .answers = Answer::Yes | Answer::No,
                    .preferred = Answer::No};
    if (!inUse.isEmpty()) {
        question.severity = Severity::Warning;
        question.informativeText =
            localised("Удаляемый ресурс возможно используется в проектах.\nВы уверены что хотите удалить его?") +
            "\n\n";
    }
    // When something is in use, only those names are listed, since they are the ones to decide
    // about.
    listNames(question, inUse.isEmpty() ? names : inUse);
    return prompts.ask(question) == Answer::Yes;
}

} // namespace

QString filesToDelete(int count) {
    return QObject::tr("Files that will be deleted from the disk for good: %1").arg(count);
}

void logStep(const TTreeItem& item, const char* line) {
    if (item.context().logMode > 0)
        writeLog(line);
}

bool renameItem(TTreeItem& item, const QString& typedName) {
    // The typed text is compared before it is put in lower case: "Walk" typed for an item "Walk"
    // changes nothing, while "walk" renames it. checkNewName comes late because it may show a
    // warning, which is pointless when there is nothing to rename or the base is read-only.
    const QString name = typedName.trimmed().toLower();
    // A name that nobody has changed keeps its capitals.
    return !name.isEmpty() && typedName.trimmed() != item.name() && isEditable(item) && checkNewName(item, name) &&
           item.setName(name);
}

QByteArray beginDrag(TProject& project, const TreeItems& items) {
    ResourceDrag drag{project.folder(), {}};
    // Whoever takes the drop looks the resources up in the base file, where the newest may not have arrived yet.
    bool isStored = std::ranges::none_of(project.bases(), &TRootBase::owesSave);
    for (TBaseResource* resource : resourcesIn(items)) {
        // Must read the count before the next line raises it. A resource that goes from 0 to 1
        // makes this false, and the bases that owe a save are then written before the payload is
        // handed out.
        isStored &= resource->use() > 0;
        resource->setUse(resource->use() + 1);
        // A font travels under its font id, other resources under their own id.
        const auto* font = dynamic_cast<const TFontResource*>(resource);
        drag.resources.append({resource->rootBase().name(), resource->dir(), resource->name(),
                               font ? font->fontId() : resource->id(), static_cast<DraggedType>(resource->type())});
    }
    for (TRootBase* base : project.bases()) {
        if (!isStored && base->owesSave())
            base->save();
    }
    return encodeDrag(drag);
}

void revokeDrag(const TreeItems& items) {
    // Undoes beginDrag only when given the same items, since both count through resourcesIn. The
    // count stops at 0.
    for (TBaseResource* resource : resourcesIn(items))
        resource->setUse(std::max(resource->use() - 1, 0));
}

TTreeItem* moveItems(const TreeItems& items, TTreeItem& target, int row) {
    TreeItems moving;
    // Bases and containers have to go before outermost runs. With a base and one of its images
    // selected, the base drops out here and the image still moves; the other way round the image
    // would vanish as part of the base, and nothing would be left.
    std::ranges::copy_if(items, std::back_inserter(moving), &TTreeItem::canDrag);
    moving = outermost(moving);
    QStringList refused;
    // All items are tested before the first one moves, so a refusal leaves the tree as it was and
    // the notice can name each item that is in the way.
    for (const TTreeItem* item : std::as_const(moving)) {
        if (!target.canAccept(*item))
            refused << item->name();
    }
    if (!refused.isEmpty()) {
        Prompt notice{.severity = Severity::Warning,
                      .title = "Asset Composer",
                      .text = QObject::tr("\"%1\" cannot take these. It must be a folder of the same resource base, "
                                          "without files of these names:")
                                  .arg(target.name())};
        listNames(notice, refused);
        target.context().prompts.ask(notice);
    }
    if (moving.isEmpty() || !refused.isEmpty())
        return nullptr;
    TResourcesDir& folder = *target.enclosingFolder();
    if (!checkDirectoryNames(moving, folder))
        return nullptr;

    // Lives until the function returns, so the moves and the renames below belong to one batch.
    const TProject::Batch batch(folder.project());
    TTreeItem* last = nullptr;
    // Qt reports row -1 for a drop onto an item itself; such items go to the top.
    row = std::max(row, 0);
    for (TTreeItem* item : std::as_const(moving)) {
        if (!folder.moveHere(*item, row))
            continue;
        // Everything below a moved folder gets a lower-case name too. The result is ignored, so an
        // item that cannot take the name keeps its old one.
        for (TTreeItem* moved : item->all<TTreeItem>())
            lowerName(*moved);
        last = item;
        // Keeps the order of items that arrive from elsewhere: dropped at row 2, the first goes to
        // 2 and the second to 3. An item that failed to move uses up no row.
        ++row;
    }
    return last;
}

bool deleteItems(const TreeItems& items, const UsedIds& used) {
    const TreeItems doomed = outermost(items);
    // An empty selection and an exported project also give false, without a question.
    if (doomed.isEmpty() || doomed.front()->project().isExported())
        return false;
    TProject& project = doomed.front()->project();
    logStep(project, "DeleteResource Start");
    logStep(project, "Detect if item is used");
    const QStringList inUse = namesInUse(doomed, used);
    if (!inUse.isEmpty())
        logStep(project, "Item is used");
    // Collected while the items are still in the tree, because ownership and directories are read
    // from it.
    const QHash<QString, bool> files = filesOf(doomed);
    // Counts only the files that really go; shared ones are in the hash with false.
    const int going = static_cast<int>(std::count(files.begin(), files.end(), true));
    // A resource may lack its file here alone, and be used since the last count.
    const bool isLoss = !files.isEmpty() || !inUse.isEmpty() || (!used.complete && !resourcesIn(doomed).empty());
    QStringList names;
    for (const TTreeItem* item : doomed)
        names << item->name();
    if (isLoss && !mayDeleteFiles(project.context().prompts, going, names, inUse, noteOn(used)))
        return false;
    logStep(project, "deleting selected items");
    // No item in this list lies inside another, so removing one leaves the remaining pointers
    // usable.
    for (TTreeItem* item : doomed) {
        if (item->type() == ItemType::Folder)
            deleteFolder(*item->enclosingFolder());
        else
            item->parent()->removeChild(*item);
    }
    project.autoSaveBases(Change::Files);
    logStep(project, "select not deleted item");
    return true;
}

bool deleteFrames(TAnimationResource& animation, const QList<int>& indexes, const UsedIds& used) {
    // An index without a frame is not counted here and shows up as an empty name in the list
    // below.
    const auto going = std::ranges::count_if(indexes, [&](int index) {
        const TFrame* frame = animation.frame(index);
        return frame && isOwnedByBase(animation, frame->filePath());
    });
    QStringList names;
    for (const int index : indexes)
        names << (animation.frame(index) ? animation.frame(index)->src : QString());
    // Uses are known for the animation as a whole, so if it is in use, each of the chosen frames
    // is listed as such.
    const bool isInUse = !namesInUse({&animation}, used).isEmpty();
    if (indexes.isEmpty() || !mayDeleteFiles(animation.context().prompts, static_cast<int>(going), names,
                                             isInUse ? names : QStringList(), noteOn(used)))
        return false;
    animation.deleteFrames(indexes);
    return true;
}

void deleteUnusedResource(TBaseResource& resource) {
    // Written whatever the log mode is, and before the removal, because id and name are read from
    // the resource.
    writeLog(QString("resource with id = %1 and name = %2 was deleted").arg(resource.id()).arg(resource.name()));
    resource.parent()->removeChild(resource);
}

void deleteResourcesById(TProject& project, const QList<int>& ids) {
    TRootBase* base = project.gameBase();
    if (!base)
        return;
    const QSet<int> doomed(ids.begin(), ids.end());
    // The list is complete before the first removal, so the loop doesn't walk a tree that is
    // changing. No question is asked, and one save follows after all removals.
    for (TBaseResource* resource : resourcesIn({base})) {
        if (doomed.contains(resource->id()))
            deleteUnusedResource(*resource);
    }
    base->autoSave(Change::Files);
}

void removeNotAddedResources(TProject& project) {
    Prompts& prompts = project.context().prompts;
    TRootBase* base = project.firstBase();
    if (!base)
        return;
    // A read-only base counts as having nothing to remove.
    const QStringList files = base->readOnly() ? QStringList() : visitUnlistedFiles(*base);
    if (files.isEmpty())
        return prompts.inform("Resource removal", QObject::tr("There is nothing to remove."));
    Prompt question = continueQuestion(localised("Resources that not added to project would be deleted.\n"
                                                 "It can break your project.\nPlease save your project beforehand.\n"
                                                 "Files: %1")
                                           .arg(files.size()));
    question.informativeText += "\n\n";
    listNames(question, files);
    if (prompts.ask(question) != Answer::Ok)
        return;
    if (base->removeNotAddedResources(files))
        prompts.inform("Resource removal", "Resources removed!");
}

TResourcesContainer* convertDirToContainer(TResourcesDir& folder) {
    TRootBase& base = folder.rootBase();
    // Only a plain folder directly below its base can be converted. lowerName stands last because
    // it changes the folder, which must not happen when another condition fails.
    if (folder.type() != ItemType::Folder || folder.parent() != &base || !isEditable(folder) || !lowerName(folder))
        return nullptr;
    TResourcesContainer* container = base.convertToContainer(folder);
    base.autoSave(Change::Files);
    return container;
}

TResourcesDir* convertContainerToDir(TResourcesContainer& container) {
    // Fetched first, since the container gives up its place in the tree before the save.
    TRootBase& base = container.rootBase();
    // Where that name is taken, the old one stays.
    lowerName(container);
    TResourcesDir* folder = container.parent()->enclosingFolder()->convertToFolder(container);
    base.autoSave(Change::Files);
    return folder;
}

TAnimationResource* convertDirToAnimation(TResourcesDir& folder, const UsedIds& used) {
    // Both tests are needed. An image beside a subfolder with one image gives 2 images and 2
    // children, which match; only the count of folders, 2 instead of the folder alone, refuses it.
    const bool onlyImages =
        std::ssize(folder.all<TImageResource>()) == folder.childCount() && folder.all<TResourcesDir>().size() == 1;
    if (!folder.canDrag() || !onlyImages)
        return nullptr;
    // Asks as well when nobody can tell whether the images are used, not only when a use is known.
    if ((!isUseKnown(folder, used) || !namesInUse({&folder}, used).isEmpty()) &&
        !folder.context().prompts.confirm(
            kWarningTitle,
            "Projects may be using these images, and would lose them.\nMake them an animation?" + noteOn(used),
            Answer::No))
        return nullptr;
    // The frames get a border of their own, around which the old one would count as picture.
    for (TImageResource* image : folder.all<TImageResource>()) {
        if (image->frame().bs > 0 && image->fileExists() && !image->setBorderSize(0))
            return nullptr;
    }
    QList<SourceFile> frames;
    // Frames come from the directory, not from the tree, so a picture file that no resource lists
    // becomes a frame too.
    for (const QFileInfo& file : QDir(folder.directory()).entryInfoList(QDir::Files)) {
        if (imageSuffixes().contains(file.suffix().toLower()))
            frames << file.filePath();
    }
    // "walk_10" comes after "walk_9".
    QCollator byNumber{QLocale(QLocale::English)};
    byNumber.setNumericMode(true);
    std::stable_sort(frames.begin(), frames.end(),
                     [&](const SourceFile& left, const SourceFile& right) { return byNumber(left.name, right.name); });
    TResourcesDir& parent = *folder.parent()->enclosingFolder();
    TAnimationResource* animation = parent.addAnimation(folder.name(), frames, true);
    if (animation) {
        // Reads the folder's images, so it must come before the folder is removed.
        animation->placeLike(folder.all<TImageResource>());
        // The folder leaves the tree without its files, which the animation was made from.
        parent.removeChild(folder, TTreeItem::Files::Keep);
        parent.rootBase().autoSave(Change::Files);
    }
    return animation;
}

void ensureSystemImage(TProject& project, const QString& systemImageFile) {
    TRootBase* base = project.gameBase();
    if (!base || base->readOnly())
        return;
    const bool hasFile = QFileInfo::exists(systemImageFile);
    const std::vector<TImageResource*> images = base->all<TImageResource>();
    if (const auto found = std::ranges::find(images, 0, &TImageResource::id); found != images.end()) {
        // An image of id 0 that is marked as modified is left alone; otherwise it is refreshed
        // from the file, if there is one.
        if ((*found)->modified())
            return;
        if (hasFile)
            (*found)->replaceImage(systemImageFile);
        (*found)->rootBase().autoSave(Change::Files);
    } else if (hasFile) {
        base->getFolderByPath("System").addImage(systemImageFile, {.systemImage = true});
        base->autoSave(Change::Import);
    } else {
        // Reached only when both the image and the file are missing. A base that holds the image
        // needs no file.
        project.context().prompts.critical(
            "Error", QString("System File %1 not found.\nPlease, update System directory.").arg(systemImageFile));
    }
}

} // namespace tessarine::assets
