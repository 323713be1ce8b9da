#pragma once

#include "levelcomposer/tree/core/DeletionScope.h"
#include "levelcomposer/tree/core/TreeTransaction.h"

namespace tessarine::level {

/// Where a command puts an item, as seen from a row.
enum class Placement { Into, After };

/// A place in the tree that stays right while other users' changes are taken in.
class TreeTarget {
public:
    /// After the last child of the row, or after the row itself.
    TreeTarget(const QModelIndex& index, Placement placement);

    [[nodiscard]] const QPersistentModelIndex& parent() const { return m_parent; }
    /// Without a parent when the row is gone.
    [[nodiscard]] TreePlace place() const;
    [[nodiscard]] bool accepts(ItemKind kind) const;
    /// The same for a command of the user, who may not change what is locked.
    [[nodiscard]] bool isOpenTo(ItemKind kind) const;

private:
    QPersistentModelIndex m_parent;
    QPersistentModelIndex m_index;
    Placement m_placement;
};

/// The scenes that are to refer to a new copy in place of its original.
struct Repointing {
    QList<QPointer<Scene>> scenes;
    IdMap copiedIds;
};

/// Adds, deletes and moves items in either work mode. In single-user work each change can be undone; in multi-user work
/// it is made under the locks of its files and written at once, and no undo leads back behind it. A refused lock
/// changes nothing.
class TreeEditor {
public:
    explicit TreeEditor(Project& project) : m_project(project) {}

    /// Adds a finished item and selects it. False when it was refused, and is then freed, or could not be written.
    /// The scenes to be repointed must be locked already.
    bool addItem(DetachedItem item, const TreeTarget& target, const Repointing& repointing = {});
    /// Appends an object to the current scene.
    bool addToCurrentScene(std::unique_ptr<SceneObject> object);
    /// Deletes the rows, unless there is more to go than the user has `seen`: then gives that, and deletes nothing.
    QStringList deleteSeen(const QList<QPersistentModelIndex>& rows, const DeletionScope& seen);
    /// Deletes without a question, and selects a neighbour. A shared scene only leaves this row's screen.
    bool deleteItem(const QPersistentModelIndex& index);
    /// Switches a scene or an object off in the game.
    bool hideItem(const QPersistentModelIndex& index);
    /// Moves the rows, in their order, in front of the child that is at `row` now, and selects them. Objects stay where
    /// they are drawn. `action` is what the history calls it.
    bool moveItems(const QModelIndexList& rows, const QPersistentModelIndex& parent, int row, HistoryAction action);

private:
    [[nodiscard]] bool lockForDeletion(TreeTransaction& transaction, const QPersistentModelIndex& index);
    bool saveDeletion(TreeTransaction& transaction, const DetachedItem& item, PropertyOwner& parent);
    [[nodiscard]] bool lockForMove(TreeTransaction& transaction, const QList<QPersistentModelIndex>& rows,
                                   const QPersistentModelIndex& parent);
    /// In front of `before`, or to the end. False when the item stays where it is.
    bool moveItem(PropertyOwner& item, PropertyOwner& from, PropertyOwner& to, const PropertyOwner* before,
                  HistoryAction action);
    void selectChildren(const QModelIndex& parent, const QList<PropertyOwner*>& items);
    void record(TreeEdit edit);

    Project& m_project;
};

} // namespace tessarine::level
