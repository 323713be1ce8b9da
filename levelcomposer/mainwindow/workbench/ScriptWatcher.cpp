/*
 * Watches the script folder and also the Lua files in it, since an edit inside a file need not
 * count as a change of the folder.
 */
#include "levelcomposer/mainwindow/workbench/ScriptWatcher.h"

#include <QDir>

namespace tessarine::level {

ScriptWatcher::ScriptWatcher() {
    connect(&m_watcher, &QFileSystemWatcher::fileChanged, this, &ScriptWatcher::scriptsChanged);
    connect(&m_watcher, &QFileSystemWatcher::directoryChanged, this, [this] {
        // Lists the folder anew, so that added scripts are watched too.
        watchScripts(m_projectFolder);
        emit scriptsChanged();
    });
}

void ScriptWatcher::watchScripts(const QString& projectFolder) {
    m_projectFolder = projectFolder;
    // Qt warns when asked to remove an empty list.
    if (const QStringList watched = m_watcher.files() + m_watcher.directories(); !watched.isEmpty())
        m_watcher.removePaths(watched);
    const QDir scripts(projectFolder + "/script");
    if (projectFolder.isEmpty() || !scripts.exists())
        return;
    m_watcher.addPath(scripts.absolutePath());
    for (const QString& name : scripts.entryList({"*.lua"}))
        m_watcher.addPath(scripts.absoluteFilePath(name));
}

} // namespace tessarine::level
