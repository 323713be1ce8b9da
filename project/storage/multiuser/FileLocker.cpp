#include "project/storage/multiuser/FileLocker.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/LockHolder.h"
#include "common/files/ResolvedPath.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/OldText.h"
#include "common/files/qt/QtFiles.h"
#include "common/files/qt/VanishedFolder.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QHash>
#include <QTimer>

namespace tessarine::level {

namespace {

constexpr int kPollMs = 20;
constexpr int kMsPerSecond = 1000;
/// For how long a network folder goes on naming a lock that a colleague has removed.
constexpr int kGoneSeconds = 25;

/// Whether there is nothing to open, though the name may still be taken.
bool isGone(const QString& lockFile) {
    std::error_code error;
    return !openFile(toPath(lockFile), OpenFor::Reading, error) && error == std::errc::no_such_file_or_directory;
}

/// The locks that this program has done with, in folders that could not be written to at that moment. The value tells
/// whether they have its marker.
QHash<QString, bool>& unreturnedLocks() {
    static QHash<QString, bool> locks;
    return locks;
}

bool isOwnMarker(const QString& lockFile) {
    const std::optional<LockHolder> holder = lockHolder(toPath(lockFile));
    return holder && holder->isThisProgram;
}

/// False when the folder does not let the lock go.
bool giveBack(const QString& lockFile, bool marked) {
    if (marked ? removeMarkedLock(toPath(lockFile)) : removeFile(lockFile))
        return true;
    // Without the marker, another program of this user has taken the lock over. While its disk is disconnected, a lock
    // only seems to be gone.
    return !(marked ? isOwnMarker(lockFile) : QFileInfo::exists(lockFile)) &&
           checkNotVanished(QFileInfo(lockFile).path()).ok();
}

void giveBackLater(const QString& lockFile) {
    QTimer::singleShot(kMsPerSecond, qApp, [lockFile] {
        const auto lock = unreturnedLocks().find(lockFile);
        if (lock == unreturnedLocks().end())
            return;
        if (giveBack(lockFile, *lock))
            unreturnedLocks().erase(lock);
        else
            giveBackLater(lockFile);
    });
}

} // namespace

FileLocker::FileLocker(QString dirName, QString fileName, QString userInfo, LockWait wait)
    : m_dirName(std::move(dirName)), m_fileName(std::move(fileName)), m_userInfo(std::move(userInfo)), m_wait(wait) {
    writeLog(kStepLogLevel, QString("FileLocker create. m_dirName: %1 , m_fileName: %2 , m_userInfo %3")
                                .arg(m_dirName, m_fileName, m_userInfo));
}

FileLocker::~FileLocker() {
    if (m_locked && !m_keepLockFile)
        release("~FileLocker");
}

QString FileLocker::path() const {
    return m_dirName.endsWith('/') ? QString(m_dirName + m_fileName) : QString(m_dirName + '/' + m_fileName);
}

bool FileLocker::lock(bool keepLockFile) {
    writeLog(kStepLogLevel,
             QString("start to lock file %1. keepLockFile %2").arg(path(), QString::number(keepLockFile)));
    m_keepLockFile = keepLockFile;
    if (takeBackUnreturned())
        return true;
    // Counting the pauses keeps the wait right when the time of day is changed.
    int waitedMs = 0;
    for (Attempt attempt = tryCreate(); attempt != Attempt::Taken; attempt = tryCreate()) {
        if (attempt == Attempt::Failed)
            return false;
        if (waitedMs % kMsPerSecond == 0 && removeAbandonedLock(toPath(path())))
            continue;
        const int tooLong = waitedMs / kMsPerSecond - m_wait.seconds;
        if (tooLong > kGoneSeconds || (tooLong > 0 && !isGone(path()))) {
            if (!removeOwnStaleLock())
                return false;
            waitedMs = 0;
        }
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
        m_wait.clock->sleep(kPollMs);
        waitedMs += kPollMs;
    }
    m_locked = true;
    m_marked = !keepLockFile;
    writeLog(kStepLogLevel, "lock file succeed");
    return true;
}

FileLocker::Attempt FileLocker::tryCreate() {
    removeLink(toPath(path()));
    if (const Status contained = checkLinks("write", toPath(path())); !contained) {
        m_error = reasonOf(contained);
        return Attempt::Failed;
    }
    const std::string owner = m_userInfo.toStdString();
    // A file that is to be kept outlives this program.
    const std::error_code error =
        m_keepLockFile ? makeLastingLock(toPath(path()), owner) : makeLock(toPath(path()), owner);
    if (!error)
        return Attempt::Taken;
    m_error = QString::fromStdString(errorText(error));
    return error == std::errc::file_exists ? Attempt::Busy : Attempt::Failed;
}

bool FileLocker::isHeldByRunningProgram() const {
    const std::optional<LockHolder> holder = lockHolder(toPath(path()));
    return holder && holder->isRunning;
}

bool FileLocker::removeOwnStaleLock() {
    const Result<QByteArray> content = readFile(path());
    const QString holder = oldText(content.valueOr({}));
    // An editor that was killed before it could write its user's name leaves a lock that nobody would ever own.
    const bool isStale = content && (holder == m_userInfo || holder.isEmpty()) && !isHeldByRunningProgram();
    // It may also have been given back at the last moment. A link that leads nowhere is still in the way.
    if ((isStale && removeFile(path())) || entryKind(toPath(path())) == EntryKind::None)
        return true;
    m_error = QObject::tr("File has been locked by user (%1)\n%2/%3").arg(holder, m_dirName, m_fileName);
    return false;
}

void FileLocker::unlock() {
    if (m_locked)
        release("unlock");
}

void FileLocker::release(const QString& operation) {
    m_locked = false;
    if (giveBack(path(), m_marked))
        return writeLog(kStepLogLevel, QString("FileLocker::%1. lock file %2 removed").arg(operation, m_fileName));
    writeLog(kFailureLogLevel, QString("FileLocker::%1. lock file %2 cannot be removed").arg(operation, m_fileName));
    unreturnedLocks().insert(path(), m_marked);
    giveBackLater(path());
}

bool FileLocker::takeBackUnreturned() {
    const auto unreturned = unreturnedLocks().find(path());
    if (unreturned == unreturnedLocks().end())
        return false;
    m_marked = *unreturned;
    unreturnedLocks().erase(unreturned);
    m_locked = m_marked ? isOwnMarker(path()) : lockFileExists();
    return m_locked;
}

void FileLocker::removeLockFile() {
    if (const std::optional<LockHolder> holder = lockHolder(toPath(path())))
        removeLockOf(*holder, toPath(path()));
    else
        removeFile(path());
    m_locked = false;
    writeLog(kStepLogLevel, QString("FileLocker::removeLockFile. lock file %1 removed").arg(m_fileName));
}

LockState FileLocker::lockState() const {
    const Result<QByteArray> holder = readFile(path());
    // One without a name is being made, or its maker was killed.
    if (holder.valueOr({}).isEmpty())
        return LockState::None;
    return oldText(*holder) == m_userInfo ? LockState::ThisUser : LockState::OtherUser;
}

bool FileLocker::lockFileExists() const {
    return QFileInfo::exists(path());
}

} // namespace tessarine::level
