/*
 * Answers what a row shows and permits, mostly by asking the item behind it, and keeps the list of
 * its children. insertChild() and takeChild() renumber the rows behind the change, so that row()
 * needs no search.
 */
#include "levelcomposer/tree/core/TreeItem.h"

#include "project/model/OwnedLists.h"

namespace tessarine::level {

bool isUserLocked(const PropertyOwner& item) {
    return userLockOf(item) != nullptr;
}

const PropertyOwner* userLockOf(const PropertyOwner& item) {
    if (const auto* screen = qobject_cast<const Screen*>(&item))
        return screen->isLocked() ? screen : nullptr;
    const Scene* scene = item.holdingScene();
    // One return for two cases: null for an item outside any scene, or the locked scene itself.
    if (!scene || scene->isLocked())
        return scene;
    const auto& screens = scene->getParentScreens();
    // One locked screen is enough to lock a shared scene under all its screens.
    const auto locked = std::ranges::find_if(screens, &Screen::isLocked);
    return locked == screens.end() ? nullptr : *locked;
}

QString lockedText(const QString& name) {
    return QObject::tr("\"%1\" is locked.").arg(name);
}

TreeItem* TreeItem::child(int row) const {
    return ownedAt(m_children, row);
}

// Climbs from the item's parent, so a row is not its own ancestor.
bool TreeItem::isAncestorOf(const TreeItem& item) const {
    return item.m_parent && (item.m_parent == this || isAncestorOf(*item.m_parent));
}

Screen* TreeItem::holdingScreen() const {
    return m_kind == ItemKind::Screen || !m_parent ? screen() : m_parent->holdingScreen();
}

LockState TreeItem::lockState() const {
    return sceneOrObject() ? sceneOrObject()->getLockState() : LockState::None;
}

bool TreeItem::isChecked() const {
    return sceneOrObject() && !sceneOrObject()->isHiddenInGame();
}

bool TreeItem::isHidden() const {
    return sceneOrObject() ? sceneOrObject()->isHiddenInEditor() : m_hidden;
}

bool TreeItem::canAcceptItem(const TreeItem& item) const {
    return m_owner && m_owner->canAcceptTreeItem(item.m_kind) && !isLocked();
}

void TreeItem::insertChild(int row, std::unique_ptr<TreeItem> child) {
    child->m_parent = this;
    insertOwned(m_children, row, std::move(child));
    renumberFrom(row);
}

std::unique_ptr<TreeItem> TreeItem::takeChild(int row) {
    std::unique_ptr<TreeItem> taken = takeOwned(m_children, row);
    renumberFrom(row);
    return taken;
}

// Rows before the change keep their numbers: taking row 2 of five turns the old 3 and 4 into 2 and
// 3.
void TreeItem::renumberFrom(int row) {
    for (; row < childCount(); ++row)
        m_children[row]->m_row = row;
}

} // namespace tessarine::level
