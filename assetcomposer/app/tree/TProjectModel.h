#pragma once

#include "assetcomposer/base/TProject.h"
#include "assetcomposer/base/TreeObserver.h"
#include "assetcomposer/base/commands/TreeCommands.h"

#include <QAbstractItemModel>

namespace tessarine::assets {

/// The resource tree for Qt's views, with renaming, dragging out, and moving by drag and drop.
class TProjectModel : public QAbstractItemModel, private TreeObserver {
    Q_OBJECT

public:
    using QAbstractItemModel::QAbstractItemModel;

    /// Null for none. The old project must still be alive.
    void setProject(TProject* project);
    void allowEditing(bool renaming, bool dropping);

    /// Null for an invalid index.
    [[nodiscard]] static TTreeItem* itemFromIndex(const QModelIndex& index);
    [[nodiscard]] static TreeItems itemsFromIndexes(const QModelIndexList& indexes);
    [[nodiscard]] QModelIndex indexOf(const TTreeItem* item) const;
    /// Whether items are half removed or half moved, so that none may be looked at.
    [[nodiscard]] bool isChanging() const { return m_changing; }

    /// The items that a drop would move; empty while the tree's own drag is not under way.
    void setDraggedItems(const TreeItems& items) { m_draggedItems = items; }

    [[nodiscard]] QModelIndex index(int row, int column, const QModelIndex& parent = {}) const override;
    [[nodiscard]] QModelIndex parent(const QModelIndex& index) const override;
    [[nodiscard]] int rowCount(const QModelIndex& parent = {}) const override;
    [[nodiscard]] int columnCount(const QModelIndex& = {}) const override { return 1; }
    [[nodiscard]] QVariant data(const QModelIndex& index, int role) const override;
    bool setData(const QModelIndex& index, const QVariant& value, int role = Qt::EditRole) override;
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex& index) const override;

    [[nodiscard]] QStringList mimeTypes() const override;
    [[nodiscard]] QMimeData* mimeData(const QModelIndexList& indexes) const override;
    bool dropMimeData(const QMimeData* data, Qt::DropAction action, int row, int column,
                      const QModelIndex& parent) override;
    [[nodiscard]] Qt::DropActions supportedDragActions() const override { return Qt::MoveAction | Qt::CopyAction; }
    [[nodiscard]] Qt::DropActions supportedDropActions() const override;

signals:
    /// Whoever points to the item or to one below it must let go now.
    void aboutToRemoveItem(tessarine::assets::TTreeItem* item);
    /// Items that may be on show are about to move.
    void aboutToDrop();
    void dropSuccessful(tessarine::assets::TTreeItem* lastMoved);

private:
    void aboutToInsert(TTreeItem& parent, int row) override;
    void inserted() override;
    void aboutToRemove(TTreeItem& parent, int row) override;
    void removed() override;
    void aboutToRearrange() override;
    void rearranged() override;
    void changed(TTreeItem& item) override;

    [[nodiscard]] TTreeItem* itemOrRoot(const QModelIndex& index) const;

    TProject* m_project = nullptr;
    TreeItems m_draggedItems;
    bool m_renaming = true;
    bool m_dropping = true;
    bool m_changing = false;
};

} // namespace tessarine::assets
