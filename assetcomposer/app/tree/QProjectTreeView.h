#pragma once

#include "assetcomposer/app/tree/TProjectModel.h"
#include "common/ui/NamedRows.h"

namespace tessarine::assets {

/// The view of the resource tree, which owns its model. It speaks of items, not of indexes.
class QProjectTreeView : public NamedRows<QTreeView> {
    Q_OBJECT

public:
    explicit QProjectTreeView(QWidget* parent = nullptr);

    [[nodiscard]] TProjectModel& projectModel() const { return *m_model; }
    /// Null when there is none.
    [[nodiscard]] TTreeItem* currentTreeItem() const { return TProjectModel::itemFromIndex(currentIndex()); }
    [[nodiscard]] TreeItems selectedItems() const;

    /// Makes the item the current and only selected one, and scrolls to it. Null changes nothing.
    void ShowItemInView(const TTreeItem* item);
    /// Also gives the tree the keyboard.
    void goToItem(const TTreeItem* item);
    /// Has the user drag the items, to another program or within the tree.
    void dragItems(const TreeItems& items, Qt::DropActions actions);
    /// Selects what the mouse could add to the current item.
    void selectAll() override;
    /// Whether the position is on no item, or on a folder that does not accept what is dragged.
    [[nodiscard]] bool refusesDropAt(QPoint position) const;

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    void startDrag(Qt::DropActions actions) override;
    void dragMoveEvent(QDragMoveEvent* event) override;

private:
    /// Several items can be selected only when they are of one kind, such as images.
    [[nodiscard]] bool mayAddToSelection(const TTreeItem& item) const;
    [[nodiscard]] static TreeItems movableOf(const TreeItems& items);

    TProjectModel* m_model;
};

} // namespace tessarine::assets
