/*
 * Presents the folders and records of a base to Qt views and carries out their edits, drags and
 * drops. Each valid index carries a pointer to its item, while the invalid index stands for the
 * base, whose one visible child is the top folder. Changes of shape are wrapped in the signals
 * that Qt requires, and sorting goes through a `Batch`, which collects folders and sorts them once
 * when the outermost batch ends. `edited` is emitted only for what a view does, not for calls such
 * as `renameItem`.
 */
#include "textcomposer/base/tree/TTreeModel.h"

#include "common/environment/Questions.h"
#include "common/formats/drag/DragPayload.h"
#include "textcomposer/base/TTextsFile.h"

#include <QFileInfo>

namespace tessarine::texts {

TTreeModel::Batch::Batch(TTreeModel& model) : m_model(model) {
    // Batches may nest; only the outermost announces the change.
    if (m_model.m_batchDepth++ == 0)
        emit m_model.layoutAboutToBeChanged();
}

TTreeModel::Batch::~Batch() {
    if (--m_model.m_batchDepth > 0)
        return;
    for (TTextDirectory* folder : std::exchange(m_model.m_unsorted, {}))
        folder->sortChildren();
    // Sorting has changed the rows, but the old indexes still point to their items, from which the
    // new ones are made. An item deleted during the batch would leave such a pointer dangling.
    const QModelIndexList before = m_model.persistentIndexList();
    QModelIndexList after;
    for (const QModelIndex& index : before)
        after << m_model.indexForItem(m_model.itemFromIndex(index));
    m_model.changePersistentIndexList(before, after);
    emit m_model.layoutChanged();
}

TTreeItem* TTreeModel::itemFromIndex(const QModelIndex& index) const {
    return index.isValid() ? static_cast<TTreeItem*>(index.internalPointer()) : &m_base;
}

TTextDirectory* TTreeModel::folderFromIndex(const QModelIndex& index) const {
    // Null for a record, which callers use to tell that an index has no children.
    return dynamic_cast<TTextDirectory*>(itemFromIndex(index));
}

QModelIndex TTreeModel::indexForItem(const TTreeItem* item) const {
    // An item without a parent is the base and gets the invalid index, the reverse of
    // `itemFromIndex`.
    return item && item->parentItem() ? createIndex(item->row(), 0, const_cast<TTreeItem*>(item)) : QModelIndex();
}

QModelIndex TTreeModel::findNext(const FindRequest& request) const {
    return indexForItem(ItemFinder(request).findNext(m_base));
}

void TTreeModel::insertItem(TTextDirectory& folder, std::unique_ptr<TTreeItem> item, bool sort) {
    const bool announce = m_batchDepth == 0;
    if (announce)
        beginInsertRows(indexForItem(&folder), folder.childCount(), folder.childCount());
    folder.appendChild(std::move(item));
    if (announce)
        endInsertRows();
    if (sort)
        sortFolder(folder);
}

void TTreeModel::sortFolder(TTextDirectory& folder) {
    // Without an outer batch this one is the outermost, and its end sorts the folder on return.
    // Inside another it only leaves the folder in the set, so many insertions cost one sort.
    const Batch batch(*this);
    m_unsorted << &folder;
}

bool TTreeModel::removeItem(const TTreeItem& item) {
    if (&item == &m_base.rootFolder() || !item.parentItem() || !item.parentItem()->canRemoveChild(item.row()))
        return false;
    removeEvenIfProtected(item);
    return true;
}

void TTreeModel::removeEvenIfProtected(const TTreeItem& item) {
    const int row = item.row();
    beginRemoveRows(indexForItem(item.parentItem()), row, row);
    // Held to the end of the function, so the item still exists while views handle the removal.
    // The caller's reference is dead afterwards.
    const std::unique_ptr<TTreeItem> removed = item.parentItem()->takeChild(row);
    endRemoveRows();
}

bool TTreeModel::removeRows(int row, int count, const QModelIndex& parent) {
    qDebug("removeRows");
    const TTextDirectory* folder = folderFromIndex(parent);
    // Written as a subtraction so that a large count cannot overflow `row + count`.
    if (folder && row >= 0 && count <= folder->childCount() - row) {
        // From the last row up, so that a removal does not shift the rows still to be visited.
        for (int last = row + count - 1; last >= row; --last)
            removeItem(*folder->child(last));
    }
    return true;
}

void TTreeModel::renameItem(TTreeItem& item, const QString& name) {
    item.setName(name);
    emit dataChanged(indexForItem(&item), indexForItem(&item));
}

QModelIndex TTreeModel::index(int row, int column, const QModelIndex& parent) const {
    const TTextDirectory* folder = folderFromIndex(parent);
    return folder && column == 0 ? indexForItem(folder->child(row)) : QModelIndex();
}

QModelIndex TTreeModel::parent(const QModelIndex& index) const {
    return indexForItem(itemFromIndex(index)->parentItem());
}

int TTreeModel::rowCount(const QModelIndex& parent) const {
    const TTextDirectory* folder = folderFromIndex(parent);
    return folder ? folder->childCount() : 0;
}

QVariant TTreeModel::data(const QModelIndex& index, int role) const {
    if (!index.isValid())
        return {};
    const TTreeItem& item = *itemFromIndex(index);
    switch (role) {
    case Qt::DisplayRole:
    case Qt::EditRole:
        return item.name();
    case Qt::DecorationRole:
        return m_iconProvider ? m_iconProvider(item.iconName()) : QVariant();
    case Qt::ToolTipRole:
        return item.toolTip();
    default:
        return {};
    }
}

bool TTreeModel::setData(const QModelIndex& index, const QVariant& value, int role) {
    TTreeItem& item = *itemFromIndex(index);
    const QString name = value.toString();
    // An invalid index is turned away here too, as its flags allow only drops.
    if (role != Qt::EditRole || !flags(index).testFlag(Qt::ItemIsEditable))
        return false;
    if (item.isFolder() && !isFolderName(name)) {
        m_prompts.warn({}, tr(kFolderNameRule));
        return false;
    }
    if (name != item.name()) {
        // Only folder names must be distinct. The folder being renamed is of its own kind and so
        // does not stand in its own way.
        renameItem(item, item.isFolder() ? item.parentItem()->distinctFolderName(name, item.kind()) : name);
        emit edited();
    }
    return true;
}

Qt::ItemFlags TTreeModel::flags(const QModelIndex& index) const {
    // A drop on the empty area is accepted and goes to the top folder.
    if (!index.isValid())
        return Qt::ItemIsDropEnabled;
    const TTreeItem& item = *itemFromIndex(index);
    const Qt::ItemFlags basic = QAbstractItemModel::flags(index);
    if (item.isDraggable())
        return basic | Qt::ItemIsEditable | Qt::ItemIsDragEnabled;
    if (item.isFolder() && item.kind() != ItemKind::SystemFolder)
        return basic | Qt::ItemIsEditable | Qt::ItemIsDropEnabled;
    // System texts and system folders end here and can be neither renamed nor dropped on.
    return basic;
}

QStringList TTreeModel::mimeTypes() const {
    return {kDragMimeType};
}

QMimeData* TTreeModel::mimeData(const QModelIndexList& indexes) const {
    const QFileInfo file(m_base.fileName());
    TextsDrag drag{file.path(), file.completeBaseName()};
    for (const QModelIndex& index : indexes) {
        // Only ids travel, and folders in the selection are skipped.
        if (const auto* record = dynamic_cast<const TRecord*>(itemFromIndex(index)))
            drag.ids << record->id;
    }
    return dragMimeData(encodeDrag(drag)).release();
}

bool TTreeModel::dropMimeData(const QMimeData* data, Qt::DropAction action, int, int column,
                              const QModelIndex& parent) {
    if (action == Qt::IgnoreAction)
        return true;
    const std::optional<TextsDrag> drag = readTextsDrag(data);
    TTextDirectory* target = parent.isValid() ? folderFromIndex(parent) : &m_base.rootFolder();
    if (!drag || column > 0 || !target || target->kind() == ItemKind::SystemFolder)
        return false;
    // The tree may change while the question is on screen. A persistent index turns invalid if the
    // target is removed, so it is tested after the answer.
    const QPersistentModelIndex targetIndex = indexForItem(target);
    if (target->kind() == ItemKind::UntranslatableFolder && (!confirmUntranslatableDrop() || !targetIndex.isValid()))
        return false;

    // Looked up after the question, so that no pointer is held across it. Ids that the base does
    // not have are skipped.
    const QHash<int, TRecord*> records = m_base.recordsById();
    for (const int id : drag->ids) {
        if (TRecord* record = records.value(id); record && record->isDraggable())
            moveRecord(*record, *target);
    }
    sortFolder(*target);
    emit edited();
    return true;
}

bool TTreeModel::confirmUntranslatableDrop() {
    return askToContinueUnlessSilenced(
        m_prompts, tr("You are copying record in folder \"untranslatable\".\n you'll lose all languages except en"),
        m_askUntranslatableCopy);
}

void TTreeModel::moveRecord(TRecord& record, TTextDirectory& target) {
    TTextDirectory& source = *record.parentItem();
    const int row = record.row();
    // `beginMoveRows` must come before any change and can refuse, and then nothing moves. A record
    // dropped on its own folder stays where it is.
    if (&source == &target ||
        !beginMoveRows(indexForItem(&source), row, row, indexForItem(&target), target.childCount()))
        return;
    target.appendChild(source.takeChild(row));
    m_base.putLastInFile(record);
    if (auto* text = dynamic_cast<TTextRecord*>(&record))
        text->enforceUntranslatable();
    endMoveRows();
}

} // namespace tessarine::texts
