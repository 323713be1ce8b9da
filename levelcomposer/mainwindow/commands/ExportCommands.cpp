/*
 * Turns the open project into a build by one of two routes. A project that is not multi-user is
 * saved and handed to the separate Export program, whose result comes back later through the
 * `endExport` signal; a multi-user one is exported in this process under a lock. `m_choice`
 * carries the accepted settings from the dialog to the later steps, and `m_awaitsBuild` tells
 * whether a reported build was asked for by this window. Both routes can pass through `deploy`,
 * which ends in the deploy tool or the viewer, and finish with the dialog that leads to the build.
 */
#include "levelcomposer/mainwindow/commands/ExportCommands.h"

#include "common/desktop/Opening.h"
#include "common/environment/Folders.h"
#include "common/environment/Log.h"
#include "common/files/LinkGuard.h"
#include "common/files/qt/QtFiles.h"
#include "common/ui/DialogProgress.h"
#include "export/assets/packing/AtlasPacker.h"
#include "export/assets/state/ExportPaths.h"
#include "export/pipeline/AfterExport.h"
#include "export/pipeline/ExportRun.h"
#include "export/pipeline/packs/AdditionalPacks.h"
#include "levelcomposer/analysis/ui/analyser/AnalyserDialog.h"
#include "levelcomposer/dialogs/exchange/EndExportDialog.h"
#include "project/storage/Warnings.h"

#include <QMainWindow>
#include <QSettings>

namespace tessarine::level {

namespace {

constexpr char kDefaultBuildScript[] = "build";

/// The main window as an export sees it.
class WindowExportHost : public exporting::ExportHost {
public:
    explicit WindowExportHost(const Workbench& bench) : m_bench(bench), m_progress(&bench.window) {}

    [[nodiscard]] Progress& progress() override { return m_progress; }
    [[nodiscard]] Prompts& prompts() override { return m_bench.prompts; }
    [[nodiscard]] bool skipsErrors() const override { return false; }

    void showDuplicates(const QStringList& lines) override {
        AnalyserDialog(m_bench.project, m_bench.files, &m_bench.window)
            .execReport(ExportCommands::tr("Duplication resource reference IDs"), lines);
    }

    void callAssetComposer(const QString& resourceProject, bool toUpdateMasks) override {
        using enum EditorLauncher::StartMode;
        m_bench.editors.callAssetComposer(kNoId, resourceProject, toUpdateMasks ? UpdateHitMasks : Edit);
    }

private:
    const Workbench& m_bench;
    DialogProgress m_progress;
};

// The part of a key before the slash becomes the section of the INI file. Gives false when the
// file could not be read or written, which the caller reports with the path.
bool writePlatformsIni(const QString& path, const PlatformTypeDef& platform, const QStringList& stores) {
    removeLink(toPath(path));
    QSettings file(path, QSettings::IniFormat);
    file.setValue("PlatformSettings/export_os", platform.os);
    // The stores go in as one string: a list of `a` and `b` is written as `a,b`.
    if (!stores.isEmpty())
        file.setValue("PlatformSettings/export_stores", stores.join(','));
    // QSettings writes lazily, so without this the status below would be asked before anything had
    // reached the disk.
    file.sync();
    return file.status() == QSettings::NoError;
}

// Finds the smallest atlas side that the largest indivisible piece still fits. Images and most
// animations are measured frame by frame, since their frames may be spread over several atlases.
// The result is 0 when nothing has a known size.
int neededTextureSide(const ProjectResources& resources) {
    int side = 0;
    for (const int id : resources.base.images.keys() + resources.base.animations.keys()) {
        std::vector<exporting::AtlasFrame> frames;
        for (const QSize& size : resources.textureSizes(id).value_or(QList<QSize>()))
            frames.push_back({.size = size});
        // The frames of an `alwaysOne` animation have to share a single atlas, so they are
        // measured together. An image finds no animation record here and falls through to the loop
        // below.
        if (const AnimationResourceInfo* animation = findRecord(resources.base.animations, id);
            animation && animation->alwaysOne) {
            side = std::max(side, exporting::AtlasPacker::sideForAll(frames));
            continue;
        }
        for (const exporting::AtlasFrame& frame : frames)
            side = std::max(side, exporting::AtlasPacker::sideForAll({frame}));
    }
    return side;
}

} // namespace

// The link's signals are not tied to exports begun here: `endExport` also arrives for builds that
// a script or another editor has started.
ExportCommands::ExportCommands(const Workbench& bench) : m_bench(bench) {
    bench.actions.on(Action::ExportProject, this, &ExportCommands::exportProject);
    connect(&bench.link, &EditorDataTransfer::endExport, this, &ExportCommands::endExport);
    connect(&bench.link, &EditorDataTransfer::buildWarned, this,
            [this](const QString& text) { m_bench.prompts.warn(message(Message::Warning), text); });
    connect(&bench.link, &EditorDataTransfer::startFailed, this,
            [this](const QString& reason) { showError(m_bench.prompts, reason); });
}

// The conditions are checked before any dialog appears, and `askForSettings` relies on the current
// layout that is tested first. Each route stops quietly when the user cancels a question.
void ExportCommands::exportProject() {
    if (!m_bench.document.currentLayout())
        return;
    if (!m_bench.project.isMultiUser()) {
        // The Export program reads the files, not what this window shows.
        if (m_bench.session.querySaveForReaders() && askForSettings())
            startExportProgram();
        return;
    }
    // With colleagues in the project the export does not begin, and no message is shown from here.
    if (m_bench.storage.session().countOtherUsers() > 0)
        return;
    if (!m_bench.project.takePendingEdits() || !m_bench.session.queryWorkElsewhere())
        return;
    // Lives to the end of the function, so it spans the settings, the export and the closing
    // dialog. The lock below is held for a shorter time.
    const Project::Command command(m_bench.project);
    QString buildFolder;
    // The lock belongs to the `if` statement and is released right after `exportHere`. Settings
    // are asked for only once it is held, so nobody fills in the dialog for an export that cannot
    // start. A cancelled or failed export leaves `buildFolder` empty.
    if (const HeldLock lock = m_bench.storage.locks().lockExport(); lock && askForSettings())
        buildFolder = exportHere();
    // Colleagues can go on before somebody has looked at it.
    if (!buildFolder.isEmpty())
        showEndExportDialog(buildFolder);
}

/// Export and AssetComposer record their runs in the same file.
void ExportCommands::readProjectOptions() {
    const EditorOptions& editor = m_bench.settings.editor;
    m_bench.settings.project.readEditorOptions(editor.projectOptionsDir, m_bench.storage.getProjectFilePath(),
                                               !editor.buildSuffix().isEmpty());
}

// Looks the platform up by the id in the last choice. The result is null when no platform has that
// id, so callers test it before use.
const PlatformTypeDef* ExportCommands::chosenPlatform() const {
    return m_bench.settings.platforms.platformById(m_choice.params.settings.platformTypeId);
}

// Needs a current layout, which is dereferenced without a test. The project options are read again
// first, so that the dialog starts from what other programs have written meanwhile. An accepted
// choice replaces `m_choice` and serves as the starting point of the next dialog.
bool ExportCommands::askForSettings() {
    readProjectOptions();
    const Layout& layout = *m_bench.document.currentLayout();
    const ExportOffer offer{m_bench.storage.getLayoutNames(),
                            layout.getName(),
                            layout.getPackProfileNames(),
                            layout.getPreloadProfileNames(),
                            exporting::collectPackNames(m_bench.document, m_bench.storage.getProjectDir()),
                            neededTextureSide(m_bench.storage.resources())};
    ExportScaleDialog dialog(m_bench.settings, offer, m_choice, m_bench.prompts, m_bench.files, &m_bench.window);
    const bool accepted = dialog.exec() == QDialog::Accepted;
    // Fetched after a cancel as well, because the export type is kept in either case.
    const ExportChoice chosen = dialog.choice();
    if (accepted)
        m_choice = chosen;
    // It is stored nowhere else, and a second look must not begin with another one.
    m_choice.params.settings.exportType = chosen.params.settings.exportType;
    return accepted;
}

void ExportCommands::startExportProgram() {
    // Switching layouts is no change of the project, so its file may name another.
    m_choice.params.currentLayoutName = m_bench.storage.getCurrentLayoutName();
    // Built now and captured by value, because the callback below may run after this function has
    // returned.
    const QStringList arguments = m_choice.params.toArguments(m_bench.storage.getProjectFilePath());
    // This path serves the log entry; the start itself goes through the link with the arguments
    // alone.
    const QString program = programFolder() + '/' + programFileName(Program::Export, getAppNameSuffix());
    writeLog(QString("Export start %1 %2").arg(program, arguments.join(' ')));
    m_bench.link.connection().whenRegistered([this, arguments](bool registered) {
        // Set only if the hub is connected and has taken the request. `endExport` uses it to tell
        // this window's build from others.
        m_awaitsBuild = registered && m_bench.link.startExport(arguments);
        if (!m_awaitsBuild)
            reportError(m_bench.prompts, message(Message::ExportFailed),
                        tr("The project is not connected to EditorHub."));
    });
}

// Exports in this process and gives the build folder, or an empty string after a failure. Leaving
// edit mode comes before taking in the work of others, and both come before the run reads the
// storage.
QString ExportCommands::exportHere() {
    // All layouts are exported from memory, so what is being edited must have reached them, and so must the work of
    // a colleague who has just left.
    m_bench.project.switchOffEditMode();
    if (!m_bench.session.takeInOthersWork())
        return {};

    const exporting::ExportParams& params = m_choice.params;
    WindowExportHost host(m_bench);
    exporting::ExportRun run(m_bench.storage, host, params.settings, exporting::RunKind::Editor);
    if (!run.exportProject()) {
        showError(m_bench.prompts, message(Message::ExportFailed));
        return {};
    }

    // An export of the current layout alone counts as the default build: it is deployed, and its
    // script runs even if the user did not ask for one. Otherwise the layout script runs only when
    // `launchScriptAfterwards` is set. Without a known platform neither step happens, but the
    // folder is still returned.
    const bool defaultBuild = params.settings.exportCurrentLayoutOnly;
    if (const PlatformTypeDef* platform = chosenPlatform();
        platform && (defaultBuild || params.launchScriptAfterwards)) {
        // First, so that the script finds the build complete.
        if (defaultBuild)
            deploy(run.exportPvrFolder(), *platform);
        exporting::launchBuildScript(defaultBuild ? kDefaultBuildScript : exporting::kLayoutBuildScript, *platform,
                                     m_bench.starter, m_bench.prompts);
    }
    return run.exportPvrFolder();
}

// Closes the route that `startExportProgram` opened. The project may have been closed while the
// program ran, and then nothing more is done.
void ExportCommands::endExport(const QString& buildFolder) {
    // Taken and cleared in one step, before any early return, so that a failed build or a closed
    // project does not make the next foreign build look like this window's own.
    const bool isOwn = std::exchange(m_awaitsBuild, false);
    if (!m_bench.storage.isOpen())
        return;
    // Comes before the test for an empty folder, as a run without a build may have been recorded
    // too.
    readProjectOptions();
    if (buildFolder.isEmpty())
        return;
    // `m_choice` describes only what was started here, so a build of somebody else must not be
    // deployed with its platform and stores.
    if (const PlatformTypeDef* platform = chosenPlatform();
        platform && isOwn && m_choice.params.settings.exportCurrentLayoutOnly)
        deploy(QDir::cleanPath(buildFolder), *platform);
    showEndExportDialog(buildFolder);
}

// Makes a playable folder from the build, adds what the platform needs, and passes it on to the
// deploy tool or, without one, to the viewer. Each step needs the files of the step before, so the
// first failure is shown and ends the work.
void ExportCommands::deploy(const QString& buildFolder, const PlatformTypeDef& platform) {
    const Result<QString> folder =
        exporting::makePlayableFolder(buildFolder, platform.pv, m_bench.settings.icf, m_bench.prompts);
    if (!folder)
        return showError(m_bench.prompts, reasonOf(folder));
    if (platform.id == exporting::platform::kWindows) {
        if (const Status added = exporting::addWindowsPlayer(*folder); !added)
            return showError(m_bench.prompts, reasonOf(added));
    }
    if (const QString path = *folder + "/platforms.ini"; !writePlatformsIni(path, platform, m_choice.stores))
        return showError(m_bench.prompts, message(Message::NamedFileNotOpen).arg(path));

    const EditorOptions& options = m_bench.settings.editor;
    // The deploy tool is optional. An empty path or one that names no file leads to playing the
    // build here.
    if (!QFileInfo(options.deployToolPath).isFile())
        return play(*folder, platform);
    const QStringList arguments{"--jsonDir", options.deployConfigDir, "--exportDir", *folder};
    static_cast<void>(m_bench.starter.startDetached(
        {options.deployToolPath, arguments, QFileInfo(options.deployToolPath).absolutePath()}));
    writeLog(options.deployToolPath + ' ' + arguments.join(' '));
}

// Starts the viewer with the build folder as its working directory, and passes no arguments.
void ExportCommands::play(const QString& folder, const PlatformTypeDef& platform) {
    // The textures of a build for another system may be in a format that only its players read.
    const bool isForThisSystem = platform.os == QSysInfo::kernelType() || platform.os == QSysInfo::productType();
    if (!isForThisSystem || exporting::needsOtherPlayer(m_choice.params.settings))
        return;
    if (!m_bench.starter.startDetached({viewerDir() + programFileName(Program::Viewer), {}, folder}))
        showError(m_bench.prompts, message(Message::ViewerNotStarted));
}

void ExportCommands::showEndExportDialog(const QString& buildFolder) {
    // Not what the settings say: the default build has a folder of its own, and another editor may have started this.
    const QString exportRoot = QFileInfo(QDir::cleanPath(buildFolder)).path();
    // The helper's path is handed over only for an incremental export; otherwise the dialog gets
    // an empty one.
    EndExportDialog dialog(
        exportRoot, m_choice.params.settings.incrementalExport ? m_bench.settings.editor.exportHelperPath : QString(),
        QDir::cleanPath(m_bench.settings.project.lastResourceExportProjectPath), &m_bench.window);
    connect(&dialog, &EndExportDialog::folderWanted, this, [this](const QString& path) {
        if (const Status opened = openFolder(toPath(path)); !opened)
            m_bench.prompts.warn({}, reasonOf(opened));
    });
    connect(&dialog, &EndExportDialog::resourcesProjectWanted, this,
            [this](const QString& path) { m_bench.editors.callAssetComposer(kNoId, path); });
    dialog.exec();
}

} // namespace tessarine::level
