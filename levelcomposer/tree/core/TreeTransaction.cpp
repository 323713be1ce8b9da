/*
 * Carries a change of the project through its files when several users share it: locks are taken,
 * the state written by others is read in, and the changed files are saved. The lock methods gather
 * locks in m_locks, which the destructor releases, so the transaction must outlive the writing. In
 * single-user work m_shared is false and the file steps succeed without doing anything. Moves
 * between two files are bracketed by beginMove and endMove, which keep a note of the move in
 * between.
 */
#include "levelcomposer/tree/core/TreeTransaction.h"

#include "project/model/Messages.h"
#include "project/storage/multiuser/UnfinishedMoves.h"

namespace tessarine::level {
namespace {

/// The scene or screen whose file tells what lies in the item; null when that is the project file.
const PropertyOwner* fileHolderOf(const PropertyOwner& item) {
    // Inside a scene the scene's file is the answer, even though a screen lies above it.
    const Scene* scene = item.holdingScene();
    return scene ? scene : static_cast<const PropertyOwner*>(qobject_cast<const Screen*>(&item));
}

} // namespace

TreeTransaction::TreeTransaction(Project& project, OwnStale ownStale)
    : m_command(project), m_project(project), m_storage(project.storage()), m_shared(project.isMultiUser()),
      m_ownStale(ownStale) {}

TreeTransaction::~TreeTransaction() {
    // Releases the locks in reverse order of taking, which the vector's own destructor does not
    // promise.
    while (!m_locks.empty())
        m_locks.pop_back();
    m_storage.session().forgetReservedIds();
}

bool TreeTransaction::hold(HeldLock lock) {
    // A failed lock arrives as null; it is stored as well, and the comparison turns it into false.
    return m_locks.emplace_back(std::move(lock)) != nullptr;
}

bool TreeTransaction::lockProject() {
    // The file is read again only once the lock is held; otherwise somebody could write it between
    // the reading and the change.
    return !m_shared || (hold(m_storage.locks().lockProject()) && rereadProjectFile(m_storage));
}

bool TreeTransaction::lockScreen(Screen& screen) {
    SplitFiles& files = m_storage.splitFiles();
    // Must be read before catchUp, which can bring in a lock that another user has set in the
    // meantime.
    const bool wasOpen = !isUserLocked(screen);
    return !m_shared || (hold(files.lock(SplitKind::Screen, screen.id(), m_ownStale)) && files.catchUp(screen) &&
                         staysOpen(screen, wasOpen));
}

bool TreeTransaction::lockScene(const Layout& layout, Scene& scene) {
    SplitFiles& files = m_storage.splitFiles();
    const bool wasOpen = !isUserLocked(scene);
    return !m_shared || (hold(files.lock(SplitKind::Scene, scene.id(), m_ownStale)) && files.catchUp(layout, scene) &&
                         staysOpen(scene, wasOpen));
}

bool TreeTransaction::reread(const Screen& screen) {
    const int id = screen.id();
    // Each layout may hold its own copy of the screen. Layouts without one are passed over, and
    // the first failed update ends the loop.
    return !m_shared || std::ranges::all_of(m_project.document().layouts(), [&](const auto& layout) {
        Screen* twin = layout->getScreenById(id);
        return !twin || m_storage.refresher().updateScreen(*twin);
    });
}

bool TreeTransaction::staysOpen(PropertyOwner& item, bool wasOpen) {
    // Fails just when an item that was open at the start is locked now. One that was already
    // locked then does not stop the command here.
    return !m_heedsUserLocks || !wasOpen || !isUserLockedByNow(m_storage, item);
}

bool TreeTransaction::lockSceneAndScreens(Scene& scene) {
    // Catching up with a screen may delete the scene, so it is checked again before its own lock.
    // The loop runs over a copy, as the list of parent screens may change too.
    const QPointer<Scene> watched(&scene);
    for (Screen* screen : QList<Screen*>(scene.getParentScreens())) {
        if (!lockScreen(*screen))
            return false;
    }
    return watched && lockScene(*m_project.document().currentLayout(), scene);
}

bool TreeTransaction::lockChildrenOf(const QPersistentModelIndex& parent) {
    PropertyOwner* owner = TreeRows::ownerOf(parent);
    if (!owner)
        return false;
    if (Scene* scene = owner->holdingScene())
        return lockSceneAndScreens(*scene) && parent.isValid();
    auto* screen = qobject_cast<Screen*>(owner);
    // Outside scenes, a screen's file lists its children and the project file those of other
    // items. The row is checked after locking, since it may have vanished with what was read in.
    return (screen ? lockScreen(*screen) : lockProject()) && parent.isValid();
}

bool TreeTransaction::saveScreen(Screen& screen) {
    return !m_shared || m_storage.splitFiles().execSaveScreen(screen);
}

bool TreeTransaction::saveScene(const Layout& layout, Scene& scene) {
    return !m_shared || m_storage.splitFiles().execSaveScene(layout, scene);
}

bool TreeTransaction::saveSceneAndScreens(Scene& scene) {
    // all_of stops at the first screen that fails, so later ones are then not written.
    return saveScene(*m_project.document().currentLayout(), scene) &&
           std::ranges::all_of(scene.getParentScreens(), [this](Screen* screen) { return saveScreen(*screen); });
}

bool TreeTransaction::saveNewFiles(PropertyOwner& item) {
    if (!m_shared || item.kind() == ItemKind::Object)
        return true;
    if (auto* scene = qobject_cast<Scene*>(&item)) {
        const Layout& layout = *m_project.document().currentLayout();
        return QFileInfo::exists(m_storage.paths().splitFile(SplitKind::Scene, layout.getName(), scene->id())) ||
               saveScene(layout, *scene);
    }
    auto* screen = qobject_cast<Screen*>(&item);
    // Children come first, so a screen's file is not written before its new scenes have theirs.
    // For a folder, the recursion saves the screens inside and nothing for the folder itself.
    return std::ranges::all_of(m_project.structure().childrenOf(item),
                               [this](PropertyOwner* child) { return saveNewFiles(*child); }) &&
           (!screen || saveScreen(*screen));
}

void TreeTransaction::beginMove(const PropertyOwner& item, const PropertyOwner& from, const PropertyOwner& to) const {
    const PropertyOwner* former = fileHolderOf(from);
    const PropertyOwner* present = fileHolderOf(to);
    // A move within one file needs no note, since a single save covers both places. The note is
    // kept under the former holder, where endMove looks for it, so both need the same `from` and
    // `to`.
    if (m_shared && former != present)
        UnfinishedMoves(m_storage.paths(), former->id()).add(item.id(), present->id());
}

void TreeTransaction::endMove(const PropertyOwner& item, const PropertyOwner& from, const PropertyOwner& to) const {
    if (const PropertyOwner* former = fileHolderOf(from); m_shared && former != fileHolderOf(to))
        UnfinishedMoves(m_storage.paths(), former->id()).remove(item.id());
}

bool TreeTransaction::forgetMoves(const Scene& scene) {
    // Copied up front because locking a screen may replace the scene.
    const int id = scene.id();
    for (Screen* screen : m_shared ? QList<Screen*>(scene.getParentScreens()) : QList<Screen*>()) {
        const UnfinishedMoves moves(m_storage.paths(), screen->id());
        // Looking without a lock spares screens that have no note of this scene; the removal
        // itself happens under the lock.
        if (!moves.read().contains(id))
            continue;
        if (!lockScreen(*screen))
            return false;
        moves.remove(id);
    }
    return true;
}

bool TreeTransaction::savePlace(PropertyOwner& item, PropertyOwner& parent) {
    if (!m_shared)
        return true;
    switch (item.kind()) {
    case ItemKind::Folder:
        return m_storage.projectFile().placeFolder(static_cast<ProjectFolder&>(item), positionOf(item, parent));
    case ItemKind::Screen:
        return m_storage.projectFile().placeScreen(item.id(), parent.kind() == ItemKind::Folder ? parent.id() : kNoId,
                                                   positionOf(item, parent));
    case ItemKind::Scene:
        return saveScreen(static_cast<Screen&>(parent));
    default:
        // An object's place is in its scene's file; the screens are saved along because their
        // files list the scene's resources.
        return saveSceneAndScreens(*parent.holdingScene());
    }
}

SharedProjectFile::Position TreeTransaction::positionOf(const PropertyOwner& item, const PropertyOwner& parent) const {
    const QList<PropertyOwner*> siblings = m_project.structure().childrenOf(parent);
    // The last place is given by a default Position, also for an only child. The item must already
    // lie under the parent, or the list could be empty here.
    if (siblings.last() == &item)
        return {};
    const int row = m_project.structure().rowOf(item, parent);
    // With siblings 4, 9, 6, item 9 is placed after 4, and item 4 gets no predecessor but is
    // marked as first.
    return {.afterId = row > 0 ? siblings[row - 1]->id() : kNoId, .first = row == 0};
}

} // namespace tessarine::level
