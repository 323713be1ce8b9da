/*
 * Presents a project to Qt as a tree of one column, in which an index carries the pointer to its
 * item and the project itself is the invalid index. The project reports its changes through the
 * observer methods, which bracket an insertion, removal or rearrangement with the signals and
 * calls that Qt requires. The dragged items decide in flags who accepts a drop, and dropMimeData
 * then moves them. As they are plain pointers, the list is emptied whenever the project is
 * replaced or an item is about to go.
 */
#include "assetcomposer/app/tree/TProjectModel.h"

#include "assetcomposer/base/resources/TBaseResource.h"
#include "common/formats/drag/DragPayload.h"
#include "common/ui/Icons.h"

#include <QColor>
#include <QMimeData>

namespace tessarine::assets {

// The old project is detached before the new one is attached, and both happen within the reset, so
// that views give up their indexes to the old items.
void TProjectModel::setProject(TProject* project) {
    beginResetModel();
    if (m_project)
        m_project->setObserver(nullptr);
    m_project = project;
    if (m_project)
        m_project->setObserver(this);
    m_draggedItems.clear();
    endResetModel();
}

void TProjectModel::allowEditing(bool renaming, bool dropping) {
    m_renaming = renaming;
    m_dropping = dropping;
}

TTreeItem* TProjectModel::itemFromIndex(const QModelIndex& index) {
    return static_cast<TTreeItem*>(index.internalPointer());
}

TreeItems TProjectModel::itemsFromIndexes(const QModelIndexList& indexes) {
    TreeItems items;
    for (const QModelIndex& index : indexes) {
        if (index.isValid())
            items << itemFromIndex(index);
    }
    return items;
}

// The row is asked of the item at this moment, so the index is right only until the next
// insertion, removal or rearrangement around it.
QModelIndex TProjectModel::indexOf(const TTreeItem* item) const {
    return item && item != m_project ? createIndex(item->row(), 0, const_cast<TTreeItem*>(item)) : QModelIndex();
}

QModelIndex TProjectModel::index(int row, int column, const QModelIndex& parent) const {
    // Without a project rowCount is 0, so hasIndex fails before the null root would be used.
    return hasIndex(row, column, parent) ? createIndex(row, 0, itemOrRoot(parent)->child(row)) : QModelIndex();
}

QModelIndex TProjectModel::parent(const QModelIndex& index) const {
    return index.isValid() ? indexOf(itemFromIndex(index)->parent()) : QModelIndex();
}

int TProjectModel::rowCount(const QModelIndex& parent) const {
    return m_project ? itemOrRoot(parent)->childCount() : 0;
}

QVariant TProjectModel::data(const QModelIndex& index, int role) const {
    const TTreeItem* item = itemFromIndex(index);
    if (!item)
        return {};
    switch (role) {
    case Qt::DisplayRole:
    case Qt::EditRole:
        return item->name();
    case Qt::DecorationRole:
        return item->iconName().isEmpty() ? QIcon() : icon(item->iconName());
    case Qt::ToolTipRole:
        if (const auto* resource = dynamic_cast<const TBaseResource*>(item))
            return QString("id=%1").arg(resource->id());
        return {};
    case Qt::ForegroundRole:
        return item->marked() ? QColor(Qt::red) : QVariant();
    default:
        return {};
    }
}

bool TProjectModel::setData(const QModelIndex& index, const QVariant& value, int role) {
    return role == Qt::EditRole && m_renaming && index.isValid() && renameItem(*itemFromIndex(index), value.toString());
}

Qt::ItemFlags TProjectModel::flags(const QModelIndex& index) const {
    const TTreeItem* item = itemFromIndex(index);
    if (!item)
        return Qt::NoItemFlags;
    Qt::ItemFlags flags = Qt::ItemIsSelectable | Qt::ItemIsEnabled | Qt::ItemIsDragEnabled;
    flags.setFlag(Qt::ItemIsEditable, m_renaming);
    // One item that is not accepted rules out the drop for all. The test for an empty list is
    // needed because all_of is true for it, which would open every item to drops from elsewhere.
    flags.setFlag(Qt::ItemIsDropEnabled, m_dropping && !m_draggedItems.isEmpty() &&
                                             std::ranges::all_of(m_draggedItems, [item](const TTreeItem* one) {
                                                 return item->canAccept(*one);
                                             }));
    return flags;
}

QStringList TProjectModel::mimeTypes() const {
    return {kDragMimeType};
}

QMimeData* TProjectModel::mimeData(const QModelIndexList& indexes) const {
    auto* data = new QMimeData;
    data->setData(kDragMimeType, beginDrag(*m_project, itemsFromIndexes(indexes)));
    return data;
}

bool TProjectModel::dropMimeData(const QMimeData* data, Qt::DropAction action, int row, int,
                                 const QModelIndex& parent) {
    if (action == Qt::IgnoreAction)
        return true;
    // The flags also turn away a drop on empty space, as an invalid index has none, and a payload
    // of the right format that does not come from this tree's own drag.
    if (!data->hasFormat(kDragMimeType) || !flags(parent).testFlag(Qt::ItemIsDropEnabled))
        return false;
    emit aboutToDrop();
    // The items move here and now; the removal of the source rows that Qt then asks for is left undone.
    const TreeItems items = std::exchange(m_draggedItems, {});
    // Qt gives row -1 for a drop on the item itself, which becomes 0 here.
    TTreeItem* last = moveItems(items, *itemFromIndex(parent), std::max(0, row));
    if (!last)
        return false;
    revokeDrag(items);
    emit dropSuccessful(last);
    return true;
}

Qt::DropActions TProjectModel::supportedDropActions() const {
    return m_dropping ? Qt::MoveAction : Qt::IgnoreAction;
}

void TProjectModel::aboutToInsert(TTreeItem& parent, int row) {
    beginInsertRows(indexOf(&parent), row, row);
}

void TProjectModel::inserted() {
    endInsertRows();
}

void TProjectModel::aboutToRemove(TTreeItem& parent, int row) {
    m_changing = true;
    // The whole list goes, since any dragged item may lie below the one removed.
    m_draggedItems.clear();
    // Sent while the parent still lists the item, so that listeners can follow it and what is
    // below it.
    emit aboutToRemoveItem(parent.child(row));
    beginRemoveRows(indexOf(&parent), row, row);
}

void TProjectModel::removed() {
    // The flag is lowered only afterwards, so whoever is called by endRemoveRows still sees
    // isChanging.
    endRemoveRows();
    m_changing = false;
}

void TProjectModel::aboutToRearrange() {
    m_changing = true;
    emit layoutAboutToBeChanged();
}

void TProjectModel::rearranged() {
    const QModelIndexList before = persistentIndexList();
    QModelIndexList after;
    // The pointers outlive the rearrangement, only the rows are outdated: an item that went from
    // row 2 to row 0 gets an index with the same pointer and row 0.
    for (const QModelIndex& index : before)
        after << indexOf(itemFromIndex(index));
    changePersistentIndexList(before, after);
    // Lowered before the signal, because views look at the items again when they receive it.
    m_changing = false;
    emit layoutChanged();
}

void TProjectModel::changed(TTreeItem& item) {
    // An item is also changed while it is being made, before its parent lists it.
    if (item.parent() && item.parent()->child(item.row()) == &item)
        emit dataChanged(indexOf(&item), indexOf(&item));
}

TTreeItem* TProjectModel::itemOrRoot(const QModelIndex& index) const {
    return index.isValid() ? itemFromIndex(index) : m_project;
}

} // namespace tessarine::assets
