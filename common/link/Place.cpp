#include "common/link/Place.h"

#include "common/files/Entries.h"
#include "common/files/qt/QtFiles.h"

#include <QFileInfo>

namespace tessarine {

QString comparablePlace(const QString& place) {
    return QFileInfo::exists(place) ? fromPath(comparablePath(resolvedPath(toPath(place)))) : place.toLower();
}

} // namespace tessarine
