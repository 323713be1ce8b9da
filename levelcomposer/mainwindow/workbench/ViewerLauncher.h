#pragma once

#include "common/environment/ProcessStarter.h"
#include "common/ui/SingleInstanceProcess.h"
#include "levelcomposer/mainwindow/workbench/ProjectSession.h"
#include "levelcomposer/mainwindow/workbench/ProjectUpdater.h"

namespace tessarine::level {

/// The script through which the Viewer can be started, for users who want to change how that is done.
[[nodiscard]] QString viewerScriptPath();

/// Plays the current screen in the Viewer.
class ViewerLauncher : public QObject {
    Q_OBJECT

public:
    enum class Start { Plain, WithOptions, ThroughScript };

    /// All of these outlive the launcher.
    ViewerLauncher(Project& project, ProjectSession& session, ProjectUpdater& updater, ProjectLink& link,
                   SessionQuestions& questions, ProcessStarter& starter);

    void runViewer(Start start = Start::Plain);
    void saveAndRunViewer();
    /// Removes what the game has saved in test runs, after a question.
    void deleteTempData();

signals:
    void viewerLaunched();
    void statusMessage(const QString& text);

private:
    [[nodiscard]] bool checkScreenSelected() const;
    [[nodiscard]] bool checkNothingEdited();
    [[nodiscard]] bool prepareSharedProject();
    [[nodiscard]] bool takeInWorkElsewhere();
    [[nodiscard]] QStringList arguments(const ViewerStart& start, const ViewerStartOptions& options) const;
    [[nodiscard]] bool startThroughScript(ProcessCall call);
    void closeGameOfOtherProject();
    void closeGame();

    Project& m_project;
    ProjectDataManager& m_storage;
    ProjectSession& m_session;
    ProjectUpdater& m_updater;
    ProjectLink& m_link;
    SessionQuestions& m_questions;
    ProcessStarter& m_starter;
    SingleInstanceProcess m_viewerProcess;
};

} // namespace tessarine::level
