/*
 * Resolves a place that exists to its real path, and merely lowers the case of any other.
 */
#include "common/link/Place.h"

#include "common/files/qt/Places.h"
#include "common/files/qt/QtFiles.h"

#include <QFileInfo>

namespace tessarine {

QString comparablePlace(const QString& place) {
    return QFileInfo::exists(place) ? fromPath(realPlaceOf(place)) : place.toLower();
}

} // namespace tessarine
