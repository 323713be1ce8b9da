#pragma once

#include "assetcomposer/base/SourceFile.h"
#include "assetcomposer/base/TTreeItem.h"
#include "assetcomposer/base/resources/ImageParameters.h"

#include <QList>

namespace tessarine::assets {

class T3DModelResource;
class TAnimationResource;
class TBaseResource;
class TConfigResource;
class TFontResource;
class TImageResource;
class TMPResource;
class TResourcesContainer;
class TSoundResource;
class TVideoResource;

/// A folder of resources and its directory. It has no element: each resource stores the folder that it lies in.
class TResourcesDir : public TTreeItem {
public:
    using TTreeItem::TTreeItem;

    // Each of these gives null, after telling the user why, when nothing was added. Nothing has changed then.
    TResourcesDir* addFolder(const QString& name);
    TResourcesContainer* addContainer(const QString& name);
    TImageResource* addImage(const SourceFile& file, const ImageParameters& parameters = {});
    /// With `filesInPlace` the frames lie in the animation's directory already.
    TAnimationResource* addAnimation(const QString& name, const QList<SourceFile>& files, bool filesInPlace = false);
    TSoundResource* addSound(const SourceFile& file);
    TVideoResource* addVideo(const SourceFile& file);
    TFontResource* addFont(const SourceFile& file);
    TConfigResource* addConfig(const SourceFile& file);
    /// The path of `texture` may be empty.
    TMPResource* addMagicParticles(const SourceFile& config, const SourceFile& texture);
    T3DModelResource* add3DModel(const SourceFile& file);

    /// Moves an item of the same base here, with its files. False, with nothing moved, when that is not possible.
    bool moveHere(TTreeItem& item, int row = 0);
    /// Warns and gives false when a child other than `asking` has the directory `name`, or when that is no plain name.
    [[nodiscard]] bool checkFolderName(const QString& name, const TTreeItem* asking = nullptr) const;

    /// Replaces a child folder by a container of its name and content, and the other way round.
    TResourcesContainer* convertToContainer(TResourcesDir& folder);
    TResourcesDir* convertToFolder(TResourcesContainer& container);

    [[nodiscard]] TResourcesDir* childFolderByName(const QString& name) const;
    /// The folder at a "/"-separated path below this one. Missing folders are made, in the tree only.
    TResourcesDir& getFolderByPath(const QString& path);
    /// The child folder or animation, other than `except`, whose directory has that name, or would on Windows.
    [[nodiscard]] TTreeItem* ownerOfDirectory(const QString& name, const TTreeItem* except = nullptr) const;
    /// Whether the child's directory is also another child's.
    [[nodiscard]] bool sharesDirectory(const TTreeItem& item) const;
    /// A resource of this folder, other than `except`, that uses the file of that name; null when there is none.
    [[nodiscard]] TBaseResource* userOfFile(const QString& fileName, const TTreeItem* except = nullptr) const;

    /// Sets the own dynamic flag of every image below this folder.
    void setImagesDynamicRecursive(bool dynamic);

    [[nodiscard]] ItemType type() const override { return ItemType::Folder; }
    [[nodiscard]] bool isFolder() const override { return true; }
    [[nodiscard]] QString iconName() const override { return "folder"; }
    bool setName(const QString& name) override;
    [[nodiscard]] QString path() const override;
    [[nodiscard]] QStringList ownedFiles() const override;
    [[nodiscard]] bool canDrag() const override { return true; }
    [[nodiscard]] bool canEdit() const override { return true; }
    [[nodiscard]] bool canDelete() const override;
    [[nodiscard]] bool canAccept(const TTreeItem& item) const override;
    [[nodiscard]] bool canMoveTo(const QString&) const override { return true; }

protected:
    void OnDelete(Files files) override;

    /// Takes back what a dynamic container made of the pictures at and below an item.
    /// The next save marks frames and models' textures too, as long as they lie in such a container.
    static void clearDynCont(TTreeItem& item);

private:
    [[nodiscard]] bool checkDirectoryName(const QString& name, const TTreeItem* asking, bool forContainer) const;
    [[nodiscard]] bool renameDirectory(const QString& name);

    template <typename Resource, typename... Arguments>
    Resource* addResource(const QString& name, const Arguments&... arguments);
};

} // namespace tessarine::assets
