#pragma once

#include "levelcomposer/mainwindow/workbench/ProjectSession.h"

#include <QTimer>

#include <optional>

namespace tessarine::level {

/// The seconds until a refresh that had to wait is tried again; nothing once they are down to the minimum.
[[nodiscard]] std::optional<int> retryInterval(int seconds, int minimum);

/// Takes in the other users' changes to a shared project, on request and from time to time.
class ProjectUpdater : public QObject {
    Q_OBJECT

public:
    /// Both outlive the updater.
    ProjectUpdater(Project& project, ProjectSession& session);

    /// Puts the refresh off while the user is editing.
    void updateProject();
    void updateProjectWithoutTimer();
    /// Runs the timer, with its full interval, exactly while a shared project is open.
    void restart();

signals:
    /// The refresh has been put off for as long as it should be.
    void overdue();

private:
    void refresh();
    void postpone();

    Project& m_project;
    ProjectSession& m_session;
    const EditorOptions& m_options;
    QTimer m_timer;
};

} // namespace tessarine::level
