#pragma once

#include "levelcomposer/history/ProjectStructure.h"
#include "levelcomposer/tree/core/TreeItem.h"

#include <QAbstractItemModel>

namespace tessarine::level {

/// The rows of the project tree: a mirror of the current layout that follows each edit of its structure in every place
/// where the edited item is shown. What a row displays is left to `TreeModel`.
class TreeRows : public QAbstractItemModel {
    Q_OBJECT

public:
    enum Column { NameColumn, EyeColumn, LockColumn, ColumnCount };

    explicit TreeRows(ProjectStructure& structure);
    ~TreeRows() override;

    [[nodiscard]] QModelIndex index(int row, int column, const QModelIndex& parent = {}) const override;
    [[nodiscard]] QModelIndex parent(const QModelIndex& index) const override;
    [[nodiscard]] int rowCount(const QModelIndex& parent = {}) const override;
    [[nodiscard]] int columnCount(const QModelIndex& = {}) const override { return ColumnCount; }

    /// Null for an invalid index.
    [[nodiscard]] static TreeItem* itemOf(const QModelIndex& index);
    [[nodiscard]] static PropertyOwner* ownerOf(const QModelIndex& index);
    /// Null while no layout is shown.
    [[nodiscard]] TreeItem* layoutItem() const { return m_layoutItem.get(); }
    [[nodiscard]] QModelIndex indexOfItem(const TreeItem* item) const;
    /// The item's row under that screen when it has one there, else its first; invalid when it has none. No search.
    [[nodiscard]] QModelIndex indexForOwner(const PropertyOwner* owner, const Screen* preferred = nullptr) const;
    [[nodiscard]] QList<TreeItem*> itemsOf(const PropertyOwner* owner) const;

    /// Shows a layout anew; null empties the tree.
    void setupLayout(Layout* layout);
    /// Catches up with what has changed below an item behind the structure's back. A row whose id is still there stays.
    /// Below a layout, the objects of the scenes that are still the same items are taken to be unchanged.
    void reload(const PropertyOwner& owner);
    /// Tells the views that the item's rows, and optionally all below them, look different.
    void refreshRows(const PropertyOwner* owner, bool withChildren = false);

private:
    void itemInserted(PropertyOwner* owner, const TreePlace& place);
    void itemRemoved(PropertyOwner* owner, const TreePlace& place);
    void itemMoved(PropertyOwner* owner, const TreePlace& from, const TreePlace& to);
    void refreshSceneIcons(const PropertyOwner& owner);

    [[nodiscard]] std::unique_ptr<TreeItem> createItem(PropertyOwner& owner);
    void bind(TreeItem& item, PropertyOwner& owner);
    void unbindAll(const TreeItem& item);
    void insertItem(TreeItem& parent, int row, PropertyOwner& owner);
    void removeItem(TreeItem& parent, int row);
    void moveItem(TreeItem& from, int fromRow, TreeItem& to, int toRow);
    void matchChildren(TreeItem& parent);
    void refreshChildren(const TreeItem& parent, bool recursively);

    ProjectStructure& m_structure;
    std::unique_ptr<TreeItem> m_layoutItem;
    QMultiHash<const PropertyOwner*, TreeItem*> m_items;
};

} // namespace tessarine::level
