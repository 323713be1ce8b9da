#include "assetcomposer/base/UnlistedFiles.h"

#include "assetcomposer/base/FilesInUse.h"
#include "assetcomposer/base/TProject.h"
#include "assetcomposer/base/TRootBase.h"
#include "common/files/Entries.h"
#include "common/files/LinkGuard.h"
#include "common/files/ResolvedPath.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"

#include <QDir>

namespace tessarine::assets {

namespace {

/// What no resource uses, and yet somebody would miss: base files with their backups, what a save that was cut short
/// has taken away, and the history of a checkout.
bool isPrecious(const QString& name) {
    return name.endsWith(kReplacedEnding) || name.endsWith(".vova") || name.endsWith(".vova.bak") ||
           isVersionControl(name);
}

/// Links are entries like files: what they point to is never entered.
QStringList visit(const QString& directory, FilesInUse& listed, const QSet<QString>& removed) {
    QStringList files;
    const auto filter = QDir::AllEntries | QDir::NoDotAndDotDot | QDir::Hidden | QDir::System;
    for (const QFileInfo& entry : QDir(directory).entryInfoList(filter)) {
        if (isPrecious(entry.fileName()))
            continue;
        if (entry.isDir()) {
            if (entryKind(toPath(entry.filePath())) == EntryKind::Folder)
                files += visit(entry.filePath(), listed, removed);
        } else if (!listed.contains(entry.filePath())) {
            files << entry.filePath();
            if (removed.contains(entry.filePath()))
                removeFile(entry.filePath());
        }
    }
    // Only an empty one goes.
    if (const Result<HeldFolder> held = HeldFolder::of("remove", toPath(directory)); held && !removed.isEmpty())
        QDir().rmdir(fromPath(held->entry()));
    return files;
}

} // namespace

QStringList visitUnlistedFiles(const TRootBase& base, const QStringList& removed) {
    // There, nothing is the base's.
    if (isLedOutside(toPath(base.directory())))
        return {};
    // A colleague's system may take names that differ only in case for one, and list either.
    FilesInUse listed(base.project(), Qt::CaseInsensitive);
    QSet<QString> doomed;
    for (const QString& file : removed)
        doomed << base.directory() + '/' + file;
    QStringList files = visit(base.directory(), listed, doomed);
    for (QString& file : files)
        file = QDir(base.directory()).relativeFilePath(file);
    return files;
}

} // namespace tessarine::assets
