/*
 * Announces this user in a project's folder and hands out ids that no other user gets. `join`
 * writes the info file, marks it as held and sees that the id file exists. `reserveIds` then draws
 * from the counter there under the id lock, and `createID` hands out the front of that reserve.
 * `leave` withdraws the info file first; whoever finds nobody left moves the counter into the
 * project file and removes the id file. Who is present is read from the folder each time, which
 * also clears out what ended programs left.
 */
#include "project/storage/multiuser/SharedSession.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/LinkGuard.h"
#include "common/files/LockHolder.h"
#include "common/files/ProcessMark.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/Places.h"
#include "project/storage/Warnings.h"
#include "project/storage/multiuser/UsedIds.h"
#include "project/storage/project/ProjectFile.h"

#include <QRegularExpression>
#include <QtEndian>

#include <limits>

namespace tessarine::level {

namespace {

constexpr char kIdLockName[] = "projectID.lock";
// With a pause of 100 ms after each failure, removal is given up after about two seconds.
constexpr int kRemovalAttempts = 20;
constexpr int kRemovalPauseMs = 100;

/// A file too short to hold a counter starts at 0.
int decodeCounter(const QByteArray& bytes) {
    return bytes.size() < int{sizeof(qint32)} ? 0 : std::max(0, qFromLittleEndian<qint32>(bytes.constData()));
}

// Four bytes, lowest first: 258 becomes 02 01 00 00.
QByteArray encodeCounter(int value) {
    QByteArray bytes(sizeof(qint32), 0);
    qToLittleEndian<qint32>(value, bytes.data());
    return bytes;
}

void withdraw(const QString& infoFile) {
    unmarkLock(toPath(infoFile));
    removeFile(infoFile);
}

/// The names of the info files of those who have a project open. What programs that are known to have ended have left
/// there is removed.
QStringList presentUsers(const QString& folder) {
    // Splits a name such as "desk.user.4711-2" into the info file "desk.user" and the mark
    // "4711-2". For a plain "desk.user" the mark is empty.
    static const QRegularExpression infoFileAndMark(R"(^(.+\.user)(?:\.([0-9-]+))?$)",
                                                    QRegularExpression::CaseInsensitiveOption);
    const QDir dir(folder);
    QStringList infoFiles;
    QStringList present;
    for (const QString& name : dir.entryList({"*.user", "*.user.*"}, QDir::Files)) {
        const QRegularExpressionMatch parts = infoFileAndMark.match(name);
        if (const QString mark = parts.captured(2); !mark.isEmpty() && isMarkOfEndedProcess(mark.toStdString()))
            removeFile(dir.filePath(name));
        else if (parts.hasMatch())
            (mark.isEmpty() ? infoFiles : present) << parts.captured(1);
    }
    // Looked at only after all marks have been seen, since a live mark already proves its user
    // present, in whatever order the names come. An info file without one needs a held marker of
    // its own.
    for (const QString& name : std::as_const(infoFiles)) {
        if (present.contains(name))
            continue;
        if (isMarkerHeld(toPath(dir.filePath(name))))
            present << name;
        else
            removeFile(dir.filePath(name));
    }
    present.removeDuplicates();
    return present;
}

} // namespace

bool SharedSession::join(const ProjectPaths& paths, int nextId) {
    const UserManager& user = m_context.settings.user;
    const QString infoFile = paths.file(user.getUserInfoFileName());
    if (!succeeded(writeFile(infoFile, QByteArray::fromStdString(markerText(toPath(infoFile))), Durability::Derived),
                   m_context.prompts, Message::UserInfoFileNotCreated, infoFile))
        return false;
    markLock(toPath(infoFile));
    if (!createProjectIDFile(paths, nextId)) {
        // In the folder of the open project the info file also stands for the session already
        // there, so it stays when joining fails.
        if (!isSamePlace(paths.folder(), m_context.stored.paths.folder()))
            withdraw(infoFile);
        return false;
    }
    // Ids held in reserve may come from another project's counter.
    m_reserved.clear();
    return true;
}

bool SharedSession::createProjectIDFile(const ProjectPaths& paths, int nextId) {
    const HeldLock lock = m_locks.lock(paths.folder(), kIdLockName);
    const QString path = paths.file(kIdFileName);
    removeLink(toPath(path));
    // An id file that exists is left alone, as others may be drawing from it. Without the lock
    // this fails.
    if (!lock || isStored(path))
        return lock != nullptr;
    // The last user may have left, and raised the stored counter, since the project was read.
    const std::optional<ProjectFile> file = ProjectFile::read(paths.projectFile(), m_context.prompts);
    return file && succeeded(writeFile(path, encodeCounter(std::max(nextId, file->settings().intAttribute("uid")))),
                             m_context.prompts, Message::IdFileNotCreated, path);
}

bool SharedSession::keepJoined() {
    const ProjectPaths& paths = m_context.stored.paths;
    // Either file may have gone. `join` writes the info file again but keeps the counter of an id
    // file that is still there.
    return (QFileInfo::exists(paths.file(m_context.settings.user.getUserInfoFileName())) &&
            QFileInfo::exists(paths.file(kIdFileName))) ||
           join(paths, m_context.document.nextId());
}

void SharedSession::leave() {
    m_reserved.clear();
    // First, so that of two users who leave together at least one finds nobody left.
    withdraw(m_context.stored.paths.file(m_context.settings.user.getUserInfoFileName()));
    releaseProjectIdFile();
}

void SharedSession::releaseProjectIdFile() {
    const QString path = m_context.stored.paths.file(kIdFileName);
    // This user may have another program there, which takes its ids from the file too.
    const auto isNeeded = [this] { return !presentUsers(m_context.stored.paths.folder()).isEmpty(); };
    if (!QFileInfo::exists(path) || isNeeded())
        return;
    const HeldLock lock = m_locks.lock(m_context.stored.paths.folder(), kIdLockName);
    // Asked again under the lock, since somebody may have joined or removed the file while this
    // waited.
    if (!lock || !QFileInfo::exists(path) || isNeeded())
        return;
    noteUsedIdsOnDisk(m_context);
    const std::optional<int> counter = sharedNextId();
    // Unless the project file has taken over the counter, the id file is the only record of it.
    if (!counter || !m_projectFile.updateProjectUid(*counter)) {
        reportError(m_context.prompts, message(counter ? Message::IdNotUpdated : Message::IdFileNotOpen).arg(path));
        return;
    }
    // If each attempt fails, the file stays, and the next `join` goes on with its counter.
    for (int attempt = 0; attempt < kRemovalAttempts && !removeFile(path); ++attempt)
        m_context.clock.sleep(kRemovalPauseMs);
}

std::optional<int> SharedSession::sharedNextId() const {
    const Result<QByteArray> bytes = readFile(m_context.stored.paths.file(kIdFileName));
    return bytes ? std::optional(decodeCounter(*bytes)) : std::nullopt;
}

int SharedSession::createID() {
    // Visits the id file only when nothing is in reserve.
    if (!reserveIds(1))
        return kNoId;
    const int id = m_reserved.front();
    m_reserved.pop_front();
    return id;
}

bool SharedSession::reserveIds(int count) {
    if (std::cmp_greater_equal(m_reserved.size(), count))
        return true;
    noteUsedIdsOnDisk(m_context);
    const HeldLock lock = m_locks.lock(m_context.stored.paths.folder(), kIdLockName);
    if (!lock)
        return false;
    const QString path = m_context.stored.paths.file(kIdFileName);
    if (!isStored(path))
        return reportIdFailure(message(Message::FileNotFound) + '\n' + path);

    std::optional<int> next = sharedNextId();
    // Works on a copy, so that ids enter the reserve only once the raised counter is in the file.
    // Otherwise another user could be given them too.
    std::deque<int> reserved = m_reserved;
    QSet<int>& usedIds = m_context.stored.usedIds;
    // With the counter at 40, 41 in use and two ids wanted, this takes 40 and 42 and leaves the
    // counter at 43. At the largest `int` it stops short, which is reported as a failure.
    for (; next && *next < std::numeric_limits<int>::max() && std::cmp_less(reserved.size(), count); ++*next) {
        if (!usedIds.contains(*next))
            reserved.push_back(*next);
    }
    if (!next || std::cmp_less(reserved.size(), count) || !writeFile(path, encodeCounter(*next)))
        return reportIdFailure(message(Message::IdFileNotOpen).arg(path));

    m_reserved = std::move(reserved);
    for (const int id : m_reserved)
        usedIds.insert(id);
    m_context.document.setNextId(std::max(*next, m_context.document.nextId()));
    return true;
}

bool SharedSession::reportIdFailure(const QString& text) {
    writeLog(kFailureLogLevel, "Project::createID " + text);
    return reportError(m_context.prompts, text);
}

bool SharedSession::isUserIn(const QString& folder) const {
    return presentUsers(folder).contains(m_context.settings.user.getUserInfoFileName());
}

QStringList SharedSession::getUsersInfoFiles(const QString& folder) const {
    // `QDir` takes an empty path for the working directory.
    if (folder.isEmpty())
        return {};
    QStringList names = presentUsers(folder);
    names.removeAll(m_context.settings.user.getUserInfoFileName());
    return names;
}

} // namespace tessarine::level
