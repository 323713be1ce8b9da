#include "levelcomposer/mainwindow/workbench/ViewerLauncher.h"

#include "common/desktop/GameFolder.h"
#include "common/environment/Folders.h"
#include "common/environment/Log.h"
#include "common/environment/Programs.h"
#include "common/environment/Scripts.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "project/model/Messages.h"
#include "project/settings/IniFile.h"
#include "project/storage/project/ViewerFiles.h"

#include <QFile>

namespace tessarine::level {

namespace {

constexpr int kClosingTimeMs = 3000;

Status writeViewerScript(const QString& path, const QString& viewer) {
    if (const Status made = makeFolder(QFileInfo(path).path()); !made)
        return made;
    const Status written = writeFile(path, scriptThatStarts(viewer));
    QFile::setPermissions(path, QFile::permissions(path) | QFile::ExeOwner | QFile::ExeGroup | QFile::ExeOther);
    return written;
}

/// Where the Viewer keeps the saved games of the project with this configuration file.
QString savedGamesOf(const QString& configFile) {
    const IniFile config(configFile);
    const auto value = [&](const char* key) { return config.getValue("Game", key).value_or(QString()).toStdString(); };
    return fromPath(gameFolder(value("Publisher"), value("AppTitle")));
}

/// Where the Viewer finds the settings of the game, and leaves its log. An installation may belong to an administrator
/// who has once played another game there.
QString workingFolder() {
    return QDir::cleanPath(folderToWriteIn(programFolder()));
}

} // namespace

QString viewerScriptPath() {
    const QString folder = QDir(programFolder()).absoluteFilePath(toolsDir());
    return (QFileInfo::exists(folder + kViewerScript) ? folder : folderToWriteIn(folder)) + kViewerScript;
}

ViewerLauncher::ViewerLauncher(Project& project, ProjectSession& session, ProjectUpdater& updater, ProjectLink& link,
                               SessionQuestions& questions, ProcessStarter& starter)
    : m_project(project), m_storage(project.storage()), m_session(session), m_updater(updater), m_link(link),
      m_questions(questions), m_starter(starter) {}

void ViewerLauncher::saveAndRunViewer() {
    if (m_project.isMultiUser()) {
        if (!checkNothingEdited())
            return;
        // The save refuses to write over what others have done since the last refresh.
        m_updater.updateProject();
    }
    m_session.saveEntireProject();
    runViewer();
}

void ViewerLauncher::runViewer(Start start) {
    if (!m_project.isReady() || (m_session.isAssetComposerSaving() && !m_questions.awaitResourceSave()))
        return;
    m_storage.context().settings.icf.copyIcfToApplicationDir(workingFolder());
    const bool prepared =
        m_project.isMultiUser() ? checkScreenSelected() && prepareSharedProject() : m_session.querySaveProject();
    // The refresh of a shared project may have taken the screen away.
    if (!prepared || !takeInWorkElsewhere() || !checkScreenSelected())
        return;
    const std::optional<ViewerStartOptions> options =
        start == Start::WithOptions ? m_questions.askViewerOptions() : ViewerStartOptions();
    const ViewerStart where{m_project.currentScreenPosition(), m_project.document().currentLayoutIndex()};
    if (!options || !m_storage.saveViewerFiles(where))
        return;

    closeGameOfOtherProject();
    // A game that is open would go on with its own time and size.
    if (start == Start::WithOptions)
        closeGame();
    const ProcessCall call{viewerDir() + programFileName(Program::Viewer), arguments(where, *options), workingFolder()};
    if (start == Start::ThroughScript ? !startThroughScript(call) : !m_viewerProcess.startOrActivate(call))
        showError(m_project.prompts(), message(Message::ViewerNotStarted));
    else if (start != Start::ThroughScript)
        emit viewerLaunched();
}

void ViewerLauncher::closeGameOfOtherProject() {
    // Raised in place of this one's, it would pass for it.
    if (!m_viewerProcess.arguments().contains(m_storage.getProjectDir()))
        closeGame();
}

void ViewerLauncher::closeGame() {
    if (!m_viewerProcess.isRunning())
        return;
    m_viewerProcess.stop();
    m_viewerProcess.waitForFinished(kClosingTimeMs);
}

bool ViewerLauncher::checkScreenSelected() const {
    const bool selected = m_project.document().currentScreen() != nullptr;
    if (!selected)
        m_project.prompts().warn(message(Message::Warning), message(Message::SelectScreenFirst));
    return selected;
}

bool ViewerLauncher::checkNothingEdited() {
    if (m_project.isEditing())
        emit statusMessage(
            tr("The game plays what has been written: press Space in the tree to leave edit mode first."));
    return !m_project.isEditing();
}

bool ViewerLauncher::prepareSharedProject() {
    if (m_project.isUpdating() || !checkNothingEdited())
        return false;
    m_updater.updateProject();
    // While a lock is waited for, nothing may replace the screens that are being written.
    const Project::Command command(m_project);
    if (const QString idFile = m_storage.paths().file(kIdFileName); isStored(idFile)) {
        const std::optional<int> nextId = m_storage.session().sharedNextId();
        if (!nextId) {
            writeLog(1, QString("MainWindow::runViewer can't open file %1").arg(idFile));
            showError(m_project.prompts(), message(Message::IdFileNotOpen).arg(idFile));
            return false;
        }
        if (!m_storage.projectFile().updateProjectUid(*nextId)) {
            showError(m_project.prompts(), message(Message::IdNotUpdated).arg(m_storage.getProjectFilePath()));
            return false;
        }
    }
    m_project.setNotReady(true);
    m_storage.splitFiles().saveUnlockedScreens();
    m_project.setNotReady(false);
    return true;
}

bool ViewerLauncher::takeInWorkElsewhere() {
    if (m_link.isRegistered())
        return m_session.queryWorkElsewhere();
    // A question at each start would be one too many.
    if (const QString editors = m_session.openEditors(); !editors.isEmpty())
        emit statusMessage(tr("The game does not show what is unsaved in %1.").arg(editors));
    return true;
}

QStringList ViewerLauncher::arguments(const ViewerStart& start, const ViewerStartOptions& options) const {
    QStringList all{"--dir", m_storage.getProjectDir(),    "--scr", QString::number(start.screen),
                    "--lay", QString::number(start.layout)};
    if (m_link.isRegistered())
        all << "--debugger_host"
            << "127.0.0.1"
            << "--debugger_port" << QString::number(m_link.projectPort());
    all << "--runner"
        << "editor";
    for (const auto& [name, value] :
         {std::pair("--time", options.time), {"--width", options.width}, {"--height", options.height}}) {
        if (!value.isEmpty())
            all << name << value;
    }
    return all;
}

bool ViewerLauncher::startThroughScript(ProcessCall call) {
    const QString viewer = std::exchange(call.program, viewerScriptPath());
    return (QFileInfo::exists(call.program) || writeViewerScript(call.program, viewer)) &&
           m_starter.startDetached(call);
}

void ViewerLauncher::deleteTempData() {
    const Prompt question{.text = tr("Файл options.xml будет удалён безвозвратно!"),
                          .answers = Answer::Yes | Answer::No,
                          .preferred = Answer::Yes,
                          .informativeText = tr("Продолжить?")};
    if (!m_storage.isOpen() || m_project.prompts().ask(question) != Answer::Yes)
        return;
    // It would save all of it again as it ends.
    closeGame();
    const QString data = savedGamesOf(m_storage.context().settings.icf.filePath());
    QStringList files{m_storage.paths().file("options.xml"), workingFolder() + "/options.xml", data + "/options.xml",
                      data + "/options.bak"};
    // The objects that outlive their screen and the half-done jigsaws, which would come back as they were.
    for (const QString& kept : storedNames(data, "obj_*.xml") + storedNames(data, "p*.puz"))
        files << data + '/' + kept;
    for (const QString& path : files) {
        if (isStored(path) && !removeFile(path))
            showError(m_project.prompts(), tr("The file cannot be deleted.\n%1").arg(path));
    }
}

} // namespace tessarine::level
