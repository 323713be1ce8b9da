/*
 * Builds the widgets of the main window once, lays them out and hangs the shared actions into its
 * menus and tool bar. The constructor's initializers create the widgets, mostly without a parent;
 * arrangeWidgets, fillMenus and fillToolBar then place them, which makes them descendants of the
 * window, so the reference members stay valid while it lives. The tree goes in the centre, the
 * viewer to the right and the property panels below.
 */
#include "assetcomposer/app/MainForm.h"

#include "assetcomposer/app/PanelScrollArea.h"
#include "common/ui/Icons.h"

#include <QMenuBar>
#include <QToolBar>

namespace tessarine::assets {

namespace {

constexpr int kTreeWidth = 250;
constexpr QSize kLeastViewerSize(400, 194);
constexpr int kLargestPanelHeight = 400;

// Docks and the central area take a widget, not a layout. setLayout also makes the widgets in the
// layout children of the new one.
QWidget* holding(QLayout* content) {
    auto* widget = new QWidget;
    widget->setLayout(content);
    return widget;
}

} // namespace

// Members are initialized in the order of their declaration in the header, whatever the order
// here: window has to stay before actions, and scrollArea before viewer, as each is read by the
// other.
MainForm::MainForm(QMainWindow& mainWindow, Prompts& prompts)
    : window(mainWindow), actions(window), platforms(*comboBox("platformsInfo", {})), tree(*new QProjectTreeView),
      viewerDock(*named<QDockWidget>("uiDockWidget", translated("Image Viewer"))),
      showImageMode(*named<QLabel>("showImageMode")), fontPreview(*named<QTextBrowser>("uiFontPreview")),
      scrollArea(*new TImageViewerScrollArea), viewer(scrollArea.viewer()),
      panelDock(*named<PanelDock>("mainEditStackedDockWidget", translated("Properties"))),
      panels(*new PropertyPanels(prompts)), recentProjects(*new QMenu(translated("Recent projects..."), &window)),
      toolBar(*named<QToolBar>("mainToolBar")) {
    window.setWindowIcon(icon("asset-composer"));
    arrangeWidgets();
    fillMenus();
    fillToolBar();

    // These keys are about the tree alone: Del in an animation's frame list must not delete the animation.
    actions.addTo(tree, {Act::Delete, Act::Cut, Act::Paste});
    // The context belongs to the shared action, so it also holds for Delete in the Edit menu and
    // the tool bar: clicking there still works, but the key needs the focus on a widget that has
    // the action.
    for (QAction* action : tree.actions())
        action->setShortcutContext(Qt::WidgetShortcut);
}

void MainForm::arrangeWidgets() {
    platforms.setToolTip(translated("Platform"));
    window.setCentralWidget(holding(column({&platforms, &tree})));
    // centralWidget() is null until the line above has run.
    window.centralWidget()->setMinimumWidth(kTreeWidth);

    viewerDock.setWidget(holding(column({&showImageMode, &fontPreview, &scrollArea})));
    viewerDock.setAllowedAreas(Qt::RightDockWidgetArea);
    viewerDock.setMinimumSize(kLeastViewerSize);
    window.addDockWidget(Qt::RightDockWidgetArea, &viewerDock);
    // The font preview and the picture share one place, and the picture starts there.
    fontPreview.hide();

    panelDock.setWidget(new PanelScrollArea(panels));
    panelDock.setMaximumHeight(kLargestPanelHeight);
    window.addDockWidget(Qt::BottomDockWidgetArea, &panelDock);
    // hide() sends no close event, so PanelDock does not take this for the user's wish, and showIf
    // can still bring the dock up.
    panelDock.hide();
    // Later, when the tree has its new height.
    QObject::connect(
        &panelDock, &QDockWidget::visibilityChanged, &tree, [this] { tree.scrollTo(tree.currentIndex()); },
        Qt::QueuedConnection);
}

void MainForm::fillMenus() {
    using enum Act;
    // Returns the menu so that a caller can add what is not in Actions.
    const auto addMenu = [this](const char* title, const std::vector<Act>& ids) {
        QMenu* menu = window.menuBar()->addMenu(translated(title));
        actions.addTo(*menu, ids);
        return menu;
    };
    // insertMenu puts the recent projects before OpenProject, thus between it and NewProject.
    addMenu("Project", {NewProject, OpenProject, OpenExportedProject, OpenLastExport, Separator, ProjectOptions,
                        Separator, CloseProject, Separator, Exit})
        ->insertMenu(&actions[OpenProject], &recentProjects);
    addMenu("Edit", {AddRootBase, AddImages, AddImagesWithParams, AddAnimation, AddSounds, AddVideos, AddMagicParticles,
                     AddConfig, ImportTilesConfig, Delete, Separator, Options});
    addMenu("View", {AlwaysOnTop, ShowLastExportTextures, ShapeEditor})
        ->addActions({viewerDock.toggleViewAction(), panelDock.toggleViewAction()});
    addMenu("Resources Updates", {CheckUsedResources, DeleteUnusedResources, CheckMasks, UpdateMasks, UpdateModelFids,
                                  RemoveNotAdded, CropOldProject, CheckResourcesExist, Separator, MakeAllDynamic,
                                  MakeAllNotDynamic, Separator, ExportAtlases, Analyser});
    addMenu("Help", {Help, About});
}

void MainForm::fillToolBar() {
    using enum Act;
    actions.addTo(toolBar, {NewProject, OpenProject, Separator, ShowLastExportTextures, Separator, Save, Separator});
    actions.addTo(toolBar, {AddImages, AddImagesFromFolder, AddAnimation, AddSounds, AddVideos, AddFonts, Add3DModel,
                            AddMagicParticles, AddConfig, Separator});
    actions.addTo(toolBar, {CreateContainer, CreateFolder, Delete, FindItem});
    toolBar.setMovable(false);
    // The window's own context menu lists the tool bars by these actions; a tool bar hidden there
    // would have no entry in the View menu to bring it back.
    toolBar.toggleViewAction()->setVisible(false);
    window.addToolBar(&toolBar);
}

} // namespace tessarine::assets
