/*
 * Decides whether files may be moved, removed or taken along by where they really lie, not by how
 * their paths are spelled. The free functions compare resolved paths directly. FilesInUse collects
 * the places of all owned files when it is made, and contains() brings the path in question to the
 * same form. Directories are looked up once and then remembered, so later changes on the disk need
 * a new object.
 */
#include "assetcomposer/base/FilesInUse.h"

#include "assetcomposer/base/TProject.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/UserTexts.h"
#include "common/files/Entries.h"
#include "common/files/qt/FilesWithin.h"
#include "common/files/qt/QtFiles.h"

#include <QDirIterator>

#include <algorithm>

namespace tessarine::assets {

// Two names with nothing behind them are not the same file, even when they are equal. A failing
// comparison counts as false, too.
bool isSameFile(const QString& one, const QString& other) {
    const std::filesystem::path paths[] = {toPath(one), toPath(other)};
    std::error_code error;
    // The standard library would also look at what may only count as missing.
    return std::ranges::all_of(paths, [](const auto& path) { return exists(statusAt(path)); }) &&
           std::filesystem::equivalent(paths[0], paths[1], error);
}

bool isOwnDirectory(const TTreeItem& item, const QString& directory) {
    const QString base = item.rootBase().directory();
    // Only the base's own path is resolved here, so a project that is itself reached through a
    // link still passes. With the base in /p/main, where "ui" is a link to /art, /p/main/ui is
    // expected but /art is found, and the answer is false.
    const QString expected = fromPath(resolvedPath(toPath(base))) + '/' + QDir(base).relativeFilePath(directory);
    return comparablePath(resolvedPath(toPath(directory))) == comparablePath(toPath(QDir::cleanPath(expected)));
}

bool isOwnedByBase(const TTreeItem& item, const QString& path) {
    return isInsideBase(item, path) && isOwnDirectory(item, QFileInfo(path).path());
}

bool isFreeForMove(const QString& from, const QString& to) {
    const EntryKind kind = entryKind(toPath(to));
    if (kind != EntryKind::Folder)
        return kind == EntryKind::None || isSameFile(from, to);
    // Each file in the folder must be the same as its counterpart: /b/new/a.png is compared with
    // /b/old/a.png. A folder without files passes.
    return std::ranges::all_of(filesWithin(to, QDir::Files | QDir::Hidden | QDir::System),
                               [&](const QString& file) { return isSameFile(from + file.mid(to.size()), file); });
}

bool mayTakeAlong(const TTreeItem& item, const QString& file, const QStringList& named) {
    constexpr int kMostShown = 10;
    QStringList others;
    for (const QString& path : named) {
        if (!isWithinFolder(QFileInfo(file).path(), path))
            others << fromPath(resolvedPath(toPath(path)));
    }
    others.removeDuplicates();
    if (others.isEmpty())
        return true;
    // The count is taken while the list is still whole: of 13 files, 10 are shown, followed by
    // "and 3 more".
    if (others.size() > kMostShown)
        others = others.mid(0, kMostShown) << QObject::tr("and %1 more").arg(others.size() - kMostShown);
    const QString question = QObject::tr("%1\nuses files from other folders:\n%2\nAdd them to the project, too?")
                                 .arg(file, others.join('\n'));
    return item.context().prompts.confirm(kAddingFilesTitle, question, Answer::No);
}

FilesInUse::FilesInUse(const TProject& project, Qt::CaseSensitivity sensitivity) : m_sensitivity(sensitivity) {
    for (const TRootBase* base : project.bases()) {
        for (const QString& file : base->ownedFiles()) {
            const QString path = QDir::cleanPath(project.folder() + '/' + file);
            m_files << placeOf(path);
            // placeOf resolves the folder but not the last name. A file that is itself a link is
            // therefore noted twice, by its own place and by its target.
            if (directoryOf(path).links.contains(QFileInfo(path).fileName()))
                m_files << plain(fromPath(resolvedPath(toPath(path))));
        }
    }
}

/// Looked at only once, since it may lie on a slow disk.
const FilesInUse::Directory& FilesInUse::directoryOf(const QString& path) {
    const QString directory = QFileInfo(path).path();
    const auto known = m_directories.constFind(directory);
    if (known != m_directories.constEnd())
        return *known;
    Directory found{plain(fromPath(resolvedPath(toPath(directory)))), {}};
    for (QDirIterator entry(directory, QDir::AllEntries | QDir::Hidden | QDir::System); entry.hasNext();) {
        entry.next();
        if (entry.fileInfo().isSymLink())
            found.links << entry.fileName();
    }
    // The reference points into the map and may not outlast the next insertion, so callers use it
    // at once.
    return *m_directories.insert(directory, found);
}

QString FilesInUse::plain(const QString& path) const {
    return m_sensitivity == Qt::CaseSensitive ? path : path.toLower();
}

QString FilesInUse::placeOf(const QString& path) {
    return directoryOf(path).place + '/' + plain(QFileInfo(path).fileName());
}

} // namespace tessarine::assets
