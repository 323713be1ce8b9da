/*
 * Edits the tree of the current layout, whose parts have different holders: the folder tree keeps
 * folders and the ids of screens, the layout keeps the screens, and scenes and objects hang from
 * their parents. `childrenOf` turns all this into one list and `rowOf` searches that list, so the
 * rows that are checked, announced and returned follow one order. `take` gives a `DetachedItem`
 * that `insert` can put back, while `move` manages without one. An edit checks first, then changes
 * the model, marks the document, and emits its signal last, so that direct listeners see the
 * finished tree.
 */
#include "levelcomposer/history/ProjectStructure.h"

namespace tessarine::level {
namespace {

// The cast is unchecked, so the caller must have tested the kind. `item` is null afterwards, and a
// null `item` gives null.
template <typename Item>
std::unique_ptr<Item> releaseAs(std::unique_ptr<PropertyOwner>& item) {
    return std::unique_ptr<Item>(static_cast<Item*>(item.release()));
}

/// Null for a layout, as the folder tree names the top level.
ProjectFolder* folderOf(PropertyOwner& parent) {
    return qobject_cast<ProjectFolder*>(&parent);
}

} // namespace

DetachedItem DetachedItem::of(std::unique_ptr<PropertyOwner> item) {
    // Braced initialisers run in the order written, so the pointer is read before `item` is moved
    // from.
    return {.item = item.get(), .owned = std::move(item)};
}

DetachedItem DetachedItem::of(DetachedScreen screen) {
    // `owned` stays null here, as the screen lives in `screens`. Its address must be read before
    // the move below.
    DetachedItem detached{.item = screen.screen.get()};
    detached.screens.push_back(std::move(screen));
    return detached;
}

DetachedItem DetachedItem::link(Scene& scene) {
    // The null `owned` is what makes `insert` add the scene as a shared one.
    return {.item = &scene};
}

QList<PropertyOwner*> ProjectStructure::childrenOf(const PropertyOwner& parent) const {
    QList<PropertyOwner*> children;
    const Layout* layout = m_document.currentLayout();
    // Without a layout nothing has children, so `rowOf` gives -1, and `take` and `move` refuse.
    if (!layout)
        return children;
    if (parent.kind() == ItemKind::Layout) {
        for (const FolderTree::Row& row : m_document.folderTree().rows())
            children << (row.folder ? static_cast<PropertyOwner*>(row.folder.get())
                                    : layout->getScreenById(row.screenId));
    } else if (const auto* folder = qobject_cast<const ProjectFolder*>(&parent)) {
        for (int id : folder->screenIds())
            children << layout->getScreenById(id);
    } else if (const auto* screen = qobject_cast<const Screen*>(&parent)) {
        for (Scene* scene : screen->getScenes())
            children << scene;
    } else if (const auto* object = qobject_cast<const SceneObject*>(&parent)) {
        for (const auto& child : object->childObjects())
            children << child.get();
    }
    // An id without a screen in the layout would leave a null, which callers dereference. Later
    // rows then count one less: of the ids 4, 7 and 9 with 7 absent, 9 has row 1.
    children.removeAll(nullptr);
    return children;
}

int ProjectStructure::rowOf(const PropertyOwner& item, const PropertyOwner& parent) const {
    // The cast only serves the comparison of pointers; nothing is changed through it.
    return childrenOf(parent).indexOf(const_cast<PropertyOwner*>(&item));
}

bool ProjectStructure::canInsert(const PropertyOwner& item, const PropertyOwner& parent) const {
    if (!m_document.currentLayout() || !parent.canAcceptTreeItem(item.kind()))
        return false;
    // An object must not land in itself or in its own descendants, which would cut the branch off
    // in a ring. The cast of `parent` relies on `canAcceptTreeItem` having let only objects
    // through as parents of objects.
    if (item.kind() == ItemKind::Object)
        return &item != &parent &&
               !static_cast<const SceneObject&>(item).isAncestorOf(static_cast<const SceneObject&>(parent));
    return rowOf(item, parent) < 0;
}

bool ProjectStructure::canMove(const PropertyOwner& item, const PropertyOwner& from, const PropertyOwner& to) const {
    // A move within one parent skips `canInsert`, which would refuse a scene, screen or folder for
    // being there already.
    return rowOf(item, from) >= 0 && (&from == &to || canInsert(item, to));
}

int ProjectStructure::insert(DetachedItem& item, const TreePlace& place) {
    if (!item.item || !place.parent || !canInsert(*item.item, *place.parent))
        return -1;
    // Emptied only now that nothing can refuse any more, so a caller whose insert fails still has
    // the item.
    DetachedItem given = std::exchange(item, {});
    PropertyOwner& added = *given.item;
    PropertyOwner& parent = *place.parent;

    // Of the screens that share a scene, the one that left last owns it.
    for (auto screen = given.screens.rbegin(); screen != given.screens.rend(); ++screen)
        m_document.currentLayout()->restoreScreen(std::move(*screen));
    // The screens are back in the layout by now. `rowOf` below needs that, as `childrenOf` looks
    // screens up by id.
    if (added.kind() == ItemKind::Folder)
        m_document.folderTree().insertFolder(releaseAs<ProjectFolder>(given.owned), place.row);
    else if (added.kind() == ItemKind::Screen)
        m_document.folderTree().insertScreen(added.id(), folderOf(parent), place.row);
    else if (added.kind() == ItemKind::Object)
        static_cast<SceneObject&>(parent).insertChild(place.row, releaseAs<SceneObject>(given.owned));
    else if (given.owned)
        static_cast<Screen&>(parent).addScene(releaseAs<Scene>(given.owned), place.row);
    else
        static_cast<Screen&>(parent).addScene(static_cast<Scene&>(added), place.row);

    // Read back, since `place.row` may lie outside the list: row -1 under a parent with three
    // children becomes 3.
    const int row = rowOf(added, parent);
    m_document.setModified();
    emit inserted(&added, {&parent, row});
    return row;
}

DetachedItem ProjectStructure::take(PropertyOwner& item, PropertyOwner& parent) {
    const int row = rowOf(item, parent);
    if (row < 0)
        return {};
    // A row of 0 or more proves that there is a current layout, so the pointer is not null here.
    Layout& layout = *m_document.currentLayout();
    DetachedItem taken{.item = &item};
    if (item.kind() == ItemKind::Folder) {
        // `childrenOf` gives a list of its own, which removing screens does not disturb. The
        // screens are stored in the order they leave, and `insert` restores them backwards.
        for (PropertyOwner* screen : childrenOf(item))
            taken.screens.push_back(layout.removeScreen(static_cast<Screen&>(*screen)));
        taken.owned = m_document.folderTree().takeFolder(folderOf(item));
    } else if (item.kind() == ItemKind::Screen) {
        m_document.folderTree().removeScreen(item.id());
        taken.screens.push_back(layout.removeScreen(static_cast<Screen&>(item)));
    } else if (item.kind() == ItemKind::Scene) {
        // When other screens still show the scene, `owned` stays null, and the result is like that
        // of `DetachedItem::link`.
        taken.owned = static_cast<Screen&>(parent).removeScene(static_cast<Scene&>(item));
    } else {
        taken.owned = static_cast<SceneObject&>(parent).removeChild(&static_cast<SceneObject&>(item));
    }
    m_document.setModified();
    emit removed(&item, {&parent, row});
    return taken;
}

int ProjectStructure::move(PropertyOwner& item, PropertyOwner& from, const TreePlace& to) {
    if (!to.parent || !canMove(item, from, *to.parent))
        return -1;
    // Must be read before the edit, as `moveScene` and the signal need the old row.
    const int fromRow = rowOf(item, from);
    FolderTree& folders = m_document.folderTree();
    if (item.kind() == ItemKind::Folder) {
        folders.insertFolder(folders.takeFolder(folderOf(item)), to.row);
    } else if (item.kind() == ItemKind::Screen) {
        folders.insertScreen(item.id(), folderOf(*to.parent), to.row);
    } else if (item.kind() == ItemKind::Object) {
        // Taken out first, so that `to.row` counts without it: moving A of A, B, C to row 1 gives
        // B, A, C.
        auto object = static_cast<SceneObject&>(from).removeChild(&static_cast<SceneObject&>(item));
        static_cast<SceneObject&>(*to.parent).insertChild(to.row, std::move(object));
    } else if (auto& screen = static_cast<Screen&>(from); &from == to.parent) {
        // The scene is still in the list, so its last possible row is the size less one. With four
        // scenes, both -1 and 9 become 3.
        const int last = screen.getScenes().size() - 1;
        screen.moveScene(fromRow, to.row < 0 ? last : std::min(to.row, last));
    } else {
        // In this order the scene never leaves the layout.
        static_cast<Screen&>(*to.parent).addScene(static_cast<Scene&>(item), to.row);
        screen.removeScene(static_cast<Scene&>(item));
    }
    const int row = rowOf(item, *to.parent);
    m_document.setModified();
    emit moved(&item, {&from, fromRow}, {to.parent, row});
    return row;
}

} // namespace tessarine::level
