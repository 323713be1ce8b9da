#pragma once

#include <QMenu>
#include <QSettings>

namespace tessarine::level {

/// The projects that were used last, newest first.
class RecentProjectsMenu : public QMenu {
    Q_OBJECT

public:
    /// The store outlives the menu.
    explicit RecentProjectsMenu(QSettings& store);

    void setRecentProject(const QString& path);

signals:
    void projectChosen(const QString& path);

private:
    void updateRecentProjectsActions(QStringList paths);

    QSettings& m_store;
};

} // namespace tessarine::level
