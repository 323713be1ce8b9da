#include "common/files/qt/VanishedFolder.h"

#include "common/files/qt/QtFiles.h"

#include <QDir>
#include <QObject>

namespace tessarine {

Status checkNotVanished(const QString& projectFolder) {
    if (!QDir(projectFolder).isEmpty())
        return {};
    return failure(QObject::tr("Nothing is left in %1. Has its disk been disconnected?").arg(projectFolder));
}

} // namespace tessarine
