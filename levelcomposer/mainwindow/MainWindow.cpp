/*
 * Joins the project, the session, the panels and the commands of LevelComposer into one window.
 * Actions are bound to the objects that carry them out, and signals that tell of a changed state
 * lead to updateUI, which takes a fresh snapshot from state() and sets actions, title and cursor
 * from it. Closing runs through closeEvent, whether the user or a request over the link asks for
 * it, and the session has the last word there.
 */
#include "levelcomposer/mainwindow/MainWindow.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/ui/FloatingPanels.h"
#include "common/ui/PlainTexts.h"
#include "levelcomposer/editors/SpecialEditors.h"
#include "project/model/Messages.h"

#include <QApplication>
#include <QBoxLayout>
#include <QCloseEvent>
#include <QMenuBar>
#include <QScreen>
#include <QStatusBar>
#include <QTimer>
#include <QToolTip>

namespace tessarine::level {

// Members are initialized in the header's order, whatever the order here. The lambda for m_editors
// reads m_properties, which is built later, so it must not be called during construction. By the
// time m_bench calls createCentralColumn, m_scene and m_comment exist.
MainWindow::MainWindow(const Services& services)
    : m_storage(services.storage), m_link(services.link, m_storage),
      m_dialogs(*this, m_settings, m_project.prompts(), services.files, m_link),
      m_session(m_project, m_link, m_dialogs, services.files, m_progress),
      m_viewer(m_project, m_session, m_updater, services.link, m_dialogs, services.starter),
      m_editors(m_storage, m_link, services.starter, [this] { return currentProperty(); }),
      m_bench{.window = *this,
              .actions = m_actions,
              .prompts = m_project.prompts(),
              .files = services.files,
              .starter = services.starter,
              .link = m_link,
              .settings = m_settings,
              .document = m_document,
              .storage = m_storage,
              .project = m_project,
              .session = m_session,
              .bases = m_bases,
              .editors = m_editors,
              .panelContext = m_panelContext,
              .tree = m_tree,
              .properties = m_properties,
              .objectEditors = m_objectEditors,
              .scene = m_scene,
              .findTextButton = m_findTextButton,
              .centralLayout = createCentralColumn(),
              .importHiddenConfig = m_host.hiddenConfigImporter},
      m_settingsCommands(m_bench, services.sets) {
    setObjectName("MainWindow");
    registerSpecialEditors(m_objectEditors, {m_panelContext, m_storage, services.files});
    connectProjectActions();
    connectToolActions();
    connectPanels();
    connectState();
    applyToolBarSize();
    // Comes after the docks and tool bars are built, since a stored arrangement can only be
    // applied to parts that exist.
    m_docks.readWindowSettings();
    keepPanelsInFront(*this);
    m_tree.setFocus();
    // The connections report only later changes, so the first state has to be fetched by hand.
    updateUI();
}

// Without this, a signal sent while the members are being destroyed could run updateUI, which
// reads members that are already gone. The application object outlives the window, so its state
// changes could arrive then too.
MainWindow::~MainWindow() {
    // The members go before the window's own connections do.
    for (const QObject* source :
         std::initializer_list<const QObject*>{&m_project, &m_session, &m_document, &m_scene, qApp})
        source->disconnect(this);
    writeLog(1, "End Log");
}

// Runs from the initializer of m_bench, before the constructor's body. The scene has the stretch
// factor and takes the free height. Both widgets get the central widget as parent but stay
// members: they are destroyed before the window deletes its children, and leave their parent as
// they go.
QBoxLayout& MainWindow::createCentralColumn() {
    setCentralWidget(new QWidget);
    auto* column = new QVBoxLayout(centralWidget());
    column->setContentsMargins(2, 2, 0, 0);
    column->addWidget(&m_scene, 1);
    column->addWidget(&m_comment);
    m_comment.hide();
    return *column;
}

// Gives a default CurrentProperty where no property is current. The launcher's lambda calls it
// anew each time, so it sees the present selection and value.
CurrentProperty MainWindow::currentProperty() const {
    const PropertyDef* def = m_properties.currentPropertyDef();
    return def ? CurrentProperty{def->code, m_properties.currentPropertyValue()} : CurrentProperty();
}

void MainWindow::connectProjectActions() {
    m_actions.on(Action::NewProject, &m_session, &ProjectSession::newProject);
    m_actions.on(Action::OpenProject, &m_session, &ProjectSession::chooseAndOpenProject);
    m_actions.on(Action::CloseProject, &m_session, &ProjectSession::closeProject);
    m_actions.on(Action::ReopenProject, &m_session, &ProjectSession::reopenProject);
    m_actions.on(Action::SaveProject, &m_session, &ProjectSession::saveOrExplain);
    m_actions.on(Action::SaveProjectSplit, &m_session, &ProjectSession::saveSplitProject);
    m_actions.on(Action::SaveProjectAs, &m_session, &ProjectSession::saveProjectAs);
    m_actions.on(Action::Exit, this, &QWidget::close);
    m_actions.on(Action::UpdateProject, &m_updater, &ProjectUpdater::updateProjectWithoutTimer);
    m_actions.on(Action::SaveNetProject, this, [this] {
        // The click may already have flipped the action's check mark. updateUI sets it again from
        // isInEditMode, so that the mark follows the project and not the click.
        m_project.changeTreeItemEditMode();
        updateUI();
    });
    connect(&m_recentProjects, &RecentProjectsMenu::projectChosen, &m_session, &ProjectSession::openProject);
    connect(&m_session, &ProjectSession::projectFileUsed, &m_recentProjects, &RecentProjectsMenu::setRecentProject);
}

void MainWindow::connectToolActions() {
    using Start = ViewerLauncher::Start;
    // Lambdas are used because runViewer is called both with and without a start mode, which a
    // single member pointer cannot express.
    m_actions.on(Action::RunViewer, this, [this] { m_viewer.runViewer(); });
    m_actions.on(Action::RunViewerTime, this, [this] { m_viewer.runViewer(Start::WithOptions); });
    m_actions.on(Action::RunViewerBat, this, [this] { m_viewer.runViewer(Start::ThroughScript); });
    m_actions.on(Action::SaveAndRunViewer, &m_viewer, &ViewerLauncher::saveAndRunViewer);
    m_actions.on(Action::DeleteTempData, &m_viewer, &ViewerLauncher::deleteTempData);
    m_actions.on(Action::RunAssetComposer, this, [this] { m_editors.callAssetComposer(); });
    m_actions.on(Action::RunTextComposer, this, [this] { m_editors.callTextComposer(); });
    m_actions.on(Action::UpdateResources, &m_bases, &BaseReloader::updateResources);
    m_actions.on(Action::UpdateTexts, &m_bases, &BaseReloader::updateTexts);
    m_actions.on(Action::OpenComment, this, [this](bool shown) {
        m_comment.setVisible(shown);
        // Else the comment would be typed over what is selected.
        if (shown)
            m_comment.setFocus();
    });
    m_actions.on(Action::ResetDocks, this, [this] { m_docks.reset(); });
    // Only the full screen flag changes. A maximized window keeps its maximized flag and returns
    // to that state afterwards.
    m_actions.on(Action::Fullscreen, this,
                 [this](bool on) { setWindowState(windowState().setFlag(Qt::WindowFullScreen, on)); });
    m_actions.on(Action::SwitchLogs, this, &setLogEnabled);
}

void MainWindow::connectPanels() {
    // The queued call opens the name editor only after the code that asked for it has returned to
    // the event loop, and not in the middle of a running command.
    connect(
        &m_treeActions, &TreeActions::nameWanted, &m_properties, [this] { m_properties.startEditing(kNameProperty); },
        Qt::QueuedConnection);
    m_host.connectPanels({m_tree, m_properties, m_objectEditors, m_scene});
    m_scene.attachToWindow(*this, *m_store);
    const auto showStatus = [this](const QString& text) { statusBar()->showMessage(text); };
    connect(&m_scene, &SceneView::statusMessage, statusBar(), showStatus);
    connect(&m_viewer, &ViewerLauncher::statusMessage, statusBar(), showStatus);
    connect(&m_properties, &ProjectPropertyBrowser::draggableListSceneChanged, &m_draggableObjects,
            &DraggableScenObjectsList::setScene);
    // In another project the listed ids would mean other objects.
    connect(&m_document, &ProjectDocument::currentLayoutChanged, &m_draggableObjects,
            [this] { m_draggableObjects.setScene(nullptr); });
    connect(&m_viewer, &ViewerLauncher::viewerLaunched, &m_debugger, &DebuggerCommands::viewerLaunched);
    m_treeActions.setDebuggerShown([this] { return m_debugger.isShown(); });

    m_findTextButton.setObjectName("findTextResourceToolButton");
    m_findTextButton.setDefaultAction(m_actions[Action::FindTextResource]);
    m_findTextButton.setAutoRaise(true);
    m_findTextButton.setFocusPolicy(Qt::NoFocus);
    m_menus.mainToolBar().addWidget(&m_findTextButton);
}

// Several sources lead to the same updateUI. As it computes everything anew, neither the order of
// the signals nor repeated ones matter.
void MainWindow::connectState() {
    connect(&m_project, &Project::stateChanged, this, &MainWindow::updateUI);
    connect(&m_session, &ProjectSession::stateChanged, this, &MainWindow::updateUI);
    connect(&m_document, &ProjectDocument::modifiedChanged, this, &MainWindow::updateUI);
    connect(&m_scene, &SceneView::buildingChanged, this, &MainWindow::updateUI);
    connect(&m_settingsCommands, &SettingsCommands::settingsChanged, this, &MainWindow::applyToolBarSize);
    connect(&m_link, &EditorDataTransfer::stopRequest, this, &MainWindow::stopRequest);
    // Hovering refreshes the list just before it is read, so the tool tip need not be kept up to
    // date in between.
    connect(m_actions[Action::UsersInfo], &QAction::hovered, this, &MainWindow::updateUsersInfo);
    connect(&m_session, &ProjectSession::projectOpened, this, &MainWindow::updateUsersInfo);
    connect(&m_updater, &ProjectUpdater::overdue, this,
            [this] { QToolTip::showText(geometry().center(), message(Message::CheckOthersChanges)); });
    connect(qApp, &QApplication::applicationStateChanged, this, [this](Qt::ApplicationState state) {
        if (state == Qt::ApplicationActive)
            m_bases.applicationActivated();
    });
}

// Tries icon sizes from the wanted one down to three quarters of it and keeps the first with which
// the bar fits the screen. With 32 wanted, it tries 32, 31 and so on to 24. The find button has an
// icon size of its own and must be set along with the bar, or the measured width would be wrong.
void MainWindow::applyToolBarSize() {
    constexpr int kFrame = 12;
    QToolBar& bar = m_menus.mainToolBar();
    const auto fitsWith = [&](int side) {
        bar.setIconSize({side, side});
        m_findTextButton.setIconSize({side, side});
        return bar.sizeHint().width() <= screen()->availableSize().width() - kFrame;
    };
    // Where slightly smaller icons bring all of them onto the screen, they are.
    const int wanted = m_settings.editor.toolbarIconSize;
    for (int side = wanted; side >= wanted * 3 / 4; --side) {
        if (fitsWith(side))
            return;
    }
    // Not even the smallest size fitted, and the last trial has left it set. This call puts the
    // wanted size back; its result does not matter.
    fitsWith(wanted);
}

// Answers a request over the link to end the program. While a question is open or work is going
// on, it only schedules itself again after kRetryMs, so the window is not closed underneath a
// running command. The timer is bound to the window, so a pending retry is dropped if the window
// goes first.
void MainWindow::stopRequest() {
    if (m_dialogs.isAsking() || m_session.isBusy() || m_project.isInCommand() || m_project.isUpdating())
        return QTimer::singleShot(ProjectSession::kRetryMs, this, &MainWindow::stopRequest);
    m_project.switchOffEditMode();
    // close() returns false when closeEvent refuses, and then the program goes on running.
    if (close())
        QCoreApplication::quit();
}

// Collects what the actions and the title depend on. Nothing is cached, so there is no copy to
// keep in step. The search for lost scenes stops at the first layout that has some, and other
// users are counted only where the storage is shared.
WindowState MainWindow::state() const {
    const auto hasLostScenes = [this](const auto& layout) {
        return !m_storage.getLostScenes(layout->getName()).isEmpty();
    };
    return {.ready = m_project.isReady(),
            .hasLayout = m_document.currentLayout() != nullptr,
            .multiUser = m_project.isMultiUser(),
            .readMode = m_project.isReadMode(),
            .updating = m_project.isUpdating(),
            .viewerMode = m_session.isViewerMode(),
            .itemSelected = m_project.singleItem() != nullptr,
            .sceneSelected = m_project.selectedObject() != nullptr,
            .building = m_scene.isBuilding(),
            .hasLostScenes = std::ranges::any_of(m_document.layouts(), hasLostScenes),
            .hasOtherUsers = m_storage.isShared() && m_storage.session().countOtherUsers() > 0,
            .projectName = m_storage.getProjectName(),
            .projectFile = m_storage.getProjectFilePath()};
}

// Applies one snapshot to the whole window, so that actions, title and cursor cannot disagree. It
// may be called at any time after construction and as often as needed.
void MainWindow::updateUI() {
    const WindowState now = state();
    m_actions.update(now);
    writeLog(ProjectSession::kSaveLogLevel,
             QString("updateUI save disabled loadAndAvailableAndHaveLayout:%1,viewer_mode:%2")
                 .arg(now.ready && now.hasLayout)
                 .arg(now.viewerMode));
    m_actions[Action::SaveNetProject]->setChecked(m_project.isInEditMode());
    // The scene's buildingChanged signal brings the next call, which enables both again when the
    // building ends.
    menuBar()->setEnabled(!now.building);
    m_menus.mainToolBar().setEnabled(!now.building);
    m_layoutBox.setEnabled(isMet(Needs::Project, now));
    setWindowTitle(windowTitleFor(now));
    // A shared project is written as it is changed.
    setWindowModified(m_document.isModified() && !now.multiUser);
    if (m_session.isBusy() || now.updating)
        setCursor(Qt::WaitCursor);
    else
        unsetCursor();
}

void MainWindow::updateUsersInfo() {
    writeLog(kStepLogLevel, "MainWindow::updateUsersInfo start");
    // The session is asked only where the storage is shared; otherwise the list of others is
    // empty.
    const QStringList others = m_storage.isShared() ? m_storage.session().getUsersInfoFiles() : QStringList();
    writeLog(kStepLogLevel, others.isEmpty() ? "There are no other users" : "There are other users");
    m_actions[Action::UsersInfo]->setToolTip(plainToolTip(usersInfoText(others)));
    writeLog(kStepLogLevel, "MainWindow::updateUsersInfo end");
}

// The question about an unfinished building comes first: if it is refused, nothing has been
// written or closed. Settings are written before the session closes, so they are kept even when
// closeForExit refuses and the window stays open.
void MainWindow::closeEvent(QCloseEvent* event) {
    if (!m_scene.mayDiscardBuilding())
        return event->ignore();
    m_docks.writeWindowSettings();
    m_settings.editor.writeEditorOptions();
    event->setAccepted(m_session.closeForExit());
}

void MainWindow::changeEvent(QEvent* event) {
    if (event->type() == QEvent::LanguageChange) {
        m_actions.retranslate();
        m_menus.retranslate();
        m_docks.retranslate();
        m_dialogs.retranslate();
        // The title is composed in updateUI, so it has to be built again after the texts have
        // changed.
        updateUI();
    }
    QMainWindow::changeEvent(event);
}

} // namespace tessarine::level
