/*
 * Shows the resource tree and turns the user's presses, keys and drags into work on items, while
 * the model deals in indexes. Presses with Shift or Ctrl and selectAll share one rule,
 * mayAddToSelection, so they extend a selection only with items of the current one's type. A drag
 * runs from startDrag to dragItems, which lends the model the movable items until the drag is
 * over, and dragMoveEvent refuses unsuitable places meanwhile. After a drop the model's
 * dropSuccessful signal leads back to ShowItemInView.
 */
#include "assetcomposer/app/tree/QProjectTreeView.h"

#include "assetcomposer/base/commands/TreeCommands.h"
#include "common/ui/Icons.h"

#include <QDrag>
#include <QDragMoveEvent>
#include <QMouseEvent>

namespace tessarine::assets {

namespace {

constexpr int kIconSize = 16;
constexpr int kDragIconSize = 32;

bool allowsMultipleSelection(ItemType type) {
    using enum ItemType;
    return type == Image || type == Animation || type == Sound || type == Video || type == Model || type == Container;
}

} // namespace

QProjectTreeView::QProjectTreeView(QWidget* parent) : NamedRows(parent), m_model(new TProjectModel(this)) {
    setObjectName("trvMainView");
    setModel(m_model);
    setContextMenuPolicy(Qt::CustomContextMenu);
    setEditTriggers(DoubleClicked | SelectedClicked | EditKeyPressed);
    setDragDropMode(InternalMove);
    setDefaultDropAction(Qt::MoveAction);
    setSelectionMode(ExtendedSelection);
    setIconSize({kIconSize, kIconSize});
    setHorizontalScrollMode(ScrollPerPixel);
    setUniformRowHeights(true);
    setAnimated(true);
    setHeaderHidden(true);
    connect(m_model, &TProjectModel::dropSuccessful, this, &QProjectTreeView::ShowItemInView);
}

TreeItems QProjectTreeView::selectedItems() const {
    return TProjectModel::itemsFromIndexes(selectionModel()->selectedIndexes());
}

void QProjectTreeView::ShowItemInView(const TTreeItem* item) {
    if (!item)
        return;
    const QModelIndex index = m_model->indexOf(item);
    selectionModel()->setCurrentIndex(index, QItemSelectionModel::ClearAndSelect);
    scrollTo(index);
}

void QProjectTreeView::goToItem(const TTreeItem* item) {
    if (!item)
        return;
    ShowItemInView(item);
    activateWindow();
    setFocus();
}

// Compares with the current item, not with the whole selection. An Image may join a current Image
// but not a current Sound, and without a current item nothing may join.
bool QProjectTreeView::mayAddToSelection(const TTreeItem& item) const {
    const TTreeItem* current = currentTreeItem();
    return current && current->type() == item.type() && allowsMultipleSelection(item.type());
}

void QProjectTreeView::mousePressEvent(QMouseEvent* event) {
    const TTreeItem* pressed = TProjectModel::itemFromIndex(indexAt(event->pos()));
    const bool extending =
        (event->modifiers() & (Qt::ShiftModifier | Qt::ControlModifier)) && pressed && pressed != currentTreeItem();
    // A plain click, a click on empty space and a click on the current item all go through.
    // Dereferencing is possible because extending implies that an item was pressed.
    if (!extending || mayAddToSelection(*pressed))
        NamedRows::mousePressEvent(event);
    else
        ignoreMoves();
}

void QProjectTreeView::focusOutEvent(QFocusEvent* event) {
    // Calls off the name that a click is about to open: it would take what is typed elsewhere.
    edit(currentIndex(), CurrentChanged, nullptr);
    QTreeView::focusOutEvent(event);
}

// Walks only the rows on show, since indexBelow passes over the content of collapsed folders. If
// nothing qualifies, the selection stays as it was.
void QProjectTreeView::selectAll() {
    QItemSelection selection;
    for (QModelIndex index = m_model->index(0, 0, {}); index.isValid(); index = indexBelow(index)) {
        if (mayAddToSelection(*TProjectModel::itemFromIndex(index)))
            selection.select(index, index);
    }
    if (!selection.isEmpty())
        selectionModel()->select(selection, QItemSelectionModel::ClearAndSelect);
}

void QProjectTreeView::startDrag(Qt::DropActions actions) {
    dragItems(selectedItems(), actions);
}

void QProjectTreeView::dragItems(const TreeItems& items, Qt::DropActions actions) {
    if (items.isEmpty())
        return;
    const QPixmap picture = icon(items.front()->iconName()).pixmap(kDragIconSize);
    QModelIndexList indexes;
    for (const TTreeItem* item : items)
        indexes << m_model->indexOf(item);
    auto* drag = new QDrag(this);
    drag->setMimeData(m_model->mimeData(indexes));
    drag->setPixmap(picture);
    drag->setHotSpot(QPoint(kDragIconSize, kDragIconSize) / 2);
    // The payload above describes all items, but only these can be moved by a drop within the
    // tree. An empty list still allows dragging to another program.
    m_model->setDraggedItems(movableOf(items));
    if (drag->exec(actions, Qt::MoveAction) == Qt::IgnoreAction)
        revokeDrag(items);
    m_model->setDraggedItems({});
}

void QProjectTreeView::dragMoveEvent(QDragMoveEvent* event) {
    // The base class may accept the event, so the refusal has to come after it.
    QTreeView::dragMoveEvent(event);
    if (refusesDropAt(event->pos()))
        event->ignore();
}

bool QProjectTreeView::refusesDropAt(QPoint position) const {
    const QModelIndex index = indexAt(position);
    if (!index.isValid())
        return true;
    // Qt would take it for a drop beside the folder, and so into its parent. That is only meant at the row's edges.
    const int height = visualRect(index).height();
    // In a row 20 pixels high the edge is 4, so an unwilling folder refuses at y 4 to 15 and
    // leaves 0 to 3 and 16 to 19 for drops beside it.
    const int edge = height / 5;
    const int y = position.y() - visualRect(index).top();
    return TProjectModel::itemFromIndex(index)->isFolder() && !index.flags().testFlag(Qt::ItemIsDropEnabled) &&
           y >= edge && y < height - edge;
}

TreeItems QProjectTreeView::movableOf(const TreeItems& items) {
    TreeItems movable;
    for (TTreeItem* item : items) {
        if (!item->canDrag())
            continue;
        // Items of different levels are not moved together: levels 2, 2 and 3 give an empty list,
        // not the first two.
        if (!movable.isEmpty() && item->level() != movable.first()->level())
            return {};
        movable << item;
    }
    return movable;
}

} // namespace tessarine::assets
