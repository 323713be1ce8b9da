/*
 * Lists a folder and calls itself for each real subfolder; a link to a folder is neither entered
 * nor listed.
 */
#include "common/files/qt/FilesWithin.h"

#include "common/files/Entries.h"
#include "common/files/qt/QtFiles.h"

namespace tessarine {

QStringList filesWithin(const QString& folder, QDir::Filters filters) {
    QStringList files;
    // `AllDirs` keeps subfolders in the list whatever `filters` asks for.
    for (const QFileInfo& entry : QDir(folder).entryInfoList(filters | QDir::AllDirs | QDir::NoDotAndDotDot)) {
        if (!entry.isDir())
            files << entry.filePath();
        else if (entryKind(toPath(entry.filePath())) == EntryKind::Folder)
            files += filesWithin(entry.filePath(), filters);
    }
    return files;
}

} // namespace tessarine
