#pragma once

#include "common/environment/FileChooser.h"
#include "common/environment/Progress.h"
#include "levelcomposer/dialogs/project/SessionQuestions.h"
#include "levelcomposer/link/EditorDataTransfer.h"
#include "levelcomposer/mainwindow/workbench/ScriptWatcher.h"
#include "levelcomposer/mainwindow/workbench/WorkElsewhere.h"

#include <QTimer>

namespace tessarine::level {

/// The commands on the project as a whole: new, open, save, split and close, with the hub's registration and the
/// autosave. Each gives false when it did not do its work; the project that was open is then as it was.
class ProjectSession : public QObject {
    Q_OBJECT

public:
    /// From which log level on each condition of a save is logged.
    static constexpr int kSaveLogLevel = 6;
    /// How soon a request of the hub is taken up again when it has met an open dialog.
    static constexpr int kRetryMs = 200;
    /// How long a user has who must mend something before the project can be left.
    static constexpr int kMendingMs = 15000;

    /// All of these outlive the session.
    ProjectSession(Project& project, EditorDataTransfer& link, SessionQuestions& questions, FileChooser& files,
                   Progress& progress);

    bool newProject();
    /// Asks for the file.
    bool chooseAndOpenProject();
    bool openProject(const QString& path);
    /// Shows the same layout, and selects again what was selected.
    bool reopenProject();
    bool closeProject();
    /// Closes the project because the program is ending.
    bool closeForExit();

    /// Offers to save unsaved changes. True when they are saved, given up by the user, or there are none.
    [[nodiscard]] bool querySaveProject();
    /// The same for all that is still in no file, be it in another editor, before the game is exported.
    [[nodiscard]] bool querySaveForReaders() { return querySaveProject() && queryWorkElsewhere(); }
    /// Only for what is unsaved in other editors.
    [[nodiscard]] bool queryWorkElsewhere() {
        return m_link.isRegistered() ? m_workElsewhere.offerToSave() : m_workElsewhere.mayBeMissing();
    }
    /// Those that may have unsaved work, for when they cannot be asked; empty for none.
    [[nodiscard]] QString openEditors() const { return m_workElsewhere.openEditors(); }
    /// Asks for the save mode.
    bool saveProject();
    /// As one file; a shared project stays split.
    bool saveEntireProject();
    /// Saves unsaved changes, but not what is being typed.
    void autosaveEntireProject();
    /// The same as `saveEntireProject` for a command that is on offer all the time: tells the user when saving is not
    /// possible now.
    bool saveOrExplain();
    bool saveProjectAs();
    /// Splits the project and goes on with it in multi-user mode.
    bool saveSplitProject();
    /// Writes a change beyond the tree, such as an option, into a shared project, which has no Save command.
    bool saveIfShared();
    /// Adds or deletes layouts. In a shared project nobody else may do so meanwhile, and what cannot be written is
    /// taken back.
    bool changeLayouts(const std::function<void()>& change);
    /// Reads what others have written into a shared project since its last refresh. False after telling the user.
    [[nodiscard]] bool takeInOthersWork();
    /// Brings the project's files in line with the work mode that the user has just chosen, or else takes that back.
    void followWorkMode();
    /// Starts or stops the autosave as the editor's options say.
    void updateAutosaveTimer();

    /// A Viewer is playing this project, which is not saved meanwhile.
    [[nodiscard]] bool isViewerMode() const { return m_access.isPlaying(); }
    [[nodiscard]] bool isAssetComposerSaving() const { return m_assetComposerSaving; }
    /// The project is being read or written.
    [[nodiscard]] bool isBusy() const { return m_busy; }
    /// Neither a command nor a question is under way.
    [[nodiscard]] bool isIdle() const;

signals:
    /// A project was opened or created, and is shown.
    void projectOpened();
    void projectClosed();
    /// A project was opened from this file, or saved to it.
    void projectFileUsed(const QString& path);
    void stateChanged();

private:
    bool whileBusy(const std::function<bool()>& work);
    [[nodiscard]] bool mayLeaveProject(const QString& editModeWarning);
    [[nodiscard]] bool mayReplaceProject();
    /// Closing may save although a Viewer is running.
    [[nodiscard]] bool isHeldByViewer() const { return isViewerMode() && !m_closing; }
    [[nodiscard]] bool canSave() const;
    /// Tells the user why not.
    [[nodiscard]] bool explainUnlessSavable() const;
    [[nodiscard]] bool checkNotInUse(const QString& projectFile) const;
    bool open(QString path, QString projectName = {});
    void returnToLayout(const QString& name);
    void adoptProject();
    void adoptProjectFolder();
    void close();
    bool save(const QString& path, SaveMode mode, bool removeOld);
    void followReaders();
    /// Tries once more to write what a shared project lacks. False when the user stays because of it.
    [[nodiscard]] bool settleOwedSave();
    void closeRefusedProject(const QString& reason);
    void retryRefusal(const QString& reason, int afterMs);

    Project& m_project;
    ProjectDataManager& m_storage;
    ProjectLink& m_link;
    ProjectAccess& m_access;
    SessionQuestions& m_questions;
    FileChooser& m_files;
    Progress& m_progress;
    WorkElsewhere m_workElsewhere;
    ScriptWatcher m_scripts;
    QTimer m_autosaveTimer;
    bool m_busy = false;
    bool m_closing = false;
    bool m_leavesPendingEdits = false;
    bool m_assetComposerSaving = false;
    /// A change to a shared project could not be written.
    bool m_saveOwed = false;
};

} // namespace tessarine::level
