/*
 * Takes one project through at most one export. start opens it and connects the link; the answer
 * comes back through EditorDataTransfer as startExport, exportProject settles the locking,
 * runExport does the work, and the resulting folder goes out with EndExport. m_state only moves
 * forward, from Waiting through Exporting to Done, or straight to Done on a refusal. Autosave,
 * reloading and the export itself begin only in Waiting.
 */
#include "export/app/ExportSession.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/environment/XmlDocuments.h"
#include "common/files/qt/QtFiles.h"
#include "export/pipeline/AfterExport.h"
#include "export/pipeline/ExportRun.h"
#include "export/pipeline/layouts/LuaBundler.h"
#include "project/model/Messages.h"

#include <QDebug>

namespace tessarine::exporting {

using level::message;
using level::Message;

namespace {

/// The program's progress, which closing the window cancels too.
class ClosableProgress : public Progress {
public:
    ClosableProgress(Progress& shown, const bool& closed) : m_shown(shown), m_closed(closed) {}

    void start(const QString& label, int total) override { m_shown.start(label, total); }
    void advance(int steps) override { m_shown.advance(steps); }
    void setLabel(const QString& label) override { m_shown.setLabel(label); }
    void finish() override { m_shown.finish(); }
    // m_closed refers to the session's own flag, so a close request that arrives during the run is
    // seen the next time the run asks.
    [[nodiscard]] bool cancelled() const override { return m_closed || m_shown.cancelled(); }

private:
    Progress& m_shown;
    const bool& m_closed;
};

class ProgramHost : public ExportHost {
public:
    ProgramHost(Prompts& prompts, Progress& progress, const OptionsForExport& options)
        : m_prompts(prompts), m_progress(progress), m_options(options) {}

    [[nodiscard]] Progress& progress() override { return m_progress; }
    [[nodiscard]] Prompts& prompts() override { return m_prompts; }
    // Read through the reference at each call, so a change in the options dialog counts from the
    // next question on.
    [[nodiscard]] bool skipsErrors() const override { return m_options.skipErrors; }

private:
    Prompts& m_prompts;
    Progress& m_progress;
    const OptionsForExport& m_options;
};

/// The run's log from its first report on: a report that was skipped is nowhere else to be read.
QString loggedReports(const ExportRun& run) {
    if (run.exportFolder().isEmpty())
        return {};
    const QByteArray log = readFile(run.exportFolder() + "exportLog.txt").valueOr({});
    // The newline in the pattern limits the match to the start of a line, and trimmed() removes it
    // again. A log that has no such line, or that cannot be read, gives an empty text.
    const int first = log.indexOf("\nerror: ");
    return first < 0 ? QString() : QString::fromUtf8(log.mid(first).trimmed());
}

} // namespace

ExportSession::ExportSession(const ExportServices& services, level::EditorSettings& settings)
    : m_services(services), m_settings(settings) {
    connect(&m_transfer, &EditorDataTransfer::startExport, this, &ExportSession::startExport);
    connect(&m_transfer, &EditorDataTransfer::registrationRefused, this, &ExportSession::onRegistrationRefused);
    connect(&m_transfer, &EditorDataTransfer::updateGraphRes, this, [this] { m_resourcesChanged = true; });
    m_autosaveTimer.callOnTimeout(this, &ExportSession::autosaveEntireProject);
    // A time of 0 or less becomes one minute. An interval of 0 would make the timer fire on every
    // pass of the event loop.
    if (settings.editor.autosaveEnabled)
        m_autosaveTimer.start(std::chrono::minutes(std::max(settings.editor.autosaveTime, 1)));
}

void ExportSession::start(const ExportArguments& arguments) {
    // Kept before anything can fail: if the object sets do not load, exitCode still sees that an
    // export was asked for and gives 1.
    m_params = arguments.params;
    const QString& sets = m_settings.editor.currentSets;
    if (!m_sets.loadSets(m_services.prompts, sets.isEmpty() ? level::kDefaultSetsName : sets)) {
        emit finished();
        return;
    }
    const bool opened = !arguments.projectPath.isEmpty() && openProject(arguments.projectPath);
    if (opened)
        m_services.link.connectToNewProject(m_storage.getProjectDir(), m_storage.getProjectName());
    // With an open project and parameters nothing is emitted here, because the link's answer
    // decides how it goes on. Without parameters the project stays open and no export follows.
    if (!opened || m_params.isEmpty())
        emit idle();
}

bool ExportSession::openProject(const QString& path) {
    writeLog(kStepLogLevel, "MainWindow::openProject start");
    if (!checkFileExists(path, m_services.prompts))
        return false;
    const bool opened = m_storage.openProject(path, {.forExportProgram = true});
    if (!opened)
        level::showError(m_services.prompts, message(Message::ProjectNotOpen));
    // Sent after a failed opening too, so receivers have to ask the storage whether a project is
    // open.
    emit projectChanged();
    writeLog(kStepLogLevel, "MainWindow::openProject end");
    return opened;
}

void ExportSession::closeProject() {
    m_storage.closeProject();
    emit projectChanged();
}

bool ExportSession::requestClose() {
    // Set in every state. During an export it is the only effect of this call: the run sees it
    // through ClosableProgress, and startExport still goes on to tell the editors and emit
    // finished.
    m_closeRequested = true;
    if (m_state == State::Exporting)
        return false;
    // The hub has locked the editors, and would take the end of this program for that of a failed export.
    if (m_state == State::Waiting)
        m_transfer.sendEndExport({});
    closeProject();
    return true;
}

void ExportSession::onRegistrationRefused(const QString& reason) {
    // A registration that is repeated in the middle of a run must not take the run's project away.
    if (m_state != State::Waiting)
        return;
    // Done comes before the warning, so that a start, an autosave or a reload that arrives while
    // it is shown returns at once.
    m_state = State::Done;
    m_services.prompts.warn(tr("Project not registred on server"), reason);
    closeProject();
    m_services.link.disconnectFromProject();
    emit idle();
}

void ExportSession::reloadBases() {
    if (m_state != State::Waiting || !m_storage.isOpen())
        return;
    // The exchange clears the flag, so one UpdateGraphResources leads to one reload of the
    // resources. The texts are loaded again each time, as no such flag exists for them.
    if (std::exchange(m_resourcesChanged, false))
        m_storage.resources().loadResourceBase(m_services.prompts);
    m_storage.resources().loadTextBase(m_services.prompts);
}

void ExportSession::autosaveEntireProject() {
    // The save is the last operand, so it runs only for a modified project in Waiting, and when it
    // fails the scripts are not bundled either.
    if (m_state != State::Waiting || !m_document.isModified() ||
        !m_storage.saveProject(m_storage.getProjectFilePath(), m_storage.saveMode(), {.forExportProgram = true}))
        return;
    const QString folder = m_storage.getProjectDir();
    if (const Status bundled = exportLuaScripts(*m_document.currentLayout(), folder, folder, m_services.prompts);
        !bundled)
        m_services.prompts.critical(message(Message::Error), reasonOf(bundled));
}

void ExportSession::startExport() {
    writeLog("startExport");
    // startExport may be signalled again, by a repeated registration for instance. Only a call in
    // Waiting gets through, which keeps it to one export per session.
    if (m_params.isEmpty() || m_state != State::Waiting || !m_storage.isOpen())
        return;
    m_state = State::Exporting;
    const QString build = exportProject();
    m_state = State::Done;
    closeProject();
    // The hub may have ended meanwhile, and the editors wait for this.
    m_services.link.whenRegistered([this, build](bool) {
        m_transfer.sendEndExport(build, m_skippedWarnings);
        emit finished();
    });
}

QString ExportSession::exportProject() {
    QString logged = "Export Params :";
    for (auto pair = m_params.cbegin(); pair != m_params.cend(); ++pair)
        logged += pair.key() + ' ' + pair.value() + ' ';
    writeLog("export Params" + logged);

    // Declared outside the block so that it lives until runExport has returned. Inside, it would
    // be gone before the export began. In single-user mode it stays empty.
    level::HeldLock exportLock;
    if (m_settings.editor.isMultiUser()) {
        if (const QStringList others = m_storage.session().getUsersInfoFiles(); !others.isEmpty()) {
            level::showError(m_services.prompts, message(Message::OtherUsersWork) + '\n' + others.join('\n'));
            return {};
        }
        exportLock = m_storage.locks().lockExport();
        if (!exportLock) {
            level::showError(m_services.prompts, message(Message::OtherUserExports));
            return {};
        }
    }
    return runExport(ExportParams::fromMap(m_params, m_storage.getLayoutNames(), m_storage.getCurrentLayoutName()));
}

QString ExportSession::runExport(const ExportParams& params) {
    Prompts& prompts = m_services.prompts;
    // An empty name leaves the current layout as the project was opened with it.
    if (!params.currentLayoutName.isEmpty()) {
        level::Layout* layout = m_document.layoutByName(params.currentLayoutName);
        if (!layout) {
            level::showError(prompts, tr("The saved project has no layout %1.").arg(params.currentLayoutName));
            return {};
        }
        m_document.setCurrentLayout(layout);
    }
    ClosableProgress progress(m_services.progress, m_closeRequested);
    ProgramHost host(prompts, progress, m_options);
    ExportRun run(m_storage, host, params.settings,
                  params.fromAssetComposer ? RunKind::AssetComposer : RunKind::Program);
    m_succeeded = run.exportProject();
    // Taken before the result is looked at, but after a failure they go no further: the empty path
    // returned below makes sendEndExport leave them out.
    m_skippedWarnings = run.skippedWarnings();
    // Several layouts may lack the same file.
    m_skippedWarnings.removeDuplicates();
    if (!m_succeeded) {
        prompts.ask({.severity = Severity::Warning,
                     .title = message(Message::Error),
                     .text = message(Message::ExportFailed),
                     .details = loggedReports(run)});
        return {};
    }
    if (params.launchScriptAfterwards) {
        const PlatformTypeDef& platform = *m_settings.platforms.platformById(params.settings.platformTypeId);
        launchBuildScript(kLayoutBuildScript, platform, m_services.starter, prompts);
    }
    return run.exportPvrFolder();
}

} // namespace tessarine::exporting
