/*
 * Puts the files of one save in place one after another and keeps a list of what it has written,
 * so that a failed save can be undone. Both write() functions and copy() go through replace(),
 * which makes a backup, writes, moves the file's time on and enters the file in m_written.
 * writeCopy() enters its file there too, but makes no backup. checkLock() reads that list to tell
 * this batch's own changes from a colleague's, and restore() works it off from the end.
 */
#include "project/storage/project/FileBatch.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/Drafts.h"
#include "common/files/ResolvedPath.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/KnownFile.h"
#include "project/storage/Warnings.h"

#include <QScopeGuard>

#include <algorithm>

namespace tessarine::level {

namespace {

// Best effort: if the folder cannot be held, the file keeps its time and nobody is told.
void setFileTime(const QString& path, const QDateTime& time) {
    if (const Result<HeldFolder> held = HeldFolder::of("write", toPath(path)))
        setWriteTime(held->entry(), std::chrono::milliseconds(time.toMSecsSinceEpoch()));
}

/// File times tick coarsely, some once in two seconds, and two quick writes could otherwise pass for one.
void makeLaterThan(const QDateTime& former, const QString& path) {
    // Each step counts from the former time and the loop ends once the disk shows a later one.
    // Where times tick every two seconds, 1 ms and 1000 ms may be rounded back to the former time,
    // and 2000 ms gets past it.
    for (const int ticksMs : {1, 1000, 2000}) {
        if (!former.isValid() || fileTimeOf(path) > former)
            return;
        setFileTime(path, former.addMSecs(ticksMs));
    }
}

} // namespace

bool FileBatch::write(const QString& path, const QByteArray& bytes, const FileMessages& messages) {
    return replace(
        path, [&] { return writeFile(path, bytes, Durability::Precious, [this] { return checkLock(); }); }, messages,
        &bytes);
}

// The text comes from a writer, so there are no bytes to hand on, and replace() reads the version
// from the file afterwards.
bool FileBatch::write(const QString& path, const TextWriter& write, const FileMessages& messages) {
    return replace(
        path, [&] { return writeFile(path, write, Durability::Precious, [this] { return checkLock(); }); }, messages);
}

// Unlike write(), this does not ask checkLock().
bool FileBatch::copy(const QString& source, const QString& path, const FileMessages& messages) {
    return replace(
        path, [&] { return copyFile(source, path, IfExists::Replace, Durability::Derived); }, messages);
}

Status FileBatch::checkLock() const {
    if (!m_lock)
        return {};
    // A locked file that this batch has already replaced no longer has the version noted in
    // keepTo(). The copy of the list takes the batch's own version instead, or its own first write
    // would look like a colleague's.
    std::vector<KnownFile> files = m_lockedFiles;
    for (KnownFile& file : files) {
        if (const FileVersion written = writtenVersion(file.path); written.exists())
            file.version = written;
    }
    return checkNotOvertaken(*m_lock, files);
}

bool FileBatch::replace(const QString& path, const std::function<Status()>& writeFile, const FileMessages& messages,
                        const QByteArray* content) {
    // Must be read before the write. It stays invalid for a file that is not there yet, which is
    // how restore() knows to remove the file rather than look for a backup.
    const QDateTime formerTime = fileTimeOf(path);
    writeLog(kStepLogLevel, "CommonUse::createBakFile " + path);
    const Result<QString> backup = m_context.backups.createBakFile(path, m_policy, m_context.clock.now());
    if (backup)
        m_context.backupNotices.note(path, m_policy, backup);
    // The first step that fails ends the call, so nothing is replaced without a backup, and a file
    // that was not written never gets into m_written.
    if (!savedOrReported(backup, m_prompts, messages.noBackup, path) ||
        !savedOrReported(makeFolder(QFileInfo(path).path()), m_prompts, messages.notCreated, path) ||
        !savedOrReported(writeFile(), m_prompts, messages.notCreated, path))
        return false;

    makeLaterThan(formerTime, path);
    // With the bytes at hand, the version describes what this batch wrote, even if somebody has
    // replaced the file since.
    FileVersion version = content ? FileVersion::ofWritten(path, *content) : FileVersion::of(path);
    // What has just been read may be somebody else's.
    if (!content && m_lock && m_lock->isBroken())
        version = FileVersion::unknown();
    m_written.push_back({path, formerTime, version, messages.notRestored});
    return true;
}

bool FileBatch::writeCopy(const QString& path, const QByteArray& bytes, const FileMessages& messages) {
    const QString draft = fromPath(draftBeside(toPath(path)));
    const auto removeDraft = qScopeGuard([&] { removeFile(draft); });
    if (!savedOrReported(makeFolder(QFileInfo(path).path()), m_prompts, messages.notCreated, path) ||
        !savedOrReported(writeFile(draft, bytes), m_prompts, messages.notCreated, path))
        return false;
    // Taken from the draft, because after the move the file at the path may already be another's.
    const FileVersion version = FileVersion::ofWritten(draft, bytes);
    // Only a successful move is entered, so restore() leaves a colleague's file alone. The invalid
    // time marks ours as new.
    if (moveFile(draft, path))
        m_written.push_back({path, {}, version, messages.notRestored});
    // A colleague was quicker, and has the newer version.
    return QFileInfo::exists(path) || reportError(m_prompts, message(messages.notCreated).arg(path));
}

FileVersion FileBatch::writtenVersion(const QString& path) const {
    const auto written = std::ranges::find(m_written, path, &Written::path);
    return written == m_written.end() ? FileVersion() : written->version;
}

void FileBatch::restore() {
    // Backwards, and no further than a failure: an earlier file may be one that a later one names.
    for (; !m_written.empty(); m_written.pop_back()) {
        const Written& file = m_written.back();
        // Somebody has written the file since, and his content stays.
        if (KnownFile{file.path, file.version}.isOutdated())
            continue;
        if (!file.formerTime.isValid()) {
            removeFile(file.path);
            continue;
        }
        writeLog(kStepLogLevel, "save failed. restore layout from bak file " + file.path);
        writeLog(kDetailLogLevel, QString("CommonUse::restoreBakFile file %1 from bak %2")
                                      .arg(file.path, m_context.backups.newestBackupOf(file.path)));
        // Returning here skips pop_back(), so this file and the earlier ones stay listed and
        // writtenVersion() still finds them.
        if (!succeeded(m_context.backups.restoreBakFile(file.path), m_prompts, file.notRestored, file.path))
            return;
        setFileTime(file.path, file.formerTime);
    }
}

} // namespace tessarine::level
