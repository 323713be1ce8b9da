/*
 * Carries out the commands that open, save, close or convert a whole project, and keeps the hub
 * link, script watcher and autosave in step with it. A command first asks whether the present
 * project may be left, then lets the storage read or write under the busy flag, and finally adopts
 * the new state and emits its signals. Pending edits are taken over before a save, except by the
 * autosave. A shared project is written without asking, and a write that failed is remembered as
 * owed until it succeeds or the project is left.
 */
#include "levelcomposer/mainwindow/workbench/ProjectSession.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/environment/Programs.h"
#include "common/environment/XmlDocuments.h"
#include "common/link/SignOfLife.h"
#include "project/model/Messages.h"
#include "project/model/items/Scene.h"

#include <QScopedValueRollback>

#include <chrono>

namespace tessarine::level {

namespace {

QString projectFilter() {
    return ProjectSession::tr("Level Composer Files (*.%1)").arg(kProjectSuffix);
}

} // namespace

ProjectSession::ProjectSession(Project& project, EditorDataTransfer& link, SessionQuestions& questions,
                               FileChooser& files, Progress& progress)
    : m_project(project), m_storage(project.storage()), m_link(link.connection()), m_access(link.access()),
      m_questions(questions), m_files(files), m_progress(progress), m_workElsewhere(project, link) {
    connect(&link, &EditorDataTransfer::registerFailed, this, &ProjectSession::closeRefusedProject);
    connect(&link, &EditorDataTransfer::usageAsked, &project, &Project::pendingEditsNeeded);
    connect(&m_access, &ProjectAccess::readersTold, this, &ProjectSession::followReaders);
    connect(&link, &EditorDataTransfer::assetComposerSaveOngoing, this,
            [this](bool saving) { m_assetComposerSaving = saving; });
    // After any of these three events no end of a save may be reported any more. A flag left
    // standing would keep BaseReloader from reading the resource base.
    for (const auto savesNothing :
         {&EditorDataTransfer::assetComposerStopped, &EditorDataTransfer::hubLost, &EditorDataTransfer::registered})
        connect(&link, savesNothing, this, [this] { m_assetComposerSaving = false; });
    connect(&m_scripts, &ScriptWatcher::scriptsChanged, &project.document(), &ProjectDocument::setModified);
    connect(&m_autosaveTimer, &QTimer::timeout, this, &ProjectSession::autosaveEntireProject);
    updateAutosaveTimer();
}

// Asked by work that comes from a timer or the hub, and could otherwise run while a dialog is
// open.
bool ProjectSession::isIdle() const {
    return !m_busy && !m_project.isEditing() && !m_project.isUpdating() && !m_questions.isAsking();
}

// Calls must not be nested: the inner one would clear the busy flag while the outer one is still
// at work.
bool ProjectSession::whileBusy(const std::function<bool()>& work) {
    m_busy = true;
    m_project.setNotReady(true);
    const bool done = work();
    m_busy = false;
    m_project.setNotReady(false);
    return done;
}

// Refuses silently while the project is being read, written or updated, and with a message in edit
// mode. After that a shared project has to settle a failed write, whereas a single-user one goes
// through the usual question about unsaved changes.
bool ProjectSession::mayLeaveProject(const QString& editModeWarning) {
    if (m_busy || m_project.isUpdating())
        return false;
    if (m_project.isEditing()) {
        showError(m_project.prompts(), editModeWarning);
        return false;
    }
    return m_project.isMultiUser() ? settleOwedSave() : querySaveProject();
}

// The others' work is read before the owed save is tried again, and the user is asked if either
// step fails. Giving the changes up leaves m_saveOwed set; adoptProject or close clears it once
// the project is really left.
bool ProjectSession::settleOwedSave() {
    return !m_saveOwed || (takeInOthersWork() && saveIfShared()) ||
           m_project.prompts().confirm(message(Message::Warning),
                                       tr("Your last changes to the project could not be saved. Give them up?"),
                                       Answer::No);
}

bool ProjectSession::mayReplaceProject() {
    return mayLeaveProject(tr("To reopen a project please switch off edit mode!"));
}

bool ProjectSession::newProject() {
    const auto create = [this](const NewProject& wish) {
        return whileBusy([&] { return m_storage.createProject(wish); });
    };
    if (!mayReplaceProject() || !m_questions.askNewProject(create))
        return false;
    adoptProject();
    return true;
}

bool ProjectSession::chooseAndOpenProject() {
    if (!mayReplaceProject())
        return false;
    const QString start =
        m_storage.isOpen() ? m_storage.getProjectDir() : m_storage.context().settings.editor.defaultProjectDir;
    const QString path = m_files.openFile(message(Message::OpenProject), start, projectFilter());
    return !path.isEmpty() && open(path);
}

bool ProjectSession::openProject(const QString& path) {
    writeLog(kStepLogLevel, "MainWindow::openProject start");
    // The file is checked first, so a wrong path costs the user no question about unsaved changes.
    const bool opened = checkFileExists(path, m_project.prompts()) && mayReplaceProject() && open(path);
    writeLog(kStepLogLevel, "MainWindow::openProject end");
    return opened;
}

bool ProjectSession::reopenProject() {
    if (!m_storage.isOpen())
        return false;
    const PropertyOwner* selected = m_project.selectedObject();
    if (!selected)
        selected = m_project.document().currentScreen();
    // The id is kept rather than the pointer, since open reads the project's objects anew.
    const std::optional<int> selectedId = selected ? std::optional(selected->id()) : std::nullopt;

    if (!mayLeaveProject(tr("To close a project please switch off edit mode!")) ||
        !open(m_storage.getProjectFilePath(), m_storage.getProjectName()))
        return false;
    // Has to follow open, because adoptProject selects the first screen there.
    if (selectedId)
        m_project.selectById(*selectedId);
    return true;
}

bool ProjectSession::open(QString path, QString projectName) {
    // A path that needs no name drops the one it was given. Otherwise a missing name is asked for,
    // and cancelling ends the command without an error message. With the name Forest, a stored
    // project file Forest in the same folder is opened in place of the given one.
    if (!ProjectDataManager::needsProjectName(path)) {
        projectName.clear();
    } else if (projectName.isEmpty()) {
        projectName = m_questions.askProjectName().value_or(QString());
        if (projectName.isEmpty())
            return false;
        // The Viewer's copy is replaced whenever the file that it was copied from is saved, and all work in it with it.
        if (const auto original = containedPath(QFileInfo(path).path(), projectName + '.' + kProjectSuffix);
            original && isStored(*original))
            path = *original;
    }
    // Both must be read before openProject changes what the storage answers.
    const QString formerPath = m_storage.getProjectFilePath();
    const QString formerLayout = m_storage.getCurrentLayoutName();
    const bool opened = whileBusy([&] {
        const bool read = m_storage.openProject(path, {.projectName = projectName, .progress = &m_progress});
        m_progress.finish();
        return read;
    });
    // The former layout means something in the same project file alone. It is set before
    // adoptProject, so that those who hear projectOpened find it in place.
    if (opened && m_storage.getProjectFilePath() == formerPath)
        returnToLayout(formerLayout);
    if (opened) {
        m_workElsewhere.takeAlong(m_storage.getProjectFilePath());
        adoptProject();
    } else {
        showError(m_project.prompts(), message(Message::ProjectNotOpen));
    }
    return opened;
}

/// The project file names the one that somebody was in when it was last saved.
void ProjectSession::returnToLayout(const QString& name) {
    // An empty name, as when no project was open before, is passed over without a warning. If the
    // named layout is gone, the document stays in the one that the storage chose.
    ProjectDocument& document = m_project.document();
    if (Layout* layout = document.layoutByName(name))
        document.setCurrentLayout(layout);
    else if (!name.isEmpty() && document.currentLayout())
        m_project.prompts().warn(message(Message::Warning),
                                 tr("The project no longer has the layout \"%1\".\nYou are now in \"%2\".")
                                     .arg(name, m_storage.getCurrentLayoutName()));
}

// The debt belonged to the former project. The signals come last, when link, scripts and selection
// already fit the new one; BaseReloader takes its file stamps on projectOpened.
void ProjectSession::adoptProject() {
    m_saveOwed = false;
    adoptProjectFolder();
    // Without a screen the scene view has nothing to show.
    if (const auto screens = m_project.document().folderTree().getScreenIDs(); !screens.isEmpty())
        m_project.selectById(screens.first());
    emit projectFileUsed(m_storage.getProjectFilePath());
    emit projectOpened();
}

// Also serves after closing, when the storage is no longer open and the link is therefore cut.
// Document and selection are left alone, which is why saveProjectAs can use it for a project that
// merely moved.
void ProjectSession::adoptProjectFolder() {
    // The hub repeats what still holds.
    m_access.forgetReaders();
    m_assetComposerSaving = false;
    // The hub admits one LevelComposer to a project, so those who share one stay away from it.
    if (m_storage.isOpen() && !m_project.isMultiUser())
        m_link.connectToNewProject(m_storage.getProjectDir(), m_storage.getProjectName());
    else
        m_link.disconnectFromProject();
    m_scripts.watchScripts(m_storage.getProjectDir());
    emit stateChanged();
}

bool ProjectSession::closeProject() {
    {
        // Lifts the Viewer's hold on saving just for the question and the save that may follow.
        // The inner block ends it before close runs, and also when the user decides to stay.
        const QScopedValueRollback closing(m_closing, true);
        if (!mayLeaveProject(tr("To close a project please switch off edit mode!")))
            return false;
    }
    close();
    return true;
}

bool ProjectSession::closeForExit() {
    if (m_project.isInEditMode()) {
        m_project.prompts().warn(message(Message::Warning), message(Message::ExitEditMode));
        return false;
    }
    return closeProject();
}

// Asks nothing, so callers must have dealt with unsaved work. The storage closes first, because
// adoptProjectFolder looks at isOpen to decide between connecting and disconnecting.
void ProjectSession::close() {
    m_saveOwed = false;
    whileBusy([this] {
        m_storage.closeProject();
        return true;
    });
    adoptProjectFolder();
    emit projectClosed();
}

// Puts itself off for as long as something is under way: 200 ms when the session is not idle, 15
// seconds when a pending edit cannot be taken over. Then the user gets the reason, with Save As as
// a way to keep the work.
void ProjectSession::closeRefusedProject(const QString& reason) {
    if (!isIdle())
        return retryRefusal(reason, kRetryMs);
    // Whoever has to mend a faulty edit first gets the time.
    if (!m_project.takePendingEdits()) {
        retryRefusal(reason, kMendingMs);
        return;
    }
    const QString folder = m_storage.getProjectDir();
    ProjectAccess::explainRefusal(
        m_project.prompts(), reason,
        {[this] { return m_project.document().isModified(); }, [this] { static_cast<void>(saveProjectAs()); }});
    // Save As into another folder has already registered the project anew, so it stays open. With
    // the folder unchanged the refusal still holds.
    if (m_storage.getProjectDir() == folder)
        close();
}

void ProjectSession::retryRefusal(const QString& reason, int afterMs) {
    // Remembers which file was refused. If another project is open when the timer fires, the
    // request is dropped.
    QTimer::singleShot(afterMs, this, [this, reason, refused = m_storage.getProjectFilePath()] {
        if (m_storage.getProjectFilePath() == refused)
            closeRefusedProject(reason);
    });
}

bool ProjectSession::querySaveProject() {
    // Comes before the check for changes, because an edit taken over here may be what modifies the
    // document.
    if (!m_project.takePendingEdits())
        return false;
    if (!m_storage.isOpen() || !m_project.document().isModified())
        return true;
    const Answer answer =
        m_project.prompts().ask({Severity::Question, message(Message::Warning), message(Message::ProjectNotSaved),
                                 Answer::Yes | Answer::No | Answer::Cancel, Answer::Yes});
    // Yes counts as success only if the save succeeds, No lets the caller go on, and Cancel stops
    // it.
    return answer == Answer::Yes ? saveOrExplain() : answer == Answer::No;
}

// A tick that meets one of these conditions is skipped without a message; the timer repeats, so
// the next one tries again.
void ProjectSession::autosaveEntireProject() {
    // Whether another program's version may go, such as that of a checkout, is asked when the user saves.
    if (!isIdle() || m_project.isMultiUser() || !m_project.document().isModified() ||
        std::ranges::any_of(m_storage.context().stored.files, &KnownFile::isOutdated))
        return;
    // Half of what the user is typing would be taken for the whole, and the rest would go nowhere.
    const QScopedValueRollback typing(m_leavesPendingEdits, true);
    saveEntireProject();
}

bool ProjectSession::saveOrExplain() {
    return explainUnlessSavable() && saveEntireProject();
}

// Read mode stands for a running export, as followReaders sets it. The Viewer does not count while
// the project is being closed.
bool ProjectSession::canSave() const {
    return m_project.isReady() && !m_project.isReadMode() && !isHeldByViewer();
}

bool ProjectSession::explainUnlessSavable() const {
    if (canSave())
        return true;
    showError(m_project.prompts(), tr("The project cannot be saved while the Viewer or an export is running."));
    return false;
}

// The saves of this class go through here. Pending edits are taken over before the busy flag is
// set, and one that cannot be taken stops the save. removeOld is true for a save in place and
// false for Save As.
bool ProjectSession::save(const QString& path, SaveMode mode, bool removeOld) {
    if (!m_leavesPendingEdits && !m_project.takePendingEdits())
        return false;
    return whileBusy([&] { return m_storage.saveProject(path, mode, {.removeOld = removeOld}); });
}

bool ProjectSession::saveProject() {
    if (!m_project.isReady() || m_project.isReadMode())
        return false;
    const std::optional<SaveMode> mode = m_questions.askSaveMode(m_storage.saveMode());
    return mode && save(m_storage.getProjectFilePath(), *mode, true);
}

bool ProjectSession::saveEntireProject() {
    const std::pair<bool, const char*> steps[] = {{true, "start"},
                                                  {true, "project found"},
                                                  {m_project.isReady(), "project loaded"},
                                                  {!m_project.isReadMode(), "not read mode"},
                                                  {!isHeldByViewer(), "not viewer mode"},
                                                  {true, "not the first save"}};
    // A line is logged for each condition that holds, so the last line shows how far the save
    // came. With a Viewer running, the log ends at "not read mode".
    for (const auto& [passed, line] : steps) {
        if (!passed)
            return false;
        writeLog(kSaveLogLevel, QString("MainWindow::saveEntireProject ") + line);
    }
    const bool saved =
        save(m_storage.getProjectFilePath(), m_project.isMultiUser() ? SaveMode::Split : SaveMode::OneFile, true);
    writeLog(kStepLogLevel, "MainWindow::saveEntireProject end");
    return saved;
}

/// The editors that have the replaced project open would go on with it, and save it over the new one.
bool ProjectSession::checkNotInUse(const QString& projectFile) const {
    const std::pair<QString, Program> users[] = {{peer::kLevelComposer, Program::LevelComposer},
                                                 {peer::kAssetComposer, Program::AssetComposer},
                                                 {peer::kTextComposer, Program::TextComposer},
                                                 {peer::kExport, Program::Export}};
    // A file that does not exist yet is in nobody's use. The search goes by the folder, so
    // saveProjectAs calls this for a foreign folder only; in its own, the editors of this very
    // project would be found.
    const auto user = std::ranges::find_if(users, [&](const auto& program) {
        return isStored(projectFile) && SignOfLife::processWith(program.first, QFileInfo(projectFile).absolutePath());
    });
    if (user == std::end(users))
        return true;
    showError(
        m_project.prompts(),
        tr("The project that you want to replace is open in %1. Close it there first.").arg(programName(user->second)));
    return false;
}

bool ProjectSession::saveProjectAs() {
    if (!explainUnlessSavable())
        return false;
    const QString formerFolder = m_storage.getProjectDir();
    QString path = m_files.saveFile(message(Message::SaveProject), formerFolder, projectFilter());
    if (path.isEmpty())
        return false;
    // The suffix is what follows the last dot: Forest.v2 has the suffix v2 and gets the project
    // suffix added after it.
    if (QFileInfo(path).suffix() != kProjectSuffix) {
        path += QString(".") + kProjectSuffix;
        // The file dialog has asked only about the name as it was typed.
        if (isStored(path) &&
            !m_project.prompts().confirm(message(Message::SaveProject),
                                         tr("%1 already exists.\nDo you want to replace it?").arg(path), Answer::No))
            return false;
    }
    const std::optional<SaveMode> mode = m_questions.askSaveMode(m_storage.saveMode());
    if (!mode)
        return false;
    // Whoever saves a copy means all of his work.
    const QString folder = QFileInfo(path).absolutePath();
    // Within the same folder neither check is needed. Otherwise a target in use is ruled out
    // first, before the user is asked about work in other editors.
    if (folder != formerFolder && !(checkNotInUse(path) && m_workElsewhere.offerToSave()))
        return false;
    if (!save(path, *mode, false))
        return false;
    // The folder has changed, so the other editors are taken along and the link and script watcher
    // are pointed to the new place. The document is the same one, hence no projectOpened.
    if (folder != formerFolder) {
        m_workElsewhere.takeAlong(path);
        adoptProjectFolder();
    }
    emit projectFileUsed(path);
    return true;
}

bool ProjectSession::saveSplitProject() {
    if (!explainUnlessSavable())
        return false;
    writeLog(kStepLogLevel, "MainWindow::saveSplitProject start");
    const QString path = m_storage.getProjectFilePath();
    bool done = save(path, SaveMode::Split, true);
    // The split files must be written before the mode changes, so a failed save leaves the user in
    // single-user mode. A project already in multi-user mode needs no reopening.
    if (done && !m_project.isMultiUser()) {
        writeLog(kStepLogLevel, "if we in single user mode switch to multi user");
        m_storage.context().settings.setWorkMode(WorkMode::MultiUser);
        done = open(path, m_storage.getProjectName());
        // Everything is saved, and multi-user commands need a project that was opened as a shared one.
        if (!done)
            close();
    }
    writeLog(kStepLogLevel, "MainWindow::saveSplitProject end");
    return done;
}

bool ProjectSession::saveIfShared() {
    // Worked out afresh on each call: a save that succeeds also clears an older debt. In
    // single-user mode nothing is owed and the result is true.
    m_saveOwed = m_project.isMultiUser() && m_project.document().isModified() && !saveEntireProject();
    return !m_saveOwed;
}

bool ProjectSession::changeLayouts(const std::function<void()>& change) {
    if (!m_storage.isShared()) {
        change();
        return true;
    }
    // First without the lock: the user may take his time to read that a layout has been deleted.
    if (!takeInOthersWork())
        return false;
    // The lock is held to the end of the method, covering the change, its save and the final
    // alignment. The others' work is read again under it, since they may have written between the
    // first reading and the locking.
    const HeldLock lock = m_storage.locks().lockProject();
    if (!lock || !takeInOthersWork())
        return false;
    change();
    if (!saveIfShared()) {
        // The change is about to be taken back, so there is nothing left to write later.
        m_saveOwed = false;
        m_storage.refresher().restoreLayouts();
        return false;
    }
    // What others have written while a new layout was filled has not reached it yet.
    return takeInOthersWork() && m_storage.splitFiles().alignLayouts();
}

bool ProjectSession::takeInOthersWork() {
    // A project that is not shared has nothing to take in. For a shared one, both the update and
    // staying joined must succeed, in this order.
    if (!m_storage.isShared() || (m_storage.refresher().updateProject() && m_storage.session().keepJoined()))
        return true;
    m_project.prompts().warn(message(Message::Warning), message(Message::ProjectNotUpdated));
    return false;
}

void ProjectSession::followWorkMode() {
    EditorSettings& settings = m_storage.context().settings;
    // This tells how the files are stored, while isMultiUser tells what the user chose. Work is
    // needed only where they differ.
    const bool shared = m_storage.isShared();
    if (m_storage.isOpen() && shared != m_project.isMultiUser()) {
        // The choice is first set back to what the files are, so a failed conversion leaves both
        // in agreement. It also matters to saveSplitProject, which switches to multi-user mode and
        // reopens the project only if it finds single-user mode.
        settings.setWorkMode(shared ? WorkMode::MultiUser : WorkMode::SingleUser);
        m_project.switchOffEditMode();
        if (!shared)
            saveSplitProject();
        else if (canSave() && save(m_storage.getProjectFilePath(), SaveMode::OneFile, true))
            open(m_storage.getProjectFilePath(), m_storage.getProjectName());
    }
    emit stateChanged();
}

void ProjectSession::updateAutosaveTimer() {
    const EditorOptions& options = m_storage.context().settings.editor;
    if (options.autosaveEnabled)
        m_autosaveTimer.start(std::chrono::minutes(std::max(options.autosaveTime, 1)));
    else
        m_autosaveTimer.stop();
}

void ProjectSession::followReaders() {
    // Read mode is touched only when the export state differs from it, but stateChanged is emitted
    // either way, because a Viewer may have come or gone.
    if (m_project.isReadMode() != m_access.isExporting())
        m_project.setReadMode(m_access.isExporting());
    writeLog(kSaveLogLevel, isViewerMode() ? "viewerStartedMode save disabled" : "viewerClosed save enabled");
    emit stateChanged();
}

} // namespace tessarine::level
