#pragma once

#include "common/environment/Clock.h"
#include "project/model/items/SceneObject.h"

#include <QString>

namespace tessarine::level {

/// How long another user's lock is waited for.
struct LockWait {
    Clock* clock = nullptr;
    int seconds = 7;
};

/// A lock file on a shared folder. Its existence is the lock, and its content names the holder.
class FileLocker {
public:
    FileLocker(QString dirName, QString fileName, QString userInfo, LockWait wait);
    FileLocker(const FileLocker&) = delete;
    FileLocker& operator=(const FileLocker&) = delete;
    /// Unlocks, unless the file is to be kept.
    ~FileLocker();

    /// Waits for a lock that is there. One whose program has ended is taken over, and so is one of this user that
    /// outlasts the wait, unless it is known to be in use.
    /// Timers and repaints go on meanwhile, but the user's input waits. A kept file outlives this object.
    [[nodiscard]] bool lock(bool keepLockFile = false);
    /// Removes the file when this object made it. Where the folder does not let it go, this program tries again until
    /// it does.
    void unlock();
    /// Removes the file whoever made it.
    void removeLockFile();

    [[nodiscard]] LockState lockState() const;
    /// False also when nothing is known of the holder.
    [[nodiscard]] bool isHeldByRunningProgram() const;
    [[nodiscard]] bool lockFileExists() const;
    /// Why the last `lock` failed.
    [[nodiscard]] const QString& errorString() const { return m_error; }
    [[nodiscard]] QString path() const;

private:
    enum class Attempt { Taken, Busy, Failed };

    Attempt tryCreate();
    bool takeBackUnreturned();
    bool removeOwnStaleLock();
    void release(const QString& operation);

    QString m_dirName;
    QString m_fileName;
    QString m_userInfo;
    LockWait m_wait;
    QString m_error;
    bool m_locked = false;
    bool m_keepLockFile = false;
    bool m_marked = false;
};

} // namespace tessarine::level
