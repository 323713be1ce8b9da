/*
 * Mirrors a project layout as a tree of items and serves it to Qt views as a model. setupLayout
 * builds the whole tree; afterwards the structure's signals become row insertions, removals and
 * moves, repeated for each place where the affected parent is shown. As one owner can have several
 * rows, m_items maps an owner's address to its rows, and bind and unbindAll keep that map in step
 * with the tree. Changes that came without signals are picked up by reload, which compares rows
 * with the structure and reuses those it can match.
 */
#include "levelcomposer/tree/core/TreeRows.h"

#include <QSet>

namespace tessarine::level {
namespace {

/// The rows from the layout down to the item, which sort in tree order.
std::vector<int> pathOf(const TreeItem* item) {
    // Climbing yields the innermost row first, so each row goes in at the front. Vectors compare
    // element by element: {0, 1, 3} sorts before {0, 2}, and a parent's {0, 1} before both.
    std::vector<int> path;
    for (; item; item = item->parentItem())
        path.insert(path.begin(), item->row());
    return path;
}

/// The same after the item has been read anew.
quint64 keyOf(const PropertyOwner& item) {
    // Objects are recognised by birthmark, the other kinds by id. Going through quint32 keeps a
    // negative id from being sign-extended: -1 becomes 4294967295.
    const auto* object = qobject_cast<const SceneObject*>(&item);
    return object ? object->birthmark() : static_cast<quint32>(item.id());
}

} // namespace

TreeRows::TreeRows(ProjectStructure& structure) : m_structure(structure) {
    connect(&structure, &ProjectStructure::inserted, this, &TreeRows::itemInserted);
    connect(&structure, &ProjectStructure::removed, this, &TreeRows::itemRemoved);
    connect(&structure, &ProjectStructure::moved, this, &TreeRows::itemMoved);
}

TreeRows::~TreeRows() = default;

QModelIndex TreeRows::index(int row, int column, const QModelIndex& parent) const {
    if (!hasIndex(row, column, parent))
        return {};
    // An invalid parent stands above the layout, whose row is the single top-level one; hasIndex
    // has already refused other rows through rowCount.
    return createIndex(row, column, parent.isValid() ? itemOf(parent)->child(row) : layoutItem());
}

QModelIndex TreeRows::parent(const QModelIndex& index) const {
    return index.isValid() ? indexOfItem(itemOf(index)->parentItem()) : QModelIndex();
}

int TreeRows::rowCount(const QModelIndex& parent) const {
    if (!parent.isValid())
        return m_layoutItem ? 1 : 0;
    // Children hang under the name column alone, as Qt models do by convention; the eye and lock
    // cells report none.
    return parent.column() == NameColumn ? itemOf(parent)->childCount() : 0;
}

TreeItem* TreeRows::itemOf(const QModelIndex& index) {
    return index.isValid() ? static_cast<TreeItem*>(index.internalPointer()) : nullptr;
}

PropertyOwner* TreeRows::ownerOf(const QModelIndex& index) {
    return index.isValid() ? itemOf(index)->getPropertyOwner() : nullptr;
}

QModelIndex TreeRows::indexOfItem(const TreeItem* item) const {
    return item ? createIndex(item->row(), NameColumn, const_cast<TreeItem*>(item)) : QModelIndex();
}

QList<TreeItem*> TreeRows::itemsOf(const PropertyOwner* owner) const {
    QList<TreeItem*> items;
    // Entries with equal keys lie next to each other in a QMultiHash, so the walk ends at the
    // first different key.
    for (auto entry = m_items.find(owner); entry != m_items.end() && entry.key() == owner; ++entry) {
        // A new item may have the address of one that is gone.
        if (entry.value()->getPropertyOwner() == owner)
            items << entry.value();
    }
    return items;
}

QModelIndex TreeRows::indexForOwner(const PropertyOwner* owner, const Screen* preferred) const {
    const QList<TreeItem*> items = itemsOf(owner);
    // False sorts before true, so rows under the preferred screen win and tree order decides among
    // equals. With paths {0, 1, 3} and {0, 2, 0}, the second is chosen when it alone lies under
    // that screen.
    const auto best = std::ranges::min_element(
        items, {}, [&](const TreeItem* item) { return std::pair(item->holdingScreen() != preferred, pathOf(item)); });
    return best == items.end() ? QModelIndex() : indexOfItem(*best);
}

void TreeRows::setupLayout(Layout* layout) {
    beginResetModel();
    // Has to come before createItem, which enters the new rows through bind; clearing afterwards
    // would lose them.
    m_items.clear();
    m_layoutItem = layout ? createItem(*layout) : nullptr;
    endResetModel();
}

// Builds the item with everything below it and emits no signals, so callers run it between the
// begin and end calls of a reset or an insertion.
std::unique_ptr<TreeItem> TreeRows::createItem(PropertyOwner& owner) {
    auto item = std::make_unique<TreeItem>();
    bind(*item, owner);
    for (PropertyOwner* child : m_structure.childrenOf(owner))
        item->insertChild(item->childCount(), createItem(*child));
    return item;
}

void TreeRows::bind(TreeItem& item, PropertyOwner& owner) {
    // The map entry sits under the address bound last, so it must go before m_address is
    // overwritten. Removing the exact pair leaves the owner's other rows alone.
    m_items.remove(item.m_address, &item);
    m_items.insert(&owner, &item);
    item.m_owner = &owner;
    item.m_address = &owner;
    item.m_kind = owner.kind();
    item.m_key = keyOf(owner);
}

// Looks entries up by the stored address and never asks the owner, which may no longer exist.
void TreeRows::unbindAll(const TreeItem& item) {
    m_items.remove(item.m_address, const_cast<TreeItem*>(&item));
    for (const auto& child : item.m_children)
        unbindAll(*child);
}

void TreeRows::insertItem(TreeItem& parent, int row, PropertyOwner& owner) {
    beginInsertRows(indexOfItem(&parent), row, row);
    parent.insertChild(row, createItem(owner));
    endInsertRows();
}

void TreeRows::removeItem(TreeItem& parent, int row) {
    beginRemoveRows(indexOfItem(&parent), row, row);
    // Holds the subtree until the function returns: unbindAll still reads it, and item pointers
    // inside indexes stay valid through endRemoveRows.
    const std::unique_ptr<TreeItem> removed = parent.takeChild(row);
    unbindAll(*removed);
    endRemoveRows();
}

void TreeRows::moveItem(TreeItem& from, int fromRow, TreeItem& to, int toRow) {
    // toRow is where the row ends up, while Qt wants the row before which it is put, counted
    // before the move. Moving row 1 to 3 under the same parent passes 4; moving 3 to 1 passes 1.
    const int rowBefore = &from == &to && toRow > fromRow ? toRow + 1 : toRow;
    // Qt refuses a move that changes nothing or puts a row below itself; the tree must then stay
    // untouched.
    if (!beginMoveRows(indexOfItem(&from), fromRow, fromRow, indexOfItem(&to), rowBefore))
        return;
    to.insertChild(toRow, from.takeChild(fromRow));
    endMoveRows();
}

void TreeRows::itemInserted(PropertyOwner* owner, const TreePlace& place) {
    // itemsOf returns a list of its own, so the changes that insertItem makes to m_items don't
    // disturb the loop.
    for (TreeItem* parent : itemsOf(place.parent))
        insertItem(*parent, place.row, *owner);
    refreshSceneIcons(*owner);
}

void TreeRows::itemRemoved(PropertyOwner* owner, const TreePlace& place) {
    for (TreeItem* parent : itemsOf(place.parent))
        removeItem(*parent, place.row);
    refreshSceneIcons(*owner);
}

void TreeRows::itemMoved(PropertyOwner* owner, const TreePlace& from, const TreePlace& to) {
    const QList<TreeItem*> sources = itemsOf(from.parent);
    QList<TreeItem*> targets = itemsOf(to.parent);
    // With a single row for each parent, the row is moved even across screens, so persistent
    // indexes to it survive.
    const bool shownOnce = sources.size() == 1 && targets.size() == 1;
    // A row moves within its screen; where only one of the two parents is shown, it comes or goes.
    for (TreeItem* source : sources) {
        const auto target = std::ranges::find_if(targets, [&](const TreeItem* item) {
            return shownOnce || item->holdingScreen() == source->holdingScreen();
        });
        if (target == targets.end()) {
            removeItem(*source, from.row);
        } else {
            moveItem(*source, from.row, **target, to.row);
            // A target serves one source; those left over get new rows below. With sources under
            // screens A and B and targets under B and C, A's row is removed, B's is moved and C's
            // is inserted.
            targets.erase(target);
        }
    }
    for (TreeItem* target : std::as_const(targets))
        insertItem(*target, to.row, *owner);
}

void TreeRows::refreshSceneIcons(const PropertyOwner& owner) {
    // Scenes may have begun or ceased to be shared.
    if (owner.kind() == ItemKind::Scene) {
        refreshRows(&owner);
    } else if (const Layout* layout = m_structure.document().currentLayout(); owner.kind() != ItemKind::Object) {
        for (const Scene* scene : layout->getScenes())
            refreshRows(scene);
    }
}

void TreeRows::reload(const PropertyOwner& owner) {
    for (TreeItem* item : itemsOf(&owner))
        matchChildren(*item);
    refreshRows(&owner);
}

// Works in steps: keep rows whose owner is still wanted, give orphaned rows a successor of the
// same kind and key, remove the rest, then insert and order by the wanted list. Reused rows keep
// their item, and with it the persistent indexes of the views.
void TreeRows::matchChildren(TreeItem& parent) {
    const QList<PropertyOwner*> wanted = m_structure.childrenOf(*parent.getPropertyOwner());
    QSet<PropertyOwner*> rowless(wanted.begin(), wanted.end());
    QList<TreeItem*> orphans;
    QList<TreeItem*> toMatch;
    for (const auto& child : parent.m_children) {
        PropertyOwner* owner = child->getPropertyOwner();
        if (!rowless.remove(owner)) {
            orphans << child.get();
            continue;
        }
        // It may have got another since a merge.
        child->m_key = keyOf(*owner);
        // Kept scenes are not descended into; a scene bound to a successor is, further down,
        // because its children are then different objects.
        if (child->kind() != ItemKind::Scene)
            toMatch << child.get();
    }

    QHash<std::pair<int, quint64>, PropertyOwner*> successors;
    for (PropertyOwner* owner : std::as_const(rowless))
        successors.insert({static_cast<int>(owner->kind()), keyOf(*owner)}, owner);
    QList<TreeItem*> gone;
    for (TreeItem* orphan : std::as_const(orphans)) {
        // take hands each successor out once, so two orphans can't end up with the same owner. The
        // kind is part of the key because ids of different kinds may coincide.
        if (PropertyOwner* successor = successors.take({static_cast<int>(orphan->kind()), orphan->m_key})) {
            bind(*orphan, *successor);
            rowless.remove(successor);
            toMatch << orphan;
        } else {
            gone.prepend(orphan);
        }
    }
    for (const TreeItem* item : std::as_const(gone))
        removeItem(parent, item->row());

    // Before each pass, the rows above this one already match. Rows A, B, C with C, A, D, B
    // wanted: C moves to 0, A stays, D is inserted at 2, B is in place.
    for (int row = 0; row < wanted.size(); ++row) {
        if (rowless.contains(wanted[row])) {
            insertItem(parent, row, *wanted[row]);
            continue;
        }
        int present = row;
        // Ends because an owner that is not rowless has a row, and it can't lie above; this relies
        // on the wanted list naming each owner once.
        while (parent.child(present)->getPropertyOwner() != wanted[row])
            ++present;
        if (present != row)
            moveItem(parent, present, parent, row);
    }
    // Inserted rows are absent here, since createItem has already built what lies below them.
    for (TreeItem* child : std::as_const(toMatch))
        matchChildren(*child);
    refreshChildren(parent, false);
}

void TreeRows::refreshRows(const PropertyOwner* owner, bool withChildren) {
    for (TreeItem* item : itemsOf(owner)) {
        emit dataChanged(indexOfItem(item), createIndex(item->row(), LockColumn, item));
        if (withChildren)
            refreshChildren(*item, true);
    }
}

void TreeRows::refreshChildren(const TreeItem& parent, bool recursively) {
    const int last = parent.childCount() - 1;
    // One signal spans all children, from the first name cell to the last lock cell.
    if (last >= 0)
        emit dataChanged(indexOfItem(parent.child(0)), createIndex(last, LockColumn, parent.child(last)));
    for (int row = 0; recursively && row <= last; ++row)
        refreshChildren(*parent.child(row), true);
}

} // namespace tessarine::level
