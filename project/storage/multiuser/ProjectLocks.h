#pragma once

#include "project/storage/StorageContext.h"
#include "project/storage/multiuser/FileLocker.h"

#include <QHash>

#include <memory>

namespace tessarine::level {

inline constexpr char kExportLockName[] = "export.lock";

/// A lock of this editor; null when it was refused, and the user has then been told why.
/// Its file goes with the last copy, so a command that runs in edit mode shares edit mode's lock and leaves it there.
using HeldLock = std::shared_ptr<FileLocker>;

/// Takes the lock files of the open project.
class ProjectLocks {
public:
    /// What to do about a lock file of this user that this editor does not hold, as after a crash.
    enum class OwnStale { Wait, TakeOver };

    explicit ProjectLocks(StorageContext& context) : m_context(context) {}

    [[nodiscard]] HeldLock lockProject() { return lock(m_context.stored.paths.folder(), "project.lock"); }
    [[nodiscard]] HeldLock lockExport() { return lock(m_context.stored.paths.folder(), kExportLockName); }
    [[nodiscard]] HeldLock lockItem(SplitKind kind, const Layout& layout, int id, OwnStale ownStale = OwnStale::Wait);
    /// In every layout: a change of a screen or scene reaches them all, so only one user at a time may make one.
    [[nodiscard]] HeldLock lockInAllLayouts(SplitKind kind, int id, OwnStale ownStale = OwnStale::Wait);
    [[nodiscard]] HeldLock lock(const QString& folder, const QString& fileName, OwnStale ownStale = OwnStale::Wait);

    [[nodiscard]] LockState lockState(SplitKind kind, const Layout& layout, int id) const;
    /// In any layout.
    [[nodiscard]] bool isLockedByOtherUser(SplitKind kind, int id) const;
    /// The locks in this folder of other programs that are at work, also of this user's own and of namesakes.
    [[nodiscard]] QStringList heldByOthers(const QString& folder) const;
    /// For those that this machine's killed programs have left, and that only this machine can tell from others.
    void removeAbandoned() const;
    /// Gives each scene and its objects the state of its lock file.
    void checkScenesLock(const Layout& layout) const;

private:
    /// Every folder in which this takes locks.
    [[nodiscard]] QStringList lockFolders() const;
    [[nodiscard]] HeldLock lockerFor(const QString& folder, const QString& fileName) const;
    bool takeOverFromSameUser(FileLocker& locker) const;

    StorageContext& m_context;
    QHash<QString, std::weak_ptr<FileLocker>> m_held;
};

} // namespace tessarine::level
