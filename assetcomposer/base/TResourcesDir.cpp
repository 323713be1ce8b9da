/*
 * Keeps the folder tree, the directories on disk and the XML of a resource base in agreement while
 * items are added, moved, renamed, converted or deleted. Operations that touch the disk check
 * names and write access first, change files next, and alter the tree and XML only once that has
 * succeeded, so a refusal leaves both as they were. Folders and animations compete for directory
 * names, while other resources compete for single files. Most edits end by requesting a save from
 * the root base.
 */
#include "assetcomposer/base/TResourcesDir.h"

#include "assetcomposer/base/BaseFiles.h"
#include "assetcomposer/base/TResourcesContainer.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/resources/MediaResources.h"
#include "assetcomposer/base/resources/T3DModelResource.h"
#include "assetcomposer/base/resources/TAnimationResource.h"
#include "assetcomposer/base/resources/TConfigResource.h"
#include "assetcomposer/base/resources/TFontResource.h"
#include "assetcomposer/base/resources/TImageResource.h"
#include "assetcomposer/base/resources/TMPResource.h"
#include "common/files/Entries.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"

#include <QDir>

namespace tessarine::assets {

namespace {

/// What is added to a base that is never saved would be files that nothing names.
bool checkWritable(const TTreeItem& item) {
    const TRootBase& base = item.rootBase();
    if (base.readOnly())
        reportError(item, QString("The resource base %1 is read-only.").arg(base.name()));
    return !base.readOnly();
}

/// Of the folder directly below the base, the only place for a container; empty for what lies in the base itself.
QString containerName(const TTreeItem& item) {
    // An item whose dir is "ui/icons" gives "ui".
    return item.dir().section('/', 0, 0);
}

} // namespace

// An exact match wins over one that differs only in case: with children "Icons" and "icons",
// asking for "icons" finds the second. Animations count because they keep their frames in a
// directory of their own.
TTreeItem* TResourcesDir::ownerOfDirectory(const QString& name, const TTreeItem* except) const {
    TTreeItem* similar = nullptr;
    for (int row = 0; row < childCount(); ++row) {
        TTreeItem* item = child(row);
        if (item == except || !(item->isFolder() || item->type() == ItemType::Animation))
            continue;
        if (item->name() == name)
            return item;
        if (item->name().compare(name, Qt::CaseInsensitive) == 0)
            similar = item;
    }
    return similar;
}

// The owner found may differ in case only, so the two paths are compared in their comparable form
// to decide whether they really mean one directory.
bool TResourcesDir::sharesDirectory(const TTreeItem& item) const {
    const TTreeItem* other = ownerOfDirectory(item.name(), &item);
    return other && comparablePath(toPath(other->name())) == comparablePath(toPath(item.name()));
}

// The name is tested by itself first, then against a plain file already in its place, then against
// the other children. `forContainer` changes the wording of the warnings, not the outcome.
bool TResourcesDir::checkDirectoryName(const QString& name, const TTreeItem* asking, bool forContainer) const {
    QString complaint;
    if (!isPlainName(name) || isVersionControl(name) || !isStorableName(name) ||
        QFileInfo(directory() + '/' + name).isFile()) {
        complaint = QString("\"%1\" cannot be the name of a folder.").arg(name);
    } else if (const TTreeItem* owner = ownerOfDirectory(name, asking)) {
        complaint = forContainer && owner->type() == ItemType::Container ? "Container with such name already exists."
                                                                         : "Folder with such name already exists.";
    } else {
        return true;
    }
    context().prompts.warn(forContainer ? "Invalid container name" : "Invalid folder name", complaint);
    return false;
}

bool TResourcesDir::checkFolderName(const QString& name, const TTreeItem* asking) const {
    return checkDirectoryName(name, asking, asking && asking->type() == ItemType::Container);
}

// No directory is made and no save requested, since a folder has nothing of its own to store.
TResourcesDir* TResourcesDir::addFolder(const QString& name) {
    if (!checkWritable(*this) || !checkFolderName(name))
        return nullptr;
    return appendChild(std::make_unique<TResourcesDir>(name, this));
}

TResourcesContainer* TResourcesDir::addContainer(const QString& name) {
    if (!checkWritable(*this) || !checkDirectoryName(name, nullptr, true))
        return nullptr;
    // The base file knows a container by its name alone.
    if (this != &rootBase()) {
        context().prompts.warn("Invalid container folder", "A container can only lie directly in a resource base.");
        return nullptr;
    }
    // The container knows its parent before it joins the tree, which lets it name its directory.
    // That directory is made before the element, so a failure here leaves the document unchanged.
    auto container = std::make_unique<TResourcesContainer>(name, this);
    if (!makeBaseFolder(*this, container->directory())) {
        context().prompts.warn("Invalid container folder", "Folder for container not created.");
        return nullptr;
    }
    container->createXml();
    return appendChild(std::move(container));
}

// The resource gets its parent at once but becomes a child only when create succeeds; otherwise it
// is destroyed on return. The write check stands first so that create never runs for a read-only
// base, and the save comes last so that it finds the new child in the tree.
template <typename Resource, typename... Arguments>
Resource* TResourcesDir::addResource(const QString& name, const Arguments&... arguments) {
    auto resource = std::make_unique<Resource>(name, this);
    if (!checkWritable(*this) || !resource->create(arguments...))
        return nullptr;
    Resource* added = appendChild(std::move(resource));
    rootBase().autoSave();
    return added;
}

TImageResource* TResourcesDir::addImage(const SourceFile& file, const ImageParameters& parameters) {
    return addResource<TImageResource>(file.baseName(), file, parameters);
}

TAnimationResource* TResourcesDir::addAnimation(const QString& name, const QList<SourceFile>& files,
                                                bool filesInPlace) {
    // Frames already in place may lie in a directory that a folder of the same name owns too, so
    // the name is checked only when files are to be brought in.
    if (!filesInPlace && !checkFolderName(name))
        return nullptr;
    return addResource<TAnimationResource>(name, files, filesInPlace);
}

TSoundResource* TResourcesDir::addSound(const SourceFile& file) {
    return addResource<TSoundResource>(file.baseName(), file);
}

TVideoResource* TResourcesDir::addVideo(const SourceFile& file) {
    return addResource<TVideoResource>(file.baseName(), file);
}

TFontResource* TResourcesDir::addFont(const SourceFile& file) {
    return addResource<TFontResource>(file.baseName(), file);
}

TConfigResource* TResourcesDir::addConfig(const SourceFile& file) {
    return addResource<TConfigResource>(file.baseName(), file);
}

TMPResource* TResourcesDir::addMagicParticles(const SourceFile& config, const SourceFile& texture) {
    return addResource<TMPResource>(config.baseName(), config, texture);
}

T3DModelResource* TResourcesDir::add3DModel(const SourceFile& file) {
    return addResource<T3DModelResource>(file.baseName(), file);
}

// A folder cannot go into its own subtree. A resource is refused when one here already uses a file
// it owns, for example "a.png". Folders skip that test because their clash is one of directory
// names, which moveHere checks.
bool TResourcesDir::canAccept(const TTreeItem& item) const {
    return item.canDrag() && item.parent() != this && !isWithin(item) && &item.rootBase() == &rootBase() &&
           !rootBase().readOnly() && item.canMoveTo(directory()) &&
           (item.isFolder() ||
            std::ranges::none_of(item.ownedFiles(), [this](const QString& file) { return userOfFile(file); }));
}

bool TResourcesDir::moveHere(TTreeItem& item, int row) {
    const bool hasDirectory = item.isFolder() || item.type() == ItemType::Animation;
    if (!canAccept(item) || (hasDirectory && !checkFolderName(item.name())))
        return false;

    // The source folder and both paths are fixed now, because adoptChild changes the item's
    // parent.
    const TResourcesDir& source = *item.parent()->enclosingFolder();
    const QString from = source.directory() + '/';
    const QString to = directory() + '/';
    QStringList files = item.ownedFiles();
    // A file named twice would give two moves, the second of which would find its source gone.
    files.removeDuplicates();
    std::vector<FileMove> moves;
    // The flag tells whether another resource in the source folder still uses the file. It is
    // always false for folders and animations, which bring their whole directory's files along.
    for (const QString& file : std::as_const(files))
        moves.push_back({from + file, to + file, !hasDirectory && source.userOfFile(file, &item)});
    // Files go first: if they cannot be moved, the tree and the XML have not been touched yet.
    if (!moveFiles(item, moves))
        return false;

    if (hasDirectory)
        removeDirectoryIfEmpty(item, from + item.name());
    // This must be read before adoptChild, as it follows from where the item lies. Moving from
    // "ui/icons" to "ui/buttons" stays in "ui" and keeps the dynCont marks; moving to "menu"
    // clears them.
    const QString oldContainer = containerName(item);
    adoptChild(item, row);
    item.updateXml();
    if (containerName(item) != oldContainer)
        clearDynCont(item);
    rootBase().autoSave();
    return true;
}

// Name and parent stay the same, so the directory does too and no file moves. What takeChild
// returns is not kept, so `folder` must not be used after that line.
TResourcesContainer* TResourcesDir::convertToContainer(TResourcesDir& folder) {
    auto container = std::make_unique<TResourcesContainer>(folder.name(), this);
    container->adoptChildrenOf(*takeChild(folder));
    container->createXml();
    return appendChild(std::move(container));
}

// removeXml calls rootBase(), so it runs before the container leaves the tree. Unlike
// convertToContainer, whose createXml requests a save, this only notes the change.
TResourcesDir* TResourcesDir::convertToFolder(TResourcesContainer& container) {
    auto folder = std::make_unique<TResourcesDir>(container.name(), this);
    container.removeXml();
    folder->adoptChildrenOf(*takeChild(container));
    clearDynCont(*folder);
    return appendChild(std::move(folder));
}

// Both places are cleared: the "img" children of resources with several pictures and the
// resource's node itself. Each node handled is stamped, even if it carried no mark.
void TResourcesDir::clearDynCont(TTreeItem& item) {
    for (TBaseResource* resource : item.all<TBaseResource>()) {
        if (!resource->canDrag())
            continue;
        for (XmlElement* picture : resource->node().children("img"))
            picture->removeAttribute("dynCont");
        resource->node().removeAttribute("dynCont");
        item.rootBase().stamp(resource->node());
    }
}

TResourcesDir* TResourcesDir::childFolderByName(const QString& name) const {
    for (int row = 0; row < childCount(); ++row) {
        if (child(row)->name() == name && child(row)->isFolder())
            return child(row)->enclosingFolder();
    }
    return nullptr;
}

// Empty parts are skipped, so "ui//icons" leads to "icons" in "ui", and an empty path gives this
// folder. Names are not checked here.
TResourcesDir& TResourcesDir::getFolderByPath(const QString& path) {
    TResourcesDir* folder = this;
    for (const QString& name : path.split('/', Qt::SkipEmptyParts)) {
        TResourcesDir* existing = folder->childFolderByName(name);
        folder = existing ? existing : folder->appendChild(std::make_unique<TResourcesDir>(name, folder));
    }
    return *folder;
}

// Only direct children are searched. The cast relies on every child that is not a folder being a
// TBaseResource.
TBaseResource* TResourcesDir::userOfFile(const QString& fileName, const TTreeItem* except) const {
    for (int row = 0; row < childCount(); ++row) {
        TTreeItem* item = child(row);
        if (item != except && !item->isFolder() && static_cast<TBaseResource*>(item)->usesFile(fileName))
            return static_cast<TBaseResource*>(item);
    }
    return nullptr;
}

// Images that already have the value are not rewritten. Requesting a save is left to the caller.
void TResourcesDir::setImagesDynamicRecursive(bool dynamic) {
    for (TImageResource* image : all<TImageResource>()) {
        if (image->frame().dyn.set(dynamic))
            image->writeImageXml();
    }
}

bool TResourcesDir::setName(const QString& name) {
    if (name == this->name())
        return true;
    // Passing `this` as the one asking keeps the folder from clashing with itself, so "Icons" can
    // become "icons".
    if (!checkWritable(*this) || !parent()->enclosingFolder()->checkFolderName(name, this))
        return false;
    if (!renameDirectory(name)) {
        context().prompts.warn("Invalid folder name",
                               QString("Directory %1 could not be renamed to %2.").arg(directory(), name));
        return false;
    }
    // The new name is stored only after the directory has it, and before updateXml, because the
    // resources below write the folder they lie in.
    storeName(name);
    updateXml();
    rootBase().autoSave(Change::Files);
    return true;
}

bool TResourcesDir::renameDirectory(const QString& name) {
    const QString from = directory();
    // A folder may exist in the tree only. Then there is nothing to rename, and it succeeds as
    // long as the base can be reached.
    if (!QFileInfo(from).isDir())
        return rootBase().isWithinReach();
    // An animation of the same name keeps its frames in this directory too.
    if (!isInsideBase(*this, from) || parent()->enclosingFolder()->sharesDirectory(*this))
        return false;
    const QString to = parent()->directory() + '/' + name;
    // An empty directory of that name is what a folder leaves behind when the project is closed.
    if (name.compare(this->name(), Qt::CaseInsensitive) != 0)
        removeDirectoryIfEmpty(*this, to);
    return moveDirectory(*this, from, to);
}

QString TResourcesDir::path() const {
    return parent()->path() + '/' + name();
}

// Paths are relative to the parent's directory and grow by one name per level: "a.png" in "icons"
// in "ui" becomes "icons/a.png", then "ui/icons/a.png". moveHere depends on this when it puts the
// source and target directories in front.
QStringList TResourcesDir::ownedFiles() const {
    QStringList files;
    for (int row = 0; row < childCount(); ++row) {
        for (const QString& file : child(row)->ownedFiles())
            files << name() + '/' + file;
    }
    return files;
}

// One child that cannot be deleted, at any depth of plain folders, blocks the whole folder. An
// empty folder can be deleted.
bool TResourcesDir::canDelete() const {
    for (int row = 0; row < childCount(); ++row) {
        if (!child(row)->canDelete())
            return false;
    }
    return true;
}

void TResourcesDir::OnDelete(Files files) {
    TTreeItem::OnDelete(files);
    // The directory comes last and stays if anything still lies in it, such as files that no
    // resource here owns.
    removeDirectoryIfEmpty(*this, directory());
}

} // namespace tessarine::assets
