#pragma once

#include "assetcomposer/base/BaseContext.h"

#include <QString>
#include <QStringList>

#include <memory>
#include <vector>

namespace tessarine::assets {

class TProject;
class TreeObserver;
class TResourcesDir;
class TRootBase;

/// The numbers travel in the drag payload.
enum class ItemType {
    Project = 1,
    /// Also a base.
    Folder = 2,
    Image = 3,
    Animation = 4,
    Sound = 5,
    Video = 6,
    Font = 7,
    Model = 8,
    Particles = 9,
    Container = 10,
    Atlas = 11,
    PackedImage = 12,
    Config = 14,
};

/// A node of the resource tree. It keeps its address from its creation to its removal, however it is moved.
class TTreeItem {
public:
    /// The parent lists the item only once it has been given to `appendChild`.
    TTreeItem(QString name, TTreeItem* parent) : m_name(std::move(name)), m_parent(parent) {}
    virtual ~TTreeItem() = default;
    TTreeItem(const TTreeItem&) = delete;
    TTreeItem& operator=(const TTreeItem&) = delete;

    [[nodiscard]] virtual ItemType type() const = 0;
    /// Whether this is a `TResourcesDir`: a folder, a base, a container or an atlas.
    [[nodiscard]] virtual bool isFolder() const { return false; }
    /// The name of an icon of the shared set; empty for none.
    [[nodiscard]] virtual QString iconName() const = 0;

    [[nodiscard]] const QString& name() const { return m_name; }
    /// Renames the item with all that depends on its name. False, after telling the user why, when it is refused.
    virtual bool setName(const QString& name);
    /// Set by the check for missing files; the tree shows the item in red.
    [[nodiscard]] bool marked() const { return m_marked; }
    void mark();

    [[nodiscard]] TTreeItem* parent() const { return m_parent; }
    /// Null outside the range.
    [[nodiscard]] TTreeItem* child(int row) const;
    [[nodiscard]] int childCount() const { return static_cast<int>(m_children.size()); }
    [[nodiscard]] int row() const;
    /// The number of ancestors.
    [[nodiscard]] int level() const;
    /// Whether this is `ancestor` or lies below it.
    [[nodiscard]] bool isWithin(const TTreeItem& ancestor) const;
    [[nodiscard]] TProject& project() const;
    /// The base at or above this item. Not for the project itself.
    [[nodiscard]] TRootBase& rootBase() const;
    /// The item itself when it is a folder, else the folder that holds it. Null for the project.
    [[nodiscard]] TResourcesDir* enclosingFolder() const;
    [[nodiscard]] BaseContext& context() const;

    /// This item and all below it that are a `T`, in tree order.
    template <typename T>
    [[nodiscard]] std::vector<T*> all() {
        std::vector<T*> found;
        collect(found);
        return found;
    }

    /// "/main/menu/ui" for the folder ui and for the resources in it.
    [[nodiscard]] virtual QString path() const;
    /// The part of `path` below the base as elements store it: "menu/ui/", or empty.
    [[nodiscard]] QString dir() const;
    /// The project folder followed by `path`.
    [[nodiscard]] QString directory() const;
    /// Where the item's own pictures lie.
    [[nodiscard]] virtual QString framesDirectory() const { return directory(); }
    /// The files of this item and of all below it, relative to its parent's directory.
    [[nodiscard]] virtual QStringList ownedFiles() const { return {}; }

    [[nodiscard]] virtual bool canDrag() const { return false; }
    [[nodiscard]] virtual bool canEdit() const { return false; }
    /// Whether it may be deleted without asking.
    [[nodiscard]] virtual bool canDelete() const { return false; }
    /// Whether `item` may be moved here.
    [[nodiscard]] virtual bool canAccept(const TTreeItem& /*item*/) const { return false; }
    /// False when a file of the item would meet one of the same name in `directory`.
    [[nodiscard]] virtual bool canMoveTo(const QString& directory) const;

    /// Writes the item's new place into the elements at and below it.
    virtual void updateXml();

    /// Adds a child at its sorted place: folders first, then by name.
    template <typename T>
    T* appendChild(std::unique_ptr<T> item) {
        T* added = item.get();
        insertSorted(std::move(item));
        return added;
    }
    /// For building a tree that nobody shows yet: quick, and to be followed by `sortTree`.
    void appendUnsorted(std::unique_ptr<TTreeItem> item);
    void sortTree();

    /// Whether removing an item also deletes its files.
    enum class Files { Delete, Keep };
    /// Takes a child out of the tree and out of its base, and destroys it. It requests no save.
    void removeChild(TTreeItem& item, Files files = Files::Delete);

protected:
    /// Removes the item's element, and its files unless they are kept. Its parent no longer lists it.
    virtual void OnDelete(Files files);

    void storeName(const QString& name);
    void notifyChanged();
    /// Takes a child out of the tree and leaves everything else about it alone.
    std::unique_ptr<TTreeItem> takeChild(TTreeItem& item);
    /// Makes an item of another parent the child at `row`.
    void adoptChild(TTreeItem& item, int row);
    /// Takes over the children of an item that is no longer in the tree.
    void adoptChildrenOf(TTreeItem& other);

private:
    template <typename T>
    void collect(std::vector<T*>& found) {
        if (auto* self = dynamic_cast<T*>(this))
            found.push_back(self);
        for (const auto& item : m_children)
            item->collect(found);
    }

    [[nodiscard]] TreeObserver& observer() const;
    void insertSorted(std::unique_ptr<TTreeItem> item);
    std::unique_ptr<TTreeItem> release(int row);
    void sortChildren();

    QString m_name;
    TTreeItem* m_parent;
    std::vector<std::unique_ptr<TTreeItem>> m_children;
    /// Where the parent listed this item when last asked.
    mutable int m_rowHint = 0;
    /// A rename or a drop leaves the children as they are until the next one is added.
    bool m_sorted = true;
    bool m_marked = false;
};

} // namespace tessarine::assets
