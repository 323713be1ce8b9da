#include "common/files/qt/VanishedFolder.h"

#include "common/files/qt/QtFiles.h"

#include <QDirIterator>
#include <QObject>

namespace tessarine {

Status checkNotVanished(const QString& projectFolder) {
    // The lock of the save that asks is no part of the project. On Windows such a name alone hides nothing.
    for (QDirIterator entries(projectFolder, QDir::AllEntries | QDir::NoDotAndDotDot); entries.hasNext();) {
        entries.next();
        if (!entries.fileName().startsWith('.'))
            return {};
    }
    return failure(QObject::tr("Nothing is left in %1. Has its disk been disconnected?").arg(projectFolder));
}

} // namespace tessarine
