/*
 * Keeps a shared project in step with the other users by refreshing it on a timer. Opening or
 * closing a project leads to restart, which starts or stops that timer; a tick while the
 * application is active leads to updateProject, which refreshes for an idle session and postpones
 * for a busy one. The timer's own interval is the only record of how far the waits have shrunk, so
 * restarting it at full length also resets them.
 */
#include "levelcomposer/mainwindow/workbench/ProjectUpdater.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"

#include <QGuiApplication>

#include <chrono>

namespace tessarine::level {

// Halves the wait but does not go under the minimum: with a minimum of 60, 600 seconds become 300,
// 150, 75 and 60, and then nothing.
std::optional<int> retryInterval(int seconds, int minimum) {
    return minimum < seconds ? std::optional(std::max(seconds / 2, minimum)) : std::nullopt;
}

ProjectUpdater::ProjectUpdater(Project& project, ProjectSession& session)
    : m_project(project), m_session(session), m_options(project.storage().context().settings.editor) {
    connect(&m_timer, &QTimer::timeout, this, [this] {
        // A failure is told, and its message would take what the user types in another program.
        if (QGuiApplication::applicationState() == Qt::ApplicationActive)
            updateProject();
    });
    connect(&session, &ProjectSession::projectOpened, this, &ProjectUpdater::restart);
    connect(&session, &ProjectSession::projectClosed, this, &ProjectUpdater::restart);
}

void ProjectUpdater::restart() {
    if (m_project.storage().isShared()) {
        // At least one second, since a zero interval would make the timer fire on each pass of the
        // event loop.
        m_timer.start(std::chrono::seconds(std::max(m_options.updateTimerInterval, 1)));
    } else if (m_timer.isActive()) {
        m_timer.stop();
        writeLog(kStepLogLevel, "Stop project update timer");
    }
}

void ProjectUpdater::updateProject() {
    writeLog(kStepLogLevel, "MainWindow::updateProject start");
    if (m_session.isIdle())
        refresh();
    else
        postpone();
    writeLog(kStepLogLevel, "MainWindow::updateProject end");
}

void ProjectUpdater::updateProjectWithoutTimer() {
    writeLog(kStepLogLevel, "MainWindow::updateProjectWithoutTimer start");
    refresh();
    writeLog(kStepLogLevel, "MainWindow::updateProjectWithoutTimer end");
}

void ProjectUpdater::postpone() {
    writeLog(kStepLogLevel, "can't update project. restart timer");
    const auto waited = std::chrono::duration_cast<std::chrono::seconds>(m_timer.intervalAsDuration());
    if (const auto seconds =
            retryInterval(static_cast<int>(waited.count()), std::max(m_options.updateTimerMinInterval, 1))) {
        m_timer.start(std::chrono::seconds(*seconds));
    } else {
        emit overdue();
        restart();
    }
}

void ProjectUpdater::refresh() {
    if (!m_project.storage().isShared() || m_project.isUpdating())
        return;
    // Makes a call that arrives during the refresh return at once.
    m_project.setUpdating(true);
    if (!m_session.takeInOthersWork() || !m_project.storage().tellApart())
        restart();
    m_project.setUpdating(false);
}

} // namespace tessarine::level
