#pragma once

#include <QFileSystemWatcher>

namespace tessarine::level {

/// Tells when a Lua script of the project changes, comes or goes.
class ScriptWatcher : public QObject {
    Q_OBJECT

public:
    ScriptWatcher();

    /// Takes the place of the project watched before. An empty folder watches nothing.
    void watchScripts(const QString& projectFolder);

signals:
    void scriptsChanged();

private:
    QFileSystemWatcher m_watcher;
    QString m_projectFolder;
};

} // namespace tessarine::level
