#include "assetcomposer/app/TAssetComposer.h"

#include "assetcomposer/app/dialogs/TOptionsDialog.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/commands/ResourceChecks.h"
#include "assetcomposer/views/OwnSettings.h"
#include "common/environment/StoredSettings.h"
#include "common/ui/AboutDialog.h"
#include "common/ui/FloatingPanels.h"
#include "common/ui/Icons.h"
#include "common/ui/OpenEditor.h"
#include "common/ui/Windows.h"

#include <QApplication>
#include <QCloseEvent>
#include <QDebug>
#include <QMenuBar>
#include <QStatusBar>
#include <QTimer>
#include <QToolBar>

namespace tessarine::assets {

namespace {

constexpr char kBuild[] = "2014.06.26-1";
constexpr char kWindowKeys[] = "MainWindow/";
constexpr char kViewerKeys[] = "ImageViewer/";
constexpr int kStateVersion = 2;
constexpr QSize kFirstSize(1100, 760);
constexpr int kTreeWidth = 300;
constexpr int kCatchUpIntervalMs = 500;

} // namespace

TAssetComposer::TAssetComposer(const Services& services)
    : m_session(services.prompts, services.clock, services.link), m_form(*this, services.prompts),
      m_link(services.link, m_session, isUserBusy), m_bench{m_form,     m_session,        m_selection,   m_adder,
                                                            m_progress, services.prompts, services.files},
      m_utilities(
          services.prompts, services.starter, [this] { return utilityArguments(); }, this) {
    bindWindowActions();
    restoreLayout();
    UserOptions::read().applyTheme(m_session.options());
    loadUtilitiesMenu();
    menuBar()->addMenu(&m_utilities);

    connect(&m_selection, &SelectionPresenter::changed, this, &TAssetComposer::UpdateUi);
    connect(&m_session, &ProjectSession::stateChanged, this, &TAssetComposer::UpdateUi);
    connect(&m_treeActions, &TreeActions::cutListChanged, this, &TAssetComposer::UpdateUi);
    connect(&m_session, &ProjectSession::projectChanged, this, &TAssetComposer::showProjectInStatusBar);
    connect(&m_session, &ProjectSession::editsWanted, this, [this] {
        commitOpenEditor(m_form.tree, AfterCommit::KeepEditor);
        commitOpenEditor(m_form.panels.animation->orderTable(), AfterCommit::KeepEditor);
    });
    connect(&m_session, &ProjectSession::editsWanted, m_form.panels.font, &TFontPropertiesWidget::commitPendingEdit);
    connect(statusBar(), &QStatusBar::messageChanged, this, [this](const QString& message) {
        if (message.isEmpty() && m_session.project())
            showProjectInStatusBar();
    });
    connect(&m_link, &EditorDataTransfer::stopEditor, this, &TAssetComposer::stopped);
    connect(&m_link, &EditorDataTransfer::editorOnTop, this, [this] {
        if (!m_form.actions[Act::AlwaysOnTop].isChecked())
            comeToFront(*this);
    });
    connect(&m_link, &EditorDataTransfer::resourcesChanged, &m_selection, &SelectionPresenter::refreshUnlessEditing);

    // The last edits of a burst reach the other programs even if no further edit follows.
    auto* timer = new QTimer(this);
    connect(timer, &QTimer::timeout, this, &TAssetComposer::catchUp);
    timer->start(kCatchUpIntervalMs);
    // The user may be on the way to LevelComposer, to play or export the game.
    connect(qApp, &QApplication::applicationStateChanged, this, [this](Qt::ApplicationState state) {
        if (state != Qt::ApplicationActive && !isUserBusy())
            m_session.saveOwedChanges();
    });
    UpdateUi();
}

TAssetComposer::~TAssetComposer() {
    // The user has been asked about a pivot before it came to this.
    disconnect(&m_session, &ProjectSession::aboutToClose, &m_selection, nullptr);
    qApp->disconnect(this);
    m_session.closeProject();
}

void TAssetComposer::start(const CommandLine& commandLine) {
    if (commandLine.exported)
        m_session.openExportedProject(commandLine.projectFile);
    else
        m_projectCommands.openAtStart(commandLine.projectFile);

    if (commandLine.saveMode != CommandLine::SaveMode::None)
        qDebug() << "setSaveAndExitFromArg" << static_cast<int>(commandLine.saveMode);
    if (TProject* project = m_session.project(); project && !project->isExported()) {
        if (commandLine.saveMode == CommandLine::SaveMode::SaveBase)
            project->saveBases();
        else if (commandLine.saveMode == CommandLine::SaveMode::RecreateMasks)
            recreateMasks(*project);
    }
    if (commandLine.port > 0)
        qDebug() << "setPortFromArg" << commandLine.port;
    if (commandLine.itemId) {
        // LevelComposer means the game's base.
        TRootBase* base = m_session.project() ? m_session.project()->gameBase() : nullptr;
        m_findDialog.goToMatch(
            {.mode = TFindParams::Mode::Id, .text = QString::number(*commandLine.itemId), .start = base});
    }
}

bool TAssetComposer::event(QEvent* event) {
    if (event->type() == QEvent::WindowActivate) {
        m_returned = true;
        QTimer::singleShot(0, this, &TAssetComposer::catchUp);
    }
    return QMainWindow::event(event);
}

void TAssetComposer::catchUp() {
    if (isUserBusy())
        return;
    if (std::exchange(m_returned, false) && !m_projectCommands.readOutsideChanges())
        m_returned = true;
    m_session.catchUpOnSaves();
}

void TAssetComposer::closeEvent(QCloseEvent* event) {
    if (!m_session.mayLeaveProject()) {
        event->ignore();
        return;
    }

    OwnSettings store;
    store.setValue(kWindowKeys + QString("state"), saveState(kStateVersion));
    storePlace(*this, store, kWindowKeys);
    store.setValue("last_dir", programFolder());
    if (const TProject* project = m_session.project()) {
        // The next start opens it for editing, which would spoil an export.
        if (!project->isExported()) {
            store.setValue("last_project", project->folder());
            store.setValue("last_game", m_session.levelComposerProjectFile());
        }
        storePlace(m_form.viewerDock, store, kViewerKeys);
    }
}

void TAssetComposer::resizeEvent(QResizeEvent* event) {
    QMainWindow::resizeEvent(event);
    // A main window gives new room to its central widget, but here the viewer can use it better than the tree.
    if (event->oldSize().isValid()) {
        const int growth = event->size().width() - event->oldSize().width();
        if (growth > 0)
            resizeDocks({&m_form.viewerDock}, {m_form.viewerDock.width() + growth}, Qt::Horizontal);
    }
}

void TAssetComposer::bindWindowActions() {
    const Actions& actions = m_form.actions;
    actions.bind(Act::Exit, this, &QWidget::close);
    actions.bind(Act::Options, this, &TAssetComposer::ShowOptions);
    actions.bind(Act::AlwaysOnTop, this, [this](bool on) { setStaysOnTop(*this, on); });
    actions.bind(Act::FindItem, &m_findDialog, &FindItemDialog::prepare);
    actions.bind(Act::Analyser, &m_analyser, &AnalyserDialog::showForProject);
    actions.bind(Act::Help, this, [this] { openHelpPage("asset-composer.md", this); });
    actions.bind(Act::About, this, &TAssetComposer::showAbout);
}

void TAssetComposer::restoreLayout() {
    const OwnSettings store;
    resize(withinScreen(*this, {QPoint(), kFirstSize}).size());
    restorePlace(*this, store, kWindowKeys);
    const QSize viewerSize = store.value(kViewerKeys + QString("size"), size() - QSize(kTreeWidth, 0)).toSize();
    resizeDocks({&m_form.viewerDock}, {viewerSize.width()}, Qt::Horizontal);
    restoreState(store.value(kWindowKeys + QString("state")).toByteArray(), kStateVersion);
    // Only the places come back. The panel comes with what it shows.
    m_form.viewerDock.show();
    m_form.panelDock.showIf(false);
    keepPanelsInFront(*this);
    const int iconSize = m_session.options().toolbarIconSize;
    m_form.toolBar.setIconSize({iconSize, iconSize});
}

void TAssetComposer::UpdateUi() {
    const TProject* project = m_session.project();
    const EditMode mode = m_session.mode();
    const TTreeItem* current = m_form.tree.currentTreeItem();
    const TTreeItem* shown = m_selection.shown();
    const int selectedCount = m_form.tree.selectedItems().size();
    m_form.actions.updateActionStates({
        .hasProject = project != nullptr,
        .mode = mode,
        .hasFolder = m_selection.currentFolder() != nullptr,
        .hasSelection = selectedCount > 0,
        .atBase = !current || current->parent() == project,
        .imageShown = shown && shown->type() == ItemType::Image && selectedCount <= 1,
        .hasCutItems = m_treeActions.hasCutItems(),
        .hasLevelComposerProject = !m_session.levelComposerProjectFile().isEmpty(),
    });
    m_form.actions[Act::ShowLastExportTextures].setChecked(mode == EditMode::Limited);
    const bool outdated = project && project->gameBase() && !project->gameBase()->validExport();
    m_form.actions[Act::ExportAtlases].setIcon(icon(outdated ? "export-outdated" : "export"));

    m_form.tree.setEnabled(project != nullptr);
    m_form.tree.projectModel().allowEditing(mode != EditMode::ReadOnly, mode == EditMode::Normal);
    m_form.panels.setEnabled(project && mode != EditMode::ReadOnly);

    QStringList title{"Asset Composer", kBuild};
    if (project)
        title << project->projectFile();
    if (mode == EditMode::ReadOnly)
        title << "(read-only)";
    setWindowTitle(title.join(' '));
}

void TAssetComposer::showProjectInStatusBar() {
    statusBar()->showMessage(m_session.project() ? m_session.project()->projectFile() : QString());
}

void TAssetComposer::loadUtilitiesMenu() {
    m_utilities.createMenu(readUtilities(OwnSettings()), {&m_form.actions[Act::UpdateImage]});
}

QStringList TAssetComposer::utilityArguments() const {
    const auto* resource = dynamic_cast<TBaseResource*>(m_form.tree.currentTreeItem());
    const bool hasFile = resource && (resource->type() == ItemType::Image || resource->type() == ItemType::Config);
    return {hasFile ? resource->filePath() : QString("")};
}

void TAssetComposer::ShowOptions() {
    if (TOptionsDialog(m_session.options(), this).exec() != QDialog::Accepted)
        return;
    OwnSettings own;
    checkStored(own, m_session.context().prompts);
    m_viewerCommands.ReadViewSettings();
    loadUtilitiesMenu();
}

void TAssetComposer::showAbout() {
    AboutDialog dialog(this);
    if (m_session.project())
        dialog.setProjectPath(m_session.project()->projectFile());
    dialog.exec();
}

} // namespace tessarine::assets
