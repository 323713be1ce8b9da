#pragma once

#include "project/storage/ProjectDataManager.h"

namespace tessarine::level {

/// Refreshes the project when somebody else has written its project file. False when that fails.
bool rereadProjectFile(ProjectDataManager& storage);

/// Whether a user has locked the item, or a screen that shows the scene, as far as the files say at this moment.
/// The user of this editor is then told.
bool isUserLockedByNow(ProjectDataManager& storage, PropertyOwner& item);

/// Edit mode in a project that several users share: the lock of one folder, screen or scene, which is re-read when the
/// lock is taken and written when it is given back. An object is edited through its scene.
class EditLockSession {
public:
    explicit EditLockSession(ProjectDataManager& storage) : m_storage(storage) {}

    [[nodiscard]] bool isActive() const { return m_lock != nullptr; }
    /// The item in edit mode; for an object, its scene. Else null.
    [[nodiscard]] const PropertyOwner* edited() const { return m_edited; }
    /// Whether the item is the one in edit mode, or lies in that scene.
    [[nodiscard]] bool covers(const PropertyOwner* item) const;

    /// Refuses a layout and a user-locked item silently; another user's lock and a failed re-read with a message.
    /// Like `showNewest`, it may replace the objects of a scene, `item` among them.
    bool switchOnEditMode(PropertyOwner& item);
    void switchOffEditMode();
    /// What view mode needs: re-reads the item without a lock. False for what cannot be viewed.
    bool showNewest(PropertyOwner& item);

private:
    [[nodiscard]] HeldLock takeLock(const PropertyOwner& unit);
    [[nodiscard]] bool catchUp(PropertyOwner& unit);
    bool write(PropertyOwner& unit);
    bool saveAndUnlockScene(Scene& scene);
    void markScene(Scene& scene, LockState state);

    ProjectDataManager& m_storage;
    HeldLock m_lock;
    QPointer<PropertyOwner> m_edited;
    QPointer<Layout> m_layout;
    ItemKind m_enteredKind = ItemKind::Scene;
};

} // namespace tessarine::level
