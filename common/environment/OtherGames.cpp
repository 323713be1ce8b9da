#include "common/environment/OtherGames.h"

#include "common/files/qt/QtFiles.h"

#include <QDir>

namespace tessarine {
namespace {

/// But for the copies that the Viewer plays.
int countProjects(const QDir& folder) {
    QStringList names = storedNames(folder.path(), "*.ridova");
    names.removeAll("project.ridova");
    return names.size();
}

} // namespace

bool mayServeOtherGames(const QString& gameFolder, const QString& path) {
    const QDir game(gameFolder);
    if (!isWithinFolder(gameFolder, path) || countProjects(game) > 1)
        return true;
    for (QDir folder(path); folder != game; folder = QDir(QFileInfo(folder.absolutePath()).absolutePath())) {
        if (countProjects(folder) > 0)
            return true;
        if (folder.isRoot())
            break;
    }
    return false;
}

} // namespace tessarine
