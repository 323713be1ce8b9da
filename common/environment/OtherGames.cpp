#include "common/environment/OtherGames.h"

#include "common/files/qt/Places.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/xml/BaseLocation.h"

#include <QDir>

namespace tessarine {
namespace {

/// But for the copies that the Viewer plays.
QStringList projectsIn(const QDir& folder) {
    QStringList names = storedNames(folder.path(), "*.ridova");
    names.removeAll("project.ridova");
    return names;
}

/// Whether a project in a folder beside the game's names the folder of art, or the file of texts, at `path`.
bool isNamedBeside(const QDir& game, const QString& path) {
    const QDir parent(QFileInfo(game.absolutePath()).absolutePath());
    const auto place = realPlaceOf(path);
    for (const QString& name : parent.entryList(QDir::Dirs | QDir::Hidden | QDir::NoDotAndDotDot)) {
        const QDir folder(parent.filePath(name));
        if (folder == game)
            continue;
        for (const QString& project : projectsIn(folder)) {
            const Result<BaseLocation> art = findBase(folder.filePath(project), Base::Resources);
            const Result<BaseLocation> texts = findBase(folder.filePath(project), Base::Texts);
            if ((art && realPlaceOf(art->folder) == place) ||
                (texts && realPlaceOf(texts->folder + '/' + texts->baseName + ".xml") == place))
                return true;
        }
    }
    return false;
}

} // namespace

bool mayServeOtherGames(const QString& gameFolder, const QString& path) {
    const QDir game(gameFolder);
    if (!isWithinFolder(gameFolder, path) || projectsIn(game).size() > 1 || isNamedBeside(game, path))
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
