/*
 * Carries out the commands that add, delete, hide and move items of the project tree. A command
 * checks that it may run, takes its locks through a TreeTransaction, changes the ProjectStructure
 * or the item, and then writes the files concerned. Taking a lock may bring in other users'
 * changes, so rows are held by persistent indexes and looked at again once the locks are there.
 * Adding, deleting and moving also set the selection and hand a TreeEdit to record(), which keeps
 * it for undo or, in multi-user work, clears the history.
 */
#include "levelcomposer/tree/core/TreeEditor.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "project/model/scans/ReferenceRemap.h"

namespace tessarine::level {
namespace {

struct LogLines {
    ItemKind kind;
    const char* added;
    const char* deleted;
};

// Kinds that have no entry here, such as a folder, are added and deleted without a log line.
constexpr LogLines kLogLines[] = {
    {ItemKind::Screen, "Add Screen obj id:%1; name:%2", "Delete Screen obj id: %1; name: %2"},
    {ItemKind::Scene, "Add Scene obj id: %1; name:%2", "Delete scene obj id: %1; name: %2"},
    {ItemKind::Object, "Add SceneObject obj id:%1; name:%2", "Delete scene_object obj id: %1; name: %2"},
};

// The pointer to member picks the column, so one lookup by kind serves both adding and deleting.
void logItem(const PropertyOwner& item, const char* LogLines::*line) {
    if (const auto* lines = std::ranges::find(kLogLines, item.kind(), &LogLines::kind); lines != std::end(kLogLines))
        writeLog(kItemLogLevel, QString(lines->*line).arg(QString::number(item.id()), item.getName()));
}

TextPosition positionOf(const PropertyOwner& item) {
    return {item.value("x"), item.value("y")};
}

bool isLocal(const PropertyOwner& parent) {
    const auto* object = qobject_cast<const SceneObject*>(&parent);
    return object && object->isLocal();
}

/// An object is held by whoever holds its scene; a scene without a file yet, by nobody. What comes into an object that
/// belongs to this layout alone does so too.
void adoptState(const DetachedItem& item, const PropertyOwner& parent) {
    // An item that is only linked is not owned here: the cast gives null, and a shared scene keeps
    // its state.
    auto* object = qobject_cast<SceneObject*>(item.owned.get());
    if (!object)
        return;
    const Scene* holder = parent.holdingScene();
    object->setLockState(holder ? holder->getLockState() : LockState::None);
    QVector<SceneObject*> all;
    object->collectObjects(all);
    for (SceneObject* each : isLocal(parent) ? all : QVector<SceneObject*>())
        each->setPropertyValueSilently(kSyncProperty, "0");
}

/// In every layout, as what is not synchronised has links of its own.
bool repoint(Scene& scene, const IdMap& copiedIds) {
    const ProjectDocument& document = scene.context().document();
    bool changed = updateNearLinks(scene, document.currentLayout()->followedIds(copiedIds));
    for (const auto& layout : document.layouts()) {
        // The scene itself was done above. The |= still calls repointBeforeEdit() for each twin
        // after a change has been found, which || would not.
        if (Scene* twin = layout->getSceneById(scene.id()); twin && twin != &scene)
            changed |= layout->repointBeforeEdit(*twin, copiedIds);
    }
    return changed;
}

// TakeOver is for an object's row alone. sceneObject() is null for a scene, so scenes, screens and
// folders get Wait.
TreeTransaction::OwnStale ownStaleFor(const QModelIndex& deleted) {
    using OwnStale = TreeTransaction::OwnStale;
    const TreeItem* item = TreeRows::itemOf(deleted);
    return item && item->sceneObject() ? OwnStale::TakeOver : OwnStale::Wait;
}

} // namespace

TreeTarget::TreeTarget(const QModelIndex& index, Placement placement)
    : m_parent(placement == Placement::Into ? index : index.parent()), m_index(index), m_placement(placement) {}

// Worked out anew at each call, as persistent indexes move with their rows: After row 3 gives 4,
// and 5 once a row has come in above it. Into gives -1, which stands for the end.
TreePlace TreeTarget::place() const {
    if (!m_index.isValid())
        return {};
    return {TreeRows::ownerOf(m_parent), m_placement == Placement::After ? m_index.row() + 1 : -1};
}

bool TreeTarget::accepts(ItemKind kind) const {
    const PropertyOwner* parent = place().parent;
    return parent && parent->canAcceptTreeItem(kind);
}

// accepts() has to come first, as it makes sure of the parent that is dereferenced next. A command
// of the user must ask this beforehand, since addItem() itself asks only accepts().
bool TreeTarget::isOpenTo(ItemKind kind) const {
    return accepts(kind) && !isUserLocked(*place().parent);
}

// In multi-user work the edit is not kept: it ends with this call, and the earlier entries go as
// well.
void TreeEditor::record(TreeEdit edit) {
    if (m_project.isMultiUser())
        m_project.history().clear();
    else
        m_project.history().addEntry(std::move(edit));
}

bool TreeEditor::addItem(DetachedItem item, const TreeTarget& target, const Repointing& repointing) {
    if (!m_project.acceptsCommands() || !item.item || !target.accepts(item.item->kind()))
        return false;
    TreeTransaction transaction(m_project);
    // The locks may have taken in changes that removed the item or the target row, so both are
    // asked for again.
    if (!transaction.lockChildrenOf(target.parent()) || !item.item || !target.place().parent)
        return false;
    // An item that is not owned is in the project already: a scene that a further screen is to
    // show.
    const auto* linked = item.owned ? nullptr : qobject_cast<const Scene*>(item.item.data());
    if (linked && (!transaction.forgetMoves(*linked) || !item.item || !target.place().parent))
        return false;
    PropertyOwner& added = *item.item;
    TreePlace place = target.place();
    // Looks at item.owned, so it comes before insert() is given the item.
    adoptState(item, *place.parent);
    // The row asked for may be -1, for the end. The result replaces it with the row the item
    // really got, which the selection and the edit need; a negative one means that the item was
    // refused.
    place.row = m_project.structure().insert(item, place);
    if (place.row < 0)
        return false;
    logItem(added, &LogLines::added);
    // Read before select() changes it, so that the edit knows what was chosen until now.
    PropertyOwner* chosen = TreeRows::ownerOf(m_project.currentIndex());
    m_project.select(m_project.treeModel().index(place.row, 0, target.parent()));

    // The place is written only when the new files have been. After a failure the item stays in
    // the tree and the edit is still recorded; only the result tells of it.
    bool written = transaction.saveNewFiles(added) && transaction.savePlace(added, *place.parent);
    TreeEdit edit = TreeEdit::added(added, place, chosen);
    for (Scene* scene : repointing.scenes) {
        // Once a write has failed, the remaining scenes are not repointed either. Scenes in which
        // nothing referred to the originals are neither saved nor put into the edit.
        if (!written || !scene || !repoint(*scene, repointing.copiedIds))
            continue;
        scene->setProjectModified();
        edit.repointed << scene;
        edit.copiedIds = m_project.document().currentLayout()->followedIds(repointing.copiedIds);
        written = transaction.saveScene(*m_project.document().currentLayout(), *scene);
    }
    record(std::move(edit));
    return written;
}

bool TreeEditor::addToCurrentScene(std::unique_ptr<SceneObject> object) {
    const ProjectDocument& document = m_project.document();
    // A shared scene has a row under each of its screens; the current screen says which one is
    // meant. Without a valid row the target has no parent, and addItem() refuses.
    const QModelIndex scene = m_project.treeModel().indexForOwner(document.currentScene(), document.currentScreen());
    return addItem(DetachedItem::of(std::move(object)), {scene, Placement::Into});
}

// `rows` must not be empty, as its first row is read at once. An empty result means only that
// there is nothing new to show: it comes after the deletion, but also when a lock was refused.
QStringList TreeEditor::deleteSeen(const QList<QPersistentModelIndex>& rows, const DeletionScope& seen) {
    // What is locked here stays as it is until the last row has gone.
    TreeTransaction transaction(m_project, ownStaleFor(rows.first()));
    for (const QPersistentModelIndex& row : rows) {
        if (row.isValid() && !lockForDeletion(transaction, row))
            return {};
    }
    // Compared only now that all locks are held, since taking them may have brought in items that
    // the user has not seen.
    if (const QStringList news = DeletionScope(m_project, rows).newsSince(seen); !news.isEmpty())
        return news;
    // A row may go along with an earlier one, as an object does with its selected scene. Its index
    // is then invalid, and deleteItem() turns it down.
    for (const QPersistentModelIndex& row : rows)
        deleteItem(row);
    return {};
}

bool TreeEditor::deleteItem(const QPersistentModelIndex& index) {
    // The layout's row has no parent and cannot be deleted. The same test catches an index whose
    // row is gone.
    if (!m_project.acceptsCommands() || !index.parent().isValid())
        return false;
    TreeTransaction transaction(m_project, ownStaleFor(index));
    if (!lockForDeletion(transaction, index) || !index.isValid())
        return false;

    // Parent, row and log text are taken while the row still exists; take() makes `index` invalid.
    const QPersistentModelIndex parent = index.parent();
    const TreePlace place{TreeRows::ownerOf(parent), index.row()};
    logItem(*TreeRows::ownerOf(index), &LogLines::deleted);
    DetachedItem item = m_project.structure().take(*TreeRows::ownerOf(index), *place.parent);
    if (!item.item)
        return false;
    const TreeModel& model = m_project.treeModel();
    const int left = model.rowCount(parent);
    // The row that moves up is selected, or the new last one: of three rows, deleting row 0
    // selects the new row 0, and deleting row 2 selects min(2, 1) = 1. When no child is left, the
    // parent is selected.
    m_project.select(left > 0 ? model.index(std::min(place.row, left - 1), 0, parent) : QModelIndex(parent));

    // Has to come before record(), as the item is moved into the edit there. Single-user work
    // writes nothing here and counts as written.
    const bool written = !m_project.isMultiUser() || saveDeletion(transaction, item, *place.parent);
    record(TreeEdit::deleted(std::move(item), place));
    return written;
}

// The row must be valid, as its item is dereferenced at once. Scenes and objects need their scene
// and its screens; a screen or a folder needs the project file and all that goes with it.
bool TreeEditor::lockForDeletion(TreeTransaction& transaction, const QPersistentModelIndex& index) {
    if (Scene* scene = TreeRows::ownerOf(index)->holdingScene())
        return transaction.lockSceneAndScreens(*scene);
    if (!transaction.lockProject() || !index.isValid())
        return false;
    PropertyOwner& item = *TreeRows::ownerOf(index);
    const QList<PropertyOwner*> screens =
        item.kind() == ItemKind::Folder ? m_project.structure().childrenOf(item) : QList{&item};
    const auto isDeleted = [&](Screen* screen) { return screens.contains(screen); };
    for (PropertyOwner* owner : screens) {
        // The unchecked cast needs screens only: a folder stands for its children, and any other
        // item that gets here must itself be a screen.
        auto& screen = static_cast<Screen&>(*owner);
        if (!transaction.lockScreen(screen))
            return false;
        // The files of the scenes that no other screen shows go too, so nobody may be editing them.
        for (Scene* scene : screen.getScenes()) {
            // A colleague may have taken it off the others since.
            for (Screen* other : QList<Screen*>(scene->getParentScreens())) {
                // The loop runs over a copy of the list, as rereading a screen may change which
                // screens show the scene.
                if (!isDeleted(other) && !transaction.reread(*other))
                    return false;
            }
            // If screens A and B show the scene and both go, its file is locked too. If C shows it
            // as well and stays, so does the file, and no lock is needed.
            if (std::ranges::all_of(scene->getParentScreens(), isDeleted) &&
                !transaction.lockScene(screen.layout(), *scene))
                return false;
        }
    }
    return true;
}

bool TreeEditor::saveDeletion(TreeTransaction& transaction, const DetachedItem& item, PropertyOwner& parent) {
    const Layout& layout = *m_project.document().currentLayout();
    ProjectDataManager& storage = m_project.storage();
    // Objects are kept in the file of their scene, so the scene is saved without the object and no
    // file is deleted.
    if (item.item->kind() == ItemKind::Object)
        return transaction.saveSceneAndScreens(*parent.holdingScene());
    if (item.item->kind() == ItemKind::Scene)
        return storage.splitFiles().execDeleteScene(layout, {parent.id()}, item.item->id());
    // Null for a single screen, which goes straight on to its files. When the folder cannot be
    // deleted, the files of its screens are not touched.
    if (const auto* folder = qobject_cast<ProjectFolder*>(item.item);
        folder && !storage.projectFile().execDeleteFolder(folder->id(), folder->screenIds()))
        return false;
    // Stops at the first screen that fails; the ones after it are not tried.
    return std::ranges::all_of(item.screens, [&](const DetachedScreen& screen) {
        return storage.splitFiles().execDeleteScreen(screen.screen->id(), screen.sceneIds);
    });
}

// Only scenes and objects can be hidden: a folder or a screen has no holding scene and is refused.
bool TreeEditor::hideItem(const QPersistentModelIndex& index) {
    const PropertyOwner* item = TreeRows::ownerOf(index);
    Scene* scene = item ? item->holdingScene() : nullptr;
    if (!m_project.acceptsCommands() || !scene)
        return false;
    TreeTransaction transaction(m_project);
    const Layout& layout = *m_project.document().currentLayout();
    if (!transaction.lockScene(layout, *scene) || !index.isValid())
        return false;
    TreeModel::setChecked(*TreeRows::itemOf(index)->sceneOrObject(), false);
    // No TreeEdit is made here, so the history is cleared directly, as record() would do.
    if (m_project.isMultiUser())
        m_project.history().clear();
    return transaction.saveScene(layout, *scene);
}

bool TreeEditor::moveItems(const QModelIndexList& rows, const QPersistentModelIndex& parent, int row,
                           HistoryAction action) {
    if (!m_project.acceptsCommands())
        return false;
    TreeTransaction transaction(m_project);
    const QList<QPersistentModelIndex> sources(rows.begin(), rows.end());
    // With the locks may come rows that others have added or taken away.
    const TreeModel& model = m_project.treeModel();
    // The neighbours mark the place while rows come and go: if a colleague's row appears above row
    // 3, `next` stands at 4, and so does the new `row`. If `next` has gone, the place behind
    // `previous` counts. A `row` of -1 has no neighbours and stays.
    const QPersistentModelIndex next(row < 0 ? QModelIndex() : model.index(row, 0, parent));
    const QPersistentModelIndex previous(row < 1 ? QModelIndex() : model.index(row - 1, 0, parent));
    if (!lockForMove(transaction, sources, parent))
        return false;
    if (next.isValid())
        row = next.row();
    else if (previous.isValid())
        row = previous.row() + 1;

    // From here on items count, not rows: a move takes the rows of a shared scene's other screens away.
    PropertyOwner& to = *TreeRows::ownerOf(parent);
    QList<PropertyOwner*> items;
    QList<PropertyOwner*> formerParents;
    for (const QModelIndex source : sources) {
        PropertyOwner* from = TreeRows::ownerOf(source.parent());
        // All rows are tested before the first one is moved, so a refusal leaves the tree as it
        // was.
        if (!m_project.structure().canMove(*TreeRows::ownerOf(source), *from, to))
            return false;
        items << TreeRows::ownerOf(source);
        formerParents << from;
    }
    // The anchor is the first child from `row` on that is not itself being moved. With A B C D,
    // moving D and B to row 1 finds C, and putting each in front of C gives A D B C. Without such
    // a child the items go to the end.
    const QList<PropertyOwner*> following = m_project.structure().childrenOf(to).mid(std::max(row, 0));
    const auto staying = std::ranges::find_if(following, [&](PropertyOwner* child) { return !items.contains(child); });
    const PropertyOwner* before = row < 0 || staying == following.end() ? nullptr : *staying;
    // The new parent may have a row under several screens; this keeps the one that was dropped on,
    // for the selection below.
    const Screen* shownUnder = TreeRows::itemOf(parent)->holdingScreen();

    bool written = true;
    for (int at = 0; at < items.size(); ++at) {
        PropertyOwner& from = *formerParents[at];
        // An item that already stands there, or that was refused, has nothing to write.
        if (!moveItem(*items[at], from, to, before, action))
            continue;
        transaction.beginMove(*items[at], from, to);
        // The new place is written first: after a failure the item is rather in two files than in none.
        written = written && transaction.savePlace(*items[at], to);
        // The old place needs a write of its own only when it is a screen or lies in another
        // scene. Within one scene savePlace() is enough.
        if (auto* screen = qobject_cast<Screen*>(&from); screen && &from != &to)
            written = written && transaction.saveScreen(*screen);
        else if (from.holdingScene() != to.holdingScene())
            written = written && transaction.saveSceneAndScreens(*from.holdingScene());
        // After a failed write `written` stays false: the remaining items still move in the tree,
        // but no further file is written and their moves are not ended.
        if (written)
            transaction.endMove(*items[at], from, to);
    }
    selectChildren(model.indexForOwner(&to, shownUnder), items);
    return written;
}

bool TreeEditor::lockForMove(TreeTransaction& transaction, const QList<QPersistentModelIndex>& rows,
                             const QPersistentModelIndex& parent) {
    if (!transaction.lockChildrenOf(parent))
        return false;
    for (const QPersistentModelIndex& row : rows) {
        // A row may have gone with an earlier lock, so it is tested before its item is read.
        const bool isScene = row.isValid() && TreeRows::itemOf(row)->scene();
        if (!transaction.lockChildrenOf(isScene ? row : QPersistentModelIndex(row.parent())))
            return false;
    }
    // Judged when all locks are held. A single lost row refuses the whole move.
    return parent.isValid() && std::ranges::all_of(rows, &QPersistentModelIndex::isValid);
}

bool TreeEditor::moveItem(PropertyOwner& item, PropertyOwner& from, PropertyOwner& to, const PropertyOwner* before,
                          HistoryAction action) {
    ProjectStructure& structure = m_project.structure();
    QList<PropertyOwner*> others = structure.childrenOf(to);
    others.removeOne(&item);
    // The new row is counted without the item. In A B C, moving A in front of C gives 1 in the
    // list B C; moving B in front of C gives 1 in A C, which is where it stands, so nothing is
    // done.
    TreeEdit edit{.action = action,
                  .object = &item,
                  .from = {&from, structure.rowOf(item, from)},
                  .to = {&to, before ? others.indexOf(const_cast<PropertyOwner*>(before)) : others.size()}};
    if (&from == &to && edit.from.row == edit.to.row)
        return false;

    // Set only for an object that changes its parent. One that is merely reordered keeps its
    // position, so the steps that depend on this are skipped.
    auto* object = item.kind() == ItemKind::Object && &from != &to ? static_cast<SceneObject*>(&item) : nullptr;
    // The other layouts keep theirs, and must not pull this one back.
    if (object && object->isSync() && isLocal(to))
        object->changeProperty(kSyncProperty, "0");
    // Read under the old parent and set again under the new one, so that the object stays where it
    // is drawn.
    const float globalX = object ? object->getGlobalX() : 0;
    const float globalY = object ? object->getGlobalY() : 0;
    if (structure.move(item, from, edit.to) < 0)
        return false;
    if (object) {
        // The position changes below belong to this one edit, as its shift, and must not become
        // entries of their own.
        const LogHistoryManager::Pause pause(m_project.history());
        // Still the position within the old parent; setGlobalPos() replaces it.
        const TextPosition former = positionOf(item);
        object->setLockState(to.holdingScene()->getLockState());
        object->setGlobalPos(globalX, globalY);
        object->bringLooseChildren(former);
        edit.shift = ObjectMoved{former, positionOf(item)};
        if (m_project.isMultiUser() && from.holdingScene() != to.holdingScene())
            m_project.document().moveTwins(*object, *from.holdingScene());
    }
    record(std::move(edit));
    return true;
}

void TreeEditor::selectChildren(const QModelIndex& parent, const QList<PropertyOwner*>& items) {
    const TreeModel& model = m_project.treeModel();
    QItemSelection rows;
    for (int row = 0; row < model.rowCount(parent); ++row) {
        if (const QModelIndex index = model.index(row, 0, parent); items.contains(TreeRows::ownerOf(index)))
            rows.select(index, index);
    }
    // None of the items has a row under this parent, so the selection stays as it is.
    if (rows.isEmpty())
        return;
    // This makes the first row the current one. The whole group is selected after it, replacing
    // the selection that this leaves.
    m_project.select(rows.first().topLeft());
    m_project.selectionModel().select(rows, QItemSelectionModel::ClearAndSelect);
}

} // namespace tessarine::level
