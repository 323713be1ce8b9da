/*
 * Writes, copies, moves and removes files of a resource base, taking care that files which the
 * last saved state may need stay until the next save. New content passes through prepareTarget,
 * which refuses targets outside the base and makes their folder. Moves preferably give a file a
 * second name and hand the old one to removeOnceSaved; where that fails they fall back to a real
 * move. Completed moves are announced to the root base with noteMove. Only some of the functions
 * tell the user about a failure, through reportError; the others just return it.
 */
#include "assetcomposer/base/BaseFiles.h"

#include "assetcomposer/base/FilesInUse.h"
#include "assetcomposer/base/TResourcesDir.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/UserTexts.h"
#include "assetcomposer/base/resources/TBaseResource.h"
#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "common/files/qt/SameContent.h"

#include <QDir>
#include <QDirIterator>
#include <QFileInfo>

#include <algorithm>

namespace tessarine::assets {

namespace {

// Hidden and system entries count too, or a folder could pass for empty or be moved without them.
constexpr auto kAllEntries = QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot;

/// Whether both names lead to the same entry of the disk.
bool differOnlyInCase(const TTreeItem& item, const QString& one, const QString& other) {
    // On a disk that ignores case, "Icon.png" and "icon.png" give true, and so do two identical
    // names.
    return one.compare(other, Qt::CaseInsensitive) == 0 && !item.rootBase().isOnCaseSensitiveDisk();
}

bool isLink(const QString& path) {
    return entryKind(toPath(path)) == EntryKind::Link;
}

/// Has the file at both places until the base is saved, so that it is found in either if the program is ended before.
bool linkUntilSaved(const TTreeItem& item, const QString& from, const QString& to) {
    // Both names are one entry here, so removing the old one later would remove the file. The
    // caller renames it instead.
    if (differOnlyInCase(item, from, to))
        return false;
    // A link would lead somewhere else from there.
    if (!(isLink(from) ? copyFile(from, to).ok() : isSameFile(from, to) || linkFile(from, to)))
        return false;
    // Listed for removal only now that the file is known to be at the new place as well.
    removeOnceSaved(item, from);
    return true;
}

Status prepareTarget(const TTreeItem& item, const QString& target) {
    if (!isInsideBase(item, target))
        return failure(QString("%1 lies outside the resource base").arg(target));
    // Noted before the replacement is attempted, and therefore also if it then fails.
    if (QFileInfo::exists(target))
        item.rootBase().note(Change::Files);
    return makeBaseFolder(item, QFileInfo(target).path());
}

/// A new file still has its source to come from, so only one that replaces another waits for the disk.
Durability durabilityOf(const QString& target) {
    return QFileInfo::exists(target) ? Durability::Precious : Durability::Derived;
}

bool carryOut(const TTreeItem& item, const FileMove& move) {
    if (!isInsideBase(item, move.from) || !prepareTarget(item, move.to))
        return false;
    if (move.keepSource)
        return isSameFile(move.from, move.to) || copyFile(move.from, move.to);
    return linkUntilSaved(item, move.from, move.to) || moveFile(move.from, move.to);
}

} // namespace

bool isInsideBase(const TTreeItem& item, const QString& path) {
    // The added slash keeps "/base2/a" from passing as part of "/base", and cleanPath resolves
    // "..", so "/base/../a" is outside. The base's own folder does not count as inside.
    return QDir::cleanPath(path).startsWith(QDir::cleanPath(item.rootBase().directory()) + '/') &&
           !isLedOutside(toPath(path));
}

Status makeBaseFolder(const TTreeItem& item, const QString& directory) {
    const TRootBase& base = item.rootBase();
    // If the base is out of reach, making the folder could build an empty tree in its place.
    return base.isWithinReach() ? makeFolder(directory) : failure("File not found!\n" + base.baseFilePath());
}

Status writeIntoBase(const TTreeItem& item, const QString& target, const QByteArray& bytes) {
    const Status prepared = prepareTarget(item, target);
    return prepared ? writeFile(target, bytes, durabilityOf(target)) : prepared;
}

Status copyIntoBase(const TTreeItem& item, const QString& source, const QString& target, IfExists ifExists) {
    const Status prepared = prepareTarget(item, target);
    return prepared ? copyFile(source, target, ifExists, durabilityOf(target)) : prepared;
}

bool copyOrReport(const TTreeItem& item, const QString& source, const QString& target, IfExists ifExists) {
    const Status copied = copyIntoBase(item, source, target, ifExists);
    if (!copied)
        reportNotCopied(item, source, target, reasonOf(copied));
    return copied.ok();
}

void reportNotCopied(const TTreeItem& item, const QString& source, const QString& target, const QString& reason) {
    reportError(item, QString("File not copied!\nFile: %1\nMust be copied as: %2").arg(source, target), reason);
}

bool isStorableName(const QString& name) {
    constexpr char16_t kFirstNonCharacter = 0xFFFE;
    // A tab is refused and a space is not; U+FFFE and U+FFFF are refused as well. An empty name
    // passes, so callers have to test for that themselves.
    return std::ranges::none_of(name, [](QChar c) { return c < QChar::Space || c.unicode() >= kFirstNonCharacter; });
}

bool checkFileIsFree(const TTreeItem& item, const QString& fileName) {
    const TResourcesDir& folder = *item.enclosingFolder();
    const QString path = folder.directory() + '/' + fileName;
    // A file that a resource names but that is missing from the disk blocks nobody.
    const TBaseResource* user = QFileInfo::exists(path) ? folder.userOfFile(fileName, &item) : nullptr;
    if (user)
        reportError(item,
                    QString("File: %1\nis used by the resource %2 and was not replaced.").arg(path, user->name()));
    return !user;
}

bool isStray(const TResourcesDir& folder, const QString& fileName) {
    const QString path = folder.directory() + '/' + fileName;
    // A file that only waits for its removal is no stray and may be replaced without asking.
    return QFileInfo::exists(path) && !folder.userOfFile(fileName) && !folder.rootBase().isRemovedLater(path);
}

bool mayStore(const TTreeItem& item, const SourceFile& file) {
    const TResourcesDir& folder = *item.enclosingFolder();
    const QString path = folder.directory() + '/' + file.name;
    // The tests run from silent to intrusive: the user is asked only about a stray file whose
    // content differs from the new one.
    return checkFileIsFree(item, file.name) &&
           (file.mayReplace || !isStray(folder, file.name) || haveSameContent(file.path, path) ||
            askToReplace(item.context().prompts, path) == Answer::Yes);
}

// Either all files that exist are moved, or the moves made so far are undone and the result is
// false. A missing source is reported but stops nothing: if B of A, B and C is missing, A and C
// are still moved and the result is true. If B exists but cannot be moved, A goes back and C is
// not tried.
bool moveFiles(const TTreeItem& item, const std::vector<FileMove>& moves) {
    item.rootBase().note(Change::Files);
    std::vector<FileMove> done;
    // Holds only the moves whose target was not there yet. Undoing another one would remove a file
    // that this move did not put there.
    std::vector<FileMove> undoable;
    for (FileMove move : moves) {
        // A file that the base does not own is copied and stays where it is.
        move.keepSource |= !isOwnedByBase(item, move.from);
        // An earlier move has left the file there, too.
        const bool isThere = isSameFile(move.from, move.to) && !differOnlyInCase(item, move.from, move.to);
        if (carryOut(item, move)) {
            done.push_back(move);
            if (!isThere)
                undoable.push_back(move);
            continue;
        }
        // While the base is out of reach every file seems to be missing, so that counts as a real
        // failure.
        const bool missing = !QFileInfo::exists(move.from) && item.rootBase().isWithinReach();
        if (!missing) {
            for (const FileMove& earlier : undoable)
                undoMove(earlier);
        }
        reportError(item, QString("File not moved!\nFile: %1\nMust be moved to: %2").arg(move.from, move.to));
        if (!missing)
            return false;
    }
    // Announced only after the loop, so that a call that was undone announces nothing.
    for (const FileMove& move : done)
        item.rootBase().noteMove(move);
    return true;
}

bool moveDirectory(const TTreeItem& item, const QString& from, const QString& to) {
    if (!isOwnedByBase(item, from))
        return !QFileInfo::exists(to) && copyFolder(from, to).ok();
    const bool onlyInCase = differOnlyInCase(item, from, to);
    // When only the case changes, the target that exists is the source itself.
    const bool isTaken = !onlyInCase && QFileInfo::exists(to);
    // What was moved away stays there until the base is saved, and may come back before.
    for (QDirIterator left(to, kAllEntries, QDirIterator::Subdirectories); isTaken && left.hasNext();) {
        const QString path = left.next();
        // A link to a folder is treated like a file: it must be due for removal, or the target is
        // really in use.
        const bool isFolder = left.fileInfo().isDir() && !left.fileInfo().isSymLink();
        if (!isFolder && !item.rootBase().isRemovedLater(path))
            return false;
    }

    std::vector<FileMove> moves;
    QStringList links;
    const auto link = [&](const QFileInfo& entry) {
        // With from "/b/old" and to "/b/new", "/b/old/x/a.png" becomes "/b/new/x/a.png".
        const QString target = to + entry.filePath().mid(from.size());
        if (entryKind(toPath(entry.filePath())) == EntryKind::Folder)
            return makeFolder(target).ok();
        moves.push_back({entry.filePath(), target});
        // Not added to links, so that giving up does not remove a file that was there before.
        if (isSameFile(entry.filePath(), target))
            return true;
        const bool done = makeFolder(QFileInfo(target).path()) && linkFile(entry.filePath(), target);
        if (done)
            links << target;
        return done;
    };
    // Windows renames no folder that somebody still looks through.
    bool linked = !onlyInCase && !isLink(from) && makeFolder(to);
    for (QDirIterator entries(from, kAllEntries, QDirIterator::Subdirectories); linked && entries.hasNext();) {
        entries.next();
        linked = link(entries.fileInfo());
    }
    // One file that cannot be linked is enough to give up linking: the new links are removed and
    // the folder is moved as a whole, which leaves a single move to announce.
    if (!linked) {
        std::ranges::for_each(std::as_const(links), &removeFile);
        // With a mere change of case this would be the source folder, and a taken one existed
        // before the call.
        if (!onlyInCase && !isTaken)
            (void)removeFolder(to);
        moves = {{from, to}};
        if (!moveFile(from, to))
            return false;
    }
    for (const FileMove& move : moves) {
        // After a real move nothing is left at the old place to remove.
        if (linked)
            removeOnceSaved(item, move.from);
        item.rootBase().noteMove(move);
    }
    removeDirectoryIfEmpty(item, from);
    return true;
}

// Removes the target if the source still has the same file or content, and otherwise moves it
// back, making the source's folder again if needed. A copy that no longer matches is left alone.
void undoMove(const FileMove& move) {
    // A copy that has been changed or replaced since is no copy any more.
    if (isSameFile(move.from, move.to) || (move.keepSource && haveSameContent(move.from, move.to)))
        removeFile(move.to);
    else if (!move.keepSource && makeFolder(QFileInfo(move.from).path()))
        moveFile(move.to, move.from);
}

void removeFromBase(const TTreeItem& item, const QString& path) {
    if (!isOwnedByBase(item, path))
        return;
    // Deletes at once, unlike removeOnceSaved. If the file resists, for instance because a program
    // has it open, it is listed for later; if it is already gone, nothing happens.
    if (removeFile(path))
        item.rootBase().note(Change::Files);
    else if (QFileInfo::exists(path))
        item.rootBase().removeLater(path);
}

void removeOnceSaved(const TTreeItem& item, const QString& path) {
    if (!isOwnedByBase(item, path) || !QFileInfo::exists(path))
        return;
    item.rootBase().note(Change::Files);
    item.rootBase().removeLater(path);
}

void removeDirectoryOnceSaved(const TTreeItem& item, const QString& directory) {
    // Going through the link would list the files of the folder it leads to, so only the link
    // itself is removed.
    if (isLink(directory))
        return removeOnceSaved(item, directory);
    for (QDirIterator entry(directory, kAllEntries, QDirIterator::Subdirectories); entry.hasNext();) {
        const QString path = entry.next();
        // The base opens none that leads out of it, and keeps nothing there.
        if (entry.fileInfo().isSymLink() && !isInsideBase(item, path))
            removeFile(path);
        else if (entry.fileInfo().isSymLink() || !entry.fileInfo().isDir())
            removeOnceSaved(item, path);
    }
    // The files listed above are still on the disk, so a folder that holds some stays for now.
    removeDirectoryIfEmpty(item, directory);
}

void removeDirectoryIfEmpty(const TTreeItem& item, const QString& directory) {
    if (!isInsideBase(item, directory))
        return;
    (void)removeEmptyFolders(directory);
    // Still there, for example because of files that wait for the save, so the base gets it to
    // remove once it is empty.
    if (QFileInfo::exists(directory))
        item.rootBase().removeEmptiedLater(directory);
}

void reportError(const TTreeItem& item, const QString& text, const QString& details) {
    // Shown at once, or collected for later while the context has a list of refusals.
    item.context().tellRefusal({.severity = Severity::Critical, .title = "Error", .text = text, .details = details});
}

} // namespace tessarine::assets
