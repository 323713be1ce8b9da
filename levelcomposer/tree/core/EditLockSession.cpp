/*
 * Runs the editing of one item at a time under a lock that keeps other users out. Entering takes
 * the lock, brings the item up to date, and gives up again if the item has gone or a user has
 * locked it. Leaving writes the item back and lets go of the lock last. The lock, the edited item
 * and the layout are kept between the two, and entering begins by leaving whatever was edited
 * before.
 */
#include "levelcomposer/tree/core/EditLockSession.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/qt/QtFiles.h"
#include "levelcomposer/tree/core/TreeItem.h"

namespace tessarine::level {
namespace {

void logStep(const QString& text) {
    writeLog(kStepLogLevel, text);
}

/// What is locked, read and written for the item.
PropertyOwner& unitOf(PropertyOwner& item) {
    // An object has no lock of its own: editing it locks, refreshes and writes the whole scene
    // that holds it.
    Scene* scene = item.holdingScene();
    return scene ? *scene : item;
}

void logEntering(const PropertyOwner& item) {
    // Shapes only the log. The check that keeps an item from being edited is in
    // `switchOnEditMode`.
    const bool free = !isUserLocked(item);
    switch (item.kind()) {
    case ItemKind::Layout:
        return logStep("edit layout");
    case ItemKind::Folder:
        return logStep("edit folder");
    case ItemKind::Screen:
        return logStep("edit screen");
    case ItemKind::Scene:
        logStep("edit Scene");
        logStep("check if Scene or parent Screen is locked(not because of edit, but user locked)");
        if (free)
            logStep("scene is not locked and we can edit it");
        return;
    default:
        logStep("edit SceneObject");
        logStep("check if parent Scene or parent Screen is locked(not because of edit, but user locked)");
        if (free)
            logStep("scene and screen is not locked and we can edit SceneObject");
    }
}

/// Once the lock is gone, another user's work on the item replaces what was not written.
bool askToWriteAgain(Prompts& prompts) {
    const QString question = QObject::tr("Your changes have not been written, and may be lost. Try again?");
    return prompts.ask({Severity::Warning, message(Message::Warning), question, Answer::Yes | Answer::No,
                        Answer::Yes}) == Answer::Yes;
}

} // namespace

bool rereadProjectFile(ProjectDataManager& storage) {
    // If the file still has the text last stored, nothing is reloaded and the result is true. A
    // file that cannot be read counts as empty text, so it normally leads to `updateProject`.
    return readFile(storage.getProjectFilePath()).valueOr({}) == storage.context().stored.projectText ||
           storage.refresher().updateProject();
}

bool isUserLockedByNow(ProjectDataManager& storage, PropertyOwner& item) {
    // Refreshing the screens may delete the item, so it is watched from before the first refresh.
    const QPointer<PropertyOwner> watched(&item);
    const auto* scene = qobject_cast<const Scene*>(&item);
    // A scene is also held by a lock on a parent screen, so the screens are refreshed before the
    // locks are looked at. The loop goes over its own copy of the list, which a refresh cannot
    // change underneath it.
    for (Screen* screen : scene ? QList<Screen*>(scene->getParentScreens()) : QList<Screen*>())
        storage.refresher().updateScreen(*screen);
    // An item that has gone counts as locked, without a warning, so the caller does not go on to
    // edit it.
    if (!watched)
        return true;
    const PropertyOwner* locked = userLockOf(item);
    if (locked)
        storage.context().prompts.warn(message(Message::Warning),
                                       QObject::tr("Another user has locked \"%1\".").arg(locked->getName()));
    return locked != nullptr;
}

// While a scene is edited, all its objects are covered, whichever of them editing began with. A
// null item is never covered.
bool EditLockSession::covers(const PropertyOwner* item) const {
    return item && m_edited && (item == m_edited || item->holdingScene() == m_edited);
}

bool EditLockSession::switchOnEditMode(PropertyOwner& item) {
    // The former session needs its lock, item and layout to write its changes, so it must end
    // before they are overwritten below.
    switchOffEditMode();
    logStep("Project::switchOnEditMode start");
    logEntering(item);
    // Remembered for the writing at the end, which goes to this layout even if another has become
    // current by then.
    m_layout = m_storage.context().document.currentLayout();
    PropertyOwner& unit = unitOf(item);
    // A layout never gets a lock, so no session begins for it. For an object, the user lock is
    // checked on its scene.
    if (unit.kind() != ItemKind::Layout && !isUserLocked(unit))
        m_lock = takeLock(unit);
    if (m_lock) {
        m_edited = &unit;
        m_enteredKind = item.kind();
        // Leaving edit mode would write a copy that could not be brought up to date over somebody's newer work.
        // A colleague may also have deleted it.
        if (!catchUp(unit) || !m_edited || isUserLockedByNow(m_storage, *m_edited))
            m_edited = nullptr;
        // Tells the refresher either the item now being edited or, after a failed check, that
        // there is none. In the second case the lock just taken is given back at once.
        m_storage.refresher().setEdited(m_edited);
        if (!m_edited)
            m_lock.reset();
        else if (auto* scene = qobject_cast<Scene*>(m_edited))
            markScene(*scene, LockState::ThisUser);
    }
    logStep("Project::switchOnEditMode end");
    return isActive();
}

void EditLockSession::switchOffEditMode() {
    if (!isActive())
        return;
    logStep("Project::switchOffEditMode start");
    // Moved into a local, the lock is held through every attempt to write and released when the
    // function returns.
    const HeldLock lock = std::exchange(m_lock, nullptr);
    // An item that was deleted meanwhile must not get its file back.
    const QPointer<PropertyOwner> unit = std::exchange(m_edited, nullptr);
    // Repeats until the writing succeeds, the user declines, or the item is gone. The pointer is
    // tested in each round because catching up before a write can find the item deleted.
    while (unit && m_layout && !write(*unit) && askToWriteAgain(m_storage.context().prompts)) {
    }
    m_storage.refresher().setEdited(nullptr);
    logStep("Project::switchOffEditMode end");
}

// Refreshes an item without locking it. True means that a refresh was asked for, not that anything
// has changed.
bool EditLockSession::showNewest(PropertyOwner& item) {
    if (item.kind() == ItemKind::Layout || item.kind() == ItemKind::Folder || isUserLocked(item))
        return false;
    if (auto* screen = qobject_cast<Screen*>(&item))
        m_storage.refresher().updateScreen(*screen);
    else
        m_storage.refresher().updateScene(*m_storage.context().document.currentLayout(), *item.holdingScene());
    return true;
}

// A folder is kept in the project file, so it takes the lock of the whole project. Screens and
// scenes are locked one by one by id. Whatever is not a screen here is a scene, since `unitOf` has
// replaced objects and the caller has ruled out layouts.
HeldLock EditLockSession::takeLock(const PropertyOwner& unit) {
    if (unit.kind() == ItemKind::Folder)
        return m_storage.locks().lockProject();
    const SplitKind kind = unit.kind() == ItemKind::Screen ? SplitKind::Screen : SplitKind::Scene;
    return m_storage.splitFiles().lock(kind, unit.id());
}

// Needs `m_layout` to be set, as a scene is brought up to date for one layout. A folder falls
// through to the project file.
bool EditLockSession::catchUp(PropertyOwner& unit) {
    if (auto* screen = qobject_cast<Screen*>(&unit))
        return m_storage.splitFiles().catchUp(*screen);
    if (auto* scene = qobject_cast<Scene*>(&unit))
        return m_storage.splitFiles().catchUp(*m_layout, *scene);
    return rereadProjectFile(m_storage);
}

bool EditLockSession::write(PropertyOwner& unit) {
    if (auto* folder = qobject_cast<ProjectFolder*>(&unit)) {
        logStep("switchOffEditMode for folder");
        folder->setChanged(false);
        return m_storage.projectFile().execChangeFolderName(*folder);
    }
    // A checkout may have replaced the file in spite of the lock.
    if (!catchUp(unit))
        return false;
    if (auto* screen = qobject_cast<Screen*>(&unit)) {
        logStep("switchOffEditMode for screen");
        return m_storage.splitFiles().execSaveScreen(*screen);
    }
    logStep(m_enteredKind == ItemKind::Scene ? "switchOffEditMode for scene" : "switchOffEditMode for SceneObject");
    // Only a scene can be left here, because folders and screens have returned above and layouts
    // are never edited. The cast relies on that.
    return saveAndUnlockScene(static_cast<Scene&>(unit));
}

bool EditLockSession::saveAndUnlockScene(Scene& scene) {
    logStep("Project::saveAndUnlockScene start");
    // The mark is cleared before saving and stays cleared if that fails. The lock itself is still
    // held by `switchOffEditMode`.
    markScene(scene, LockState::None);
    const bool saved = m_storage.splitFiles().execSaveScene(*m_layout, scene);
    logStep("Project::saveAndUnlockScene end");
    return saved;
}

// The state is set before the signal, so that listeners who read it back from the scene find the
// new one.
void EditLockSession::markScene(Scene& scene, LockState state) {
    scene.setLockState(state);
    emit m_storage.context().lockStateChanged(&scene);
}

} // namespace tessarine::level
