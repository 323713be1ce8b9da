/*
 * Finds the folders of the installation and decides whether stored paths still fit it. The setters
 * and `findViewerDir` fill one shared object, which the getters read, so they have to run before a
 * getter's answer is used. The other functions keep nothing and ask the disk at each call, since
 * folders can go or be closed to the user.
 */
#include "common/environment/Folders.h"

#include "common/files/Entries.h"
#include "common/files/qt/QtFiles.h"

#include <QDir>
#include <QFileInfo>
#include <QStandardPaths>
#include <QStringList>

namespace tessarine {

namespace {

struct InstallationFolders {
    QString system = "system/";
    QString tools = "tools/";
    QString viewer;
};

InstallationFolders& folders() {
    static InstallationFolders instance;
    return instance;
}

// The first candidate that is a folder wins: the custom path, then the one in the program's
// folder, then the one beside it. When none is, an absolute path from an earlier call stays.
void findFolder(QString& folder, const QString& name, const QString& customPath, const QString& programDir) {
    QStringList candidates{programDir + '/' + name, programDir + "/../" + name};
    if (!customPath.isEmpty())
        candidates.prepend(customPath);
    for (const QString& candidate : candidates) {
        if (QFileInfo(candidate).isDir()) {
            folder = candidate + '/';
            return;
        }
    }
    // Left relative, it could name a folder of the project that the program was started in.
    if (QDir::isRelativePath(folder))
        folder = programDir + '/' + name + '/';
}

} // namespace

QString systemDir() {
    return folders().system;
}

QString toolsDir() {
    return folders().tools;
}

QString viewerDir() {
    return folders().viewer;
}

QString folderToWriteIn(const QString& folder) {
    if (mayAddFiles(toPath(folder)))
        return folder.endsWith('/') ? folder : folder + '/';
    const QString own =
        QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation) + '/' + kOrganisationName + '/';
    QDir().mkpath(own);
    return own;
}

QString optionsFolder(const QString& chosen) {
    return QFileInfo(chosen).isDir() ? chosen : programFolder();
}

QString pathOfThisInstallation(const QString& stored, const QString& usual) {
    const QString installation = programFolder();
    if (!usual.startsWith(installation)) {
        // An administrator may have opened this one folder to the user.
        const bool isClosed =
            stored.startsWith(installation) && !mayAddFiles(toPath(installation)) && !mayAddFiles(toPath(stored));
        return isClosed ? usual : stored;
    }
    // From here on `usual` lies in this installation. With "/opt/new" as the program's folder and
    // "/opt/new/a.ini" as `usual`, `below` is "/a.ini". A stored "/opt/old/a.ini" then leaves
    // "/opt/old/", and `usual` is returned if that folder is gone or holds "system/User.sets", the
    // sign of an installation.
    const QString below = usual.mid(installation.size());
    if (!stored.endsWith(below))
        return stored;
    // With its "/", since it may be the root.
    const QString other = stored.chopped(below.size()) + '/';
    return !QFileInfo::exists(other) || QFileInfo::exists(other + "system/User.sets") ? usual : stored;
}

void setSystemDir(const QString& customPath, const QString& programDir) {
    findFolder(folders().system, "system", customPath, programDir);
}

void setToolsDir(const QString& customPath, const QString& programDir) {
    findFolder(folders().tools, "tools", customPath, programDir);
}

bool findViewerDir(const QString& customPath, const QString& buildSuffix, const QString& programDir) {
    QStringList candidates{programDir + '/', programDir + "/../Viewer" + buildSuffix + "/last/",
                           programDir + "/../Viewer/last/", programDir + "/../"};
    if (!customPath.isEmpty())
        candidates.prepend(customPath + '/');
    for (const QString& candidate : candidates) {
        // The program file itself has to be there, since the program's own folder exists anyway
        // and would win each time.
        if (QFileInfo(candidate + programFileName(Program::Viewer)).isFile()) {
            folders().viewer = candidate;
            return true;
        }
    }
    return false;
}

} // namespace tessarine
