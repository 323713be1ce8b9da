#pragma once

#include "textcomposer/base/tree/TTreeItem.h"

#include <memory>
#include <vector>

namespace tessarine::texts {

class TRecord;

/// A folder, which owns what is in it. Folders that a view shows are changed through `TTreeModel`.
class TTextDirectory : public TTreeItem {
public:
    /// An untranslatable folder keeps only English; a system folder holds the texts that the engine itself shows.
    explicit TTextDirectory(QString name, ItemKind kind = ItemKind::Folder) : TTreeItem(kind, std::move(name)) {}

    [[nodiscard]] QString iconName() const override;
    /// Whether this is the visible top of a base.
    [[nodiscard]] bool isTopFolder() const { return parentItem() && !parentItem()->parentItem(); }

    [[nodiscard]] int childCount() const { return static_cast<int>(m_children.size()); }
    /// Null outside the children.
    [[nodiscard]] TTreeItem* child(int row) const;
    /// The folders directly inside, in the order in which they came.
    [[nodiscard]] const std::vector<TTextDirectory*>& folders() const { return m_folders; }
    /// The first folder of that name, or null.
    [[nodiscard]] TTextDirectory* folder(const QString& name) const;
    /// `name`, numbered when a folder of another kind has it here. The file knows a folder by its path alone, so the
    /// two would come back as one, and the records of either would fall under the other's rules.
    [[nodiscard]] QString distinctFolderName(const QString& name, ItemKind kind) const;
    /// All records below, depth first.
    [[nodiscard]] std::vector<TRecord*> records() const;

    void appendChild(std::unique_ptr<TTreeItem> item);
    std::unique_ptr<TTreeItem> takeChild(int row);
    /// Folders first, then by name without regard to case.
    void sortChildren();
    /// False for what a system folder holds, and for a special folder unless it lies directly in a folder of the top
    /// folder.
    [[nodiscard]] bool canRemoveChild(int row) const;

private:
    void collectRecords(std::vector<TRecord*>& records) const;

    std::vector<std::unique_ptr<TTreeItem>> m_children;
    std::vector<TTextDirectory*> m_folders;
};

} // namespace tessarine::texts
