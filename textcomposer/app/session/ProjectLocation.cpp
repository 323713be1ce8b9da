/*
 * Pairs a texts file with its project, starting from either one. A project file leads to its texts
 * through the base that it names. A texts file leads to its project by a search up the folders,
 * which accepts a project only when that one leads back to the same texts.
 */
#include "textcomposer/app/session/ProjectLocation.h"

#include "common/files/LockHolder.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/xml/BaseLocation.h"

#include <QDir>

#include <algorithm>

namespace tessarine::texts {

namespace {

Result<QString> textsFileOf(const QFileInfo& project) {
    const Result<BaseLocation> base = findBase(project.filePath(), Base::Texts);
    if (!base)
        return base.failure();
    return QString(base->folder + '/' + base->baseName + ".xml");
}

/// Empty when the texts stand alone.
QString projectFileOf(const QFileInfo& texts) {
    QDir folder = texts.absoluteDir();
    // The folder of the texts is searched first and the root last: for /a/b/t.xml these are /a/b,
    // /a and /. A project whose texts cannot be determined is passed over, and the search goes on.
    do {
        for (const QString& name : storedNames(folder.path(), "*.ridova")) {
            const QFileInfo project(folder, name);
            if (const Result<QString> named = textsFileOf(project); named && QFileInfo(*named) == texts)
                return project.filePath();
        }
    } while (!folder.isRoot() && folder.cdUp());
    return {};
}

} // namespace

bool ProjectLocation::isBeingExported() const {
    // Both places are checked because a project may name texts that lie outside its own folder.
    return std::ranges::any_of(QStringList{folder, QFileInfo(textsFile).path()},
                               [](const QString& place) { return isLockHeld(toPath(place + "/export.lock")); });
}

Result<ProjectLocation> locateProject(const QString& path) {
    const QFileInfo file(QDir::cleanPath(QFileInfo(path).absoluteFilePath()));
    if (file.suffix() != "ridova") {
        const QString project = projectFileOf(file);
        return ProjectLocation{file.filePath(), project,
                               QFileInfo(project.isEmpty() ? file.filePath() : project).path()};
    }
    const Result<QString> texts = textsFileOf(file);
    if (!texts)
        return texts.failure();
    return ProjectLocation{*texts, file.filePath(), file.path(), file.completeBaseName()};
}

QString projectResourceFolder(const QString& textsFile) {
    const QString project = textsFile.isEmpty() ? textsFile : projectFileOf(QFileInfo(textsFile));
    const Result<BaseLocation> base = findBase(project, Base::Resources);
    return base && !base->baseName.isEmpty() ? base->folder : QString();
}

} // namespace tessarine::texts
