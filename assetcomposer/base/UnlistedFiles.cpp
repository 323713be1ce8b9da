#include "assetcomposer/base/UnlistedFiles.h"

#include "assetcomposer/base/TProject.h"
#include "assetcomposer/base/TRootBase.h"

#include <QDir>
#include <QSet>

namespace tessarine::assets {

namespace {

/// What no resource uses, and yet somebody would miss: base files with their backups, and the history of a checkout.
bool isPrecious(const QString& name) {
    return name.endsWith(".vova") || name.endsWith(".vova.bak") || name == ".svn" || name == ".git" || name == ".hg";
}

/// Links are entries like files: what they point to is never entered.
QStringList visit(const QString& directory, const QSet<QString>& listed, Unlisted action) {
    QStringList files;
    const auto filter = QDir::AllEntries | QDir::NoDotAndDotDot | QDir::Hidden | QDir::System;
    for (const QFileInfo& entry : QDir(directory).entryInfoList(filter)) {
        if (isPrecious(entry.fileName()))
            continue;
        if (entry.isDir()) {
            if (!entry.isSymLink())
                files += visit(entry.filePath(), listed, action);
        } else if (!listed.contains(QDir::cleanPath(entry.filePath()))) {
            files << entry.filePath();
            if (action == Unlisted::Remove)
                QFile::remove(entry.filePath());
        }
    }
    if (action == Unlisted::Remove)
        QDir().rmdir(directory);
    return files;
}

} // namespace

QStringList visitUnlistedFiles(const TRootBase& base, Unlisted action) {
    QSet<QString> listed;
    for (const QString& file : base.ownedFiles())
        listed << QDir::cleanPath(base.project().folder() + '/' + file);
    QStringList files = visit(base.directory(), listed, action);
    for (QString& file : files)
        file = QDir(base.directory()).relativeFilePath(file);
    return files;
}

} // namespace tessarine::assets
