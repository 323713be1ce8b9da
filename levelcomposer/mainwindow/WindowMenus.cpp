/*
 * Builds the main window's menu bar and main tool bar out of actions that others have made. The
 * same QAction may stand in several places, so its enabled state and check mark stay in step
 * wherever it is shown. The constructor creates the tool bar, builds the menus, fills the tool
 * bar, hands some window actions to the tree and ends with retranslate(). Menus are born without
 * titles: createMenu() only notes each one beside its source text, and retranslate() turns these
 * notes into visible titles, at the start and whenever it is called again.
 */
#include "levelcomposer/mainwindow/WindowMenus.h"

#include <QCoreApplication>
#include <QMenuBar>

namespace tessarine::level {

namespace {

// Any null in an entry list is read as a separator, so an action that was never created would show
// up as a line in the menu and raise no error.
constexpr QAction* kSeparator = nullptr;

} // namespace

// The tool bar starts with an empty title, which retranslate() fills in. The window owns the tool
// bar, so m_toolBar is only a plain pointer to it.
WindowMenus::WindowMenus(QMainWindow& window, const WindowActions& own, TreeActions& tree,
                         const SceneViewActions& scene, QMenu& recentProjects)
    : m_window(window), m_toolBar(window.addToolBar(QString())) {
    createMenus(own, tree, scene, recentProjects);
    fillToolBar(own, tree, scene);

    // Gives the tree the actions that carry out these eight commands, so that it can offer them
    // itself. None of the eight is placed in a menu or on the tool bar here. SetSourcePosition is
    // the odd one, as its action comes from the scene view and not from the window.
    tree.setWindowAction(TreeCommand::ExportItem, own[Action::ExportItem]);
    tree.setWindowAction(TreeCommand::ImportItem, own[Action::ImportItem]);
    tree.setWindowAction(TreeCommand::ExportScreens, own[Action::ExportScreens]);
    tree.setWindowAction(TreeCommand::ImportScreens, own[Action::ImportScreens]);
    tree.setWindowAction(TreeCommand::SetSourcePosition, scene.setSourcePosition);
    tree.setWindowAction(TreeCommand::ToggleBreakpoints, own[Action::ToggleEveryStateBreakpoint]);
    tree.setWindowAction(TreeCommand::RequestDebugData, own[Action::RequestDebugData]);
    tree.setWindowAction(TreeCommand::HighlightObject, own[Action::DebuggerHighlightObject]);
    // Has to come last: it reaches only the menus already noted in m_menus, and until it runs they
    // have no titles.
    retranslate();
}

void WindowMenus::createMenus(const WindowActions& own, const TreeActions& tree, const SceneViewActions& scene,
                              QMenu& recentProjects) {
    using enum Action;
    // This menu is made by the caller and does not pass through createMenu(), so it is noted by
    // hand to get its title. Its pointer is kept, so the menu must live as long as retranslate()
    // may be called.
    m_menus.emplace_back(&recentProjects, QT_TRANSLATE_NOOP("MainWindow", "Recent projects..."));
    QMenuBar* bar = m_window.menuBar();
    // A menu is put on the bar through its own action, whose text follows the menu's title; that
    // is why it can be added before it has one. The order of these calls is the order of the menus
    // on the bar.
    bar->addAction(
        createMenu(QT_TRANSLATE_NOOP("MainWindow", "Project"),
                   {own[NewProject], own[OpenProject], recentProjects.menuAction(), own[CloseProject],
                    own[ReopenProject], kSeparator, own[SaveProject], own[SaveProjectSplit], own[SaveProjectAs],
                    kSeparator, own[ExportProject], kSeparator, own[ProjectOptions], kSeparator, own[Exit]}));
    bar->addAction(createMenu(QT_TRANSLATE_NOOP("MainWindow", "Edit"), {tree.action(TreeCommand::Copy),
                                                                        tree.action(TreeCommand::Cut),
                                                                        tree.action(TreeCommand::PasteInto),
                                                                        tree.action(TreeCommand::PasteAfter),
                                                                        tree.action(TreeCommand::PasteLinkInto),
                                                                        tree.action(TreeCommand::PasteLinkAfter),
                                                                        tree.action(TreeCommand::Delete),
                                                                        tree.action(TreeCommand::Undo),
                                                                        tree.action(TreeCommand::Redo),
                                                                        kSeparator,
                                                                        scene.toggleObjectScale,
                                                                        scene.toggleObjectRotation,
                                                                        scene.toggleObjectVertex,
                                                                        kSeparator,
                                                                        own[FindObject],
                                                                        own[FindAndReplaceObject],
                                                                        own[FindResIDInfo],
                                                                        own[FindTextResource],
                                                                        own[FindObjectDependences],
                                                                        kSeparator,
                                                                        own[FindResIDLinks],
                                                                        own[FindTextIDLinks],
                                                                        own[FindObjectIDLinks],
                                                                        kSeparator,
                                                                        own[SetupEditor]}));
    // The grid, guides, rulers and movement toggles are on the tool bar too. Both places hold the
    // same action, so a click in one changes the check mark in the other.
    bar->addAction(createMenu(QT_TRANSLATE_NOOP("MainWindow", "View"),
                              {scene.toggleGrid, own[OpenComment], scene.disableObjectMovements, scene.toggleGuides,
                               scene.toggleRulers, scene.deleteAllGuides, kSeparator, own[ResetDocks]}));
    bar->addAction(createMenu(QT_TRANSLATE_NOOP("MainWindow", "Viewer"),
                              {own[RunViewer], own[RunViewerTime], own[SaveAndRunViewer], kSeparator, own[RunViewerBat],
                               kSeparator, own[DeleteTempData]}));
    bar->addAction(createMenu(QT_TRANSLATE_NOOP("MainWindow", "Layouts"),
                              {own[AddNewLayout], own[DeleteLayout], kSeparator, tree.action(TreeCommand::NewFolder),
                               tree.action(TreeCommand::NewScreen)}));
    // Built ahead of Tools because its menu action is an entry of that menu, which makes it a
    // submenu. It is not added to the bar itself.
    QAction* special = createMenu(QT_TRANSLATE_NOOP("MainWindow", "Special"), {own[RecalculateHiddenObjectPivots]});
    bar->addAction(
        createMenu(QT_TRANSLATE_NOOP("MainWindow", "Tools"),
                   {own[RunAssetComposer], own[RunTextComposer], kSeparator, own[AnalyseResources],
                    own[CheckTextObjects], own[AnalyzeStateMachines], own[AnalyzeObjects], own[AnalyzeScreensImgs],
                    own[AnalyzeSharedResources], kSeparator, own[OpenDebug], kSeparator, own[Fullscreen], special}));
    bar->addAction(createMenu(QT_TRANSLATE_NOOP("MainWindow", "Help"),
                              {own[EditorHelp], own[ViewerHelp], own[Learning], kSeparator, own[AboutQt], own[About]}));
}

void WindowMenus::fillToolBar(const WindowActions& own, const TreeActions& tree, const SceneViewActions& scene) {
    using enum Action;
    // QMainWindow finds a tool bar by its object name when it saves and restores its state, so
    // this name must stay fixed and untranslated.
    m_toolBar->setObjectName("mainToolBar");
    // Some of these actions, such as SaveNetProject, UpdateProject, zoom100 and SwitchLogs, are in
    // none of the menus above, so dropping one here takes away its only place in this class.
    addEntries(*m_toolBar, {own[NewProject],
                            own[OpenProject],
                            own[ReopenProject],
                            own[SaveProject],
                            own[SaveNetProject],
                            own[UpdateProject],
                            scene.zoom100,
                            own[RunViewer],
                            own[RunViewerTime],
                            own[DeleteTempData],
                            own[RunAssetComposer],
                            own[RunTextComposer],
                            own[UpdateResources],
                            own[UpdateTexts],
                            own[AnalyseResources],
                            own[FindObject],
                            own[ObjectInfo],
                            own[UsersInfo],
                            kSeparator,
                            tree.action(TreeCommand::Undo),
                            tree.action(TreeCommand::Redo),
                            kSeparator,
                            scene.turboRender,
                            scene.moveSceneByMouse,
                            scene.toggleGrid,
                            scene.disableObjectMovements,
                            scene.toggleRulers,
                            scene.toggleGuides,
                            kSeparator,
                            own[OpenDebug],
                            own[OpenComment],
                            own[SwitchLogs]});
}

// The title must be a string literal or live as long as this object, since only the pointer is
// stored for later translation. The window is the menu's parent and deletes it.
QAction* WindowMenus::createMenu(const char* title, Entries entries) {
    auto* menu = new QMenu(&m_window);
    // Made from the untranslated title, so it is the same in every language: "Project" gives
    // "menuProject".
    menu->setObjectName(QString("menu") + title);
    addEntries(*menu, entries);
    m_menus.emplace_back(menu, title);
    return menu->menuAction();
}

// Serves menus and the tool bar alike, since both take their actions through QWidget.
void WindowMenus::addEntries(QWidget& widget, Entries entries) {
    for (QAction* entry : entries) {
        if (entry == kSeparator) {
            // Each separator needs an action of its own: a widget holds an action only once, so
            // adding a shared one again would just move it. The widget is its parent and deletes
            // it.
            entry = new QAction(&widget);
            entry->setSeparator(true);
        }
        widget.addAction(entry);
    }
}

// Always starts from the source texts and never from the titles on show, so it can be repeated
// after each change of language. The "MainWindow" context must match the one in QT_TRANSLATE_NOOP,
// or the lookup finds nothing and the source text is shown.
void WindowMenus::retranslate() {
    m_toolBar->setWindowTitle(QCoreApplication::translate("MainWindow", "Toolbar"));
    for (const auto& [menu, title] : m_menus)
        menu->setTitle(QCoreApplication::translate("MainWindow", title));
}

} // namespace tessarine::level
