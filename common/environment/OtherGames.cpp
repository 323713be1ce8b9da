#include "common/environment/OtherGames.h"

#include "common/files/qt/Places.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/xml/BaseLocation.h"

#include <QDir>

#include <algorithm>

namespace tessarine {
namespace {

/// But for the copies that the Viewer plays.
QStringList projectsIn(const QDir& folder) {
    QStringList names = storedNames(folder.path(), "*.ridova");
    names.removeAll("project.ridova");
    return names;
}

/// Whether a project in a folder names the folder of art, or the file of texts, at `path`.
bool isNamedIn(const QDir& folder, const QString& path) {
    const auto place = realPlaceOf(path);
    return std::ranges::any_of(projectsIn(folder), [&](const QString& project) {
        const Result<BaseLocation> art = findBase(folder.filePath(project), Base::Resources);
        const Result<BaseLocation> texts = findBase(folder.filePath(project), Base::Texts);
        return (art && realPlaceOf(art->folder) == place) ||
               (texts && realPlaceOf(texts->folder + '/' + texts->baseName + ".xml") == place);
    });
}

/// Whether one does that beside the game's folder or directly in it, where copies are saved.
bool isNamedByCopy(const QDir& game, const QString& path) {
    for (const QDir& parent : {QDir(QFileInfo(game.absolutePath()).absolutePath()), game}) {
        for (const QString& name : parent.entryList(QDir::Dirs | QDir::Hidden | QDir::NoDotAndDotDot)) {
            if (const QDir folder(parent.filePath(name)); folder != game && isNamedIn(folder, path))
                return true;
        }
    }
    return false;
}

} // namespace

bool mayServeOtherGames(const QString& gameFolder, const QString& path) {
    const QDir game(gameFolder);
    if (!isWithinFolder(gameFolder, path) || projectsIn(game).size() > 1 || isNamedByCopy(game, path))
        return true;
    for (QDir folder(path); folder != game; folder = QDir(QFileInfo(folder.absolutePath()).absolutePath())) {
        if (!projectsIn(folder).isEmpty())
            return true;
        if (folder.isRoot())
            break;
    }
    return false;
}

} // namespace tessarine
