/*
 * Hands out lock files as shared pointers and answers questions about the locks of others.
 * Requests end in lock(), which tries a lock already handed out, then an abandoned file of this
 * user, then an ordinary attempt, and at last asks the user. m_held has weak pointers, so it finds
 * a lock again without keeping it alive. The queries build a locker just to look at its file and
 * leave m_held alone.
 */
#include "project/storage/multiuser/ProjectLocks.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/LockHolder.h"
#include "project/storage/Warnings.h"

namespace tessarine::level {

namespace {

QString lockNameOf(int id) {
    return QString::number(id) + ".lock";
}

QFileInfoList locksIn(const QString& folder) {
    return QDir(folder).entryInfoList({"*.lock"}, QDir::Files);
}

} // namespace

HeldLock ProjectLocks::lockerFor(const QString& folder, const QString& fileName) const {
    return std::make_shared<FileLocker>(folder, fileName, m_context.settings.user.getUserString(),
                                        LockWait{&m_context.clock, m_context.settings.editor.lockWaitTime});
}

// The new locker first serves to form the path, which is the key in m_held. A second request for a
// path that is still held gets the same FileLocker, where a new attempt would meet this editor's
// own lock file.
HeldLock ProjectLocks::lock(const QString& folder, const QString& fileName, OwnStale ownStale) {
    HeldLock locker = lockerFor(folder, fileName);
    if (HeldLock held = m_held.value(locker->path()).lock())
        return held;
    // With TakeOver, a file in this user's name goes without a question, provided no running
    // program holds it. With Wait it stays, and the attempt below has to deal with it.
    if (ownStale == OwnStale::TakeOver && locker->lockState() == LockState::ThisUser &&
        !locker->isHeldByRunningProgram())
        locker->removeLockFile();
    if (!locker->lock() && !takeOverFromSameUser(*locker))
        return nullptr;
    m_held.insert(locker->path(), locker);
    return locker;
}

/// After a refusal. The holder may be at work, or a crash may have ended it on another machine.
bool ProjectLocks::takeOverFromSameUser(FileLocker& locker) const {
    if (locker.lockState() != LockState::ThisUser)
        return reportError(m_context.prompts, locker.errorString());
    const QString question =
        QObject::tr("%1\nThat is your name. You may be editing in another window or at another computer, or somebody "
                    "has the same name.\nTake the lock over? What is not saved there may be lost.");
    if (!m_context.prompts.confirm(message(Message::Warning), question.arg(locker.errorString()), Answer::No))
        return false;
    // Another program may take the lock between the removal and the new attempt, so the second
    // attempt can fail too and is then reported.
    locker.removeLockFile();
    return locker.lock() || reportError(m_context.prompts, locker.errorString());
}

HeldLock ProjectLocks::lockItem(SplitKind kind, const Layout& layout, int id, OwnStale ownStale) {
    const QString folder = m_context.stored.paths.splitFolder(kind, layout.getName());
    const Message notFound = kind == SplitKind::Screen ? Message::ScreensFolderNotFound : Message::ScenesFolderNotFound;
    if (!succeeded(makeFolder(folder), m_context.prompts, notFound, folder))
        return nullptr;
    return lock(folder, lockNameOf(id), ownStale);
}

// All or nothing: when the third layout refuses, the vector goes and with it the locks on the
// first two, unless another copy, such as edit mode's, still holds them.
HeldLock ProjectLocks::lockInAllLayouts(SplitKind kind, int id, OwnStale ownStale) {
    const auto locks = std::make_shared<std::vector<HeldLock>>();
    for (const auto& layout : m_context.document.layouts()) {
        if (!locks->emplace_back(lockItem(kind, *layout, id, ownStale)))
            return nullptr;
    }
    // It stands for the first lock and keeps them all.
    return locks->empty() ? nullptr : HeldLock(locks, locks->front().get());
}

bool ProjectLocks::isLockedByOtherUser(SplitKind kind, int id) const {
    return std::ranges::any_of(m_context.document.layouts(), [&](const auto& layout) {
        const HeldLock locker = lockerFor(m_context.stored.paths.splitFolder(kind, layout->getName()), lockNameOf(id));
        // What a killed program has left must not keep the layouts apart.
        return locker->lockState() == LockState::OtherUser && isLockHeld(toPath(locker->path()));
    });
}

LockState ProjectLocks::lockState(SplitKind kind, const Layout& layout, int id) const {
    return lockerFor(m_context.stored.paths.splitFolder(kind, layout.getName()), lockNameOf(id))->lockState();
}

// Leaves out a lock whose holder cannot be told and one whose program has ended.
QStringList ProjectLocks::heldByOthers(const QString& folder) const {
    QStringList locks;
    for (const QFileInfo& lock : locksIn(folder)) {
        const std::optional<LockHolder> holder = lockHolder(toPath(lock.filePath()));
        if (holder && holder->isRunning && !holder->isThisProgram)
            locks << lock.filePath();
    }
    return locks;
}

void ProjectLocks::removeAbandoned() const {
    for (const QString& folder : lockFolders())
        removeAbandonedLocks(toPath(folder));
}

// The project folder and two for each layout, so three layouts give seven folders.
QStringList ProjectLocks::lockFolders() const {
    QStringList folders{m_context.stored.paths.folder()};
    for (const auto& layout : m_context.document.layouts()) {
        for (const SplitKind kind : {SplitKind::Screen, SplitKind::Scene})
            folders << m_context.stored.paths.splitFolder(kind, layout->getName());
    }
    return folders;
}

void ProjectLocks::checkScenesLock(const Layout& layout) const {
    const QDir folder(m_context.stored.paths.splitFolder(SplitKind::Scene, layout.getName()));
    writeLog(kStepLogLevel, "ProjectDataManager::checkScenesLock " + folder.path());
    // One listing in place of a look at each scene, since the folder is usually on the network.
    const QStringList lockFiles = folder.entryList({"*.lock"}, QDir::Files);
    for (Scene* scene : layout.getScenes()) {
        const QString lockName = lockNameOf(scene->id());
        // A file that a dead program has left counts as LockState::None, whatever name is in it.
        const bool isLocked = lockFiles.contains(lockName) && isLockHeld(toPath(folder.filePath(lockName)));
        const LockState state = isLocked ? lockState(SplitKind::Scene, layout, scene->id()) : LockState::None;
        if (state != scene->getLockState()) {
            scene->setLockState(state);
            emit m_context.lockStateChanged(scene);
        }
    }
}

} // namespace tessarine::level
