/*
 * Compares places by their resolved paths, and converts between a place and the relative path
 * stored for it. `fileAt` reads back what `storedPath` gives. Both consider the folder as it is
 * named and as it really lies, since ".." may lead to different places from the two.
 */
#include "common/files/qt/Places.h"

#include "common/files/Entries.h"
#include "common/files/OtherComputers.h"
#include "common/files/qt/QtFiles.h"

#include <QDir>

namespace tessarine {

namespace fs = std::filesystem;

namespace {

QString pathFrom(const fs::path& folder, const QString& stored) {
    return QDir::cleanPath(QDir(fromPath(folder)).absoluteFilePath(stored));
}

} // namespace

fs::path realPlaceOf(const QString& path) {
    return comparablePath(resolvedPath(toPath(path)));
}

bool isSamePlace(const QString& path, const QString& other) {
    return realPlaceOf(path) == realPlaceOf(other);
}

QString storedPath(const QString& folder, const QString& place) {
    const QString named = QDir(folder).relativeFilePath(place);
    const fs::path real = resolvedPath(toPath(folder));
    // The way by name is kept only if it leads to `place` from the real folder too.
    if (QDir::isRelativePath(named) && isSamePlace(pathFrom(real, named), place))
        return named;
    const QString stored = QDir(fromPath(real)).relativeFilePath(fromPath(resolvedPath(toPath(place))));
    return QDir::isRelativePath(stored) ? stored : named;
}

// If "/link/maps" is really "/data/a/maps", "../pic.png" means "/link/pic.png" by name and
// "/data/a/pic.png" by the real path. The second wins if it is there and is another place than the
// first.
QString fileAt(const QString& folder, const QString& stored) {
    const QString named = pathFrom(toPath(folder), stored);
    if (!stored.startsWith(".."))
        return named;
    const QString real = pathFrom(resolvedPath(toPath(folder)), stored);
    const bool isThere = real != named && checkComputer(toPath(folder), toPath(real)) && exists(statusAt(toPath(real)));
    return isThere && !isSamePlace(real, named) ? real : named;
}

} // namespace tessarine
