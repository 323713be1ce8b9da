/*
 * Holds the parts of LevelComposer's window as members whose order matters. The storage from
 * outside comes first, then the project and its session, the panels, the actions with menus and
 * docks, and last the Workbench with the commands that work through it. Construction runs down
 * this list and destruction runs up it. Members without an initializer here are set in the
 * constructor, mostly because they need something from Services.
 */
#pragma once

#include "common/ui/DialogProgress.h"
#include "levelcomposer/dialogs/items/CreateItemDialog.h"
#include "levelcomposer/dialogs/project/SessionDialogs.h"
#include "levelcomposer/mainwindow/CommentEdit.h"
#include "levelcomposer/mainwindow/LayoutComboBox.h"
#include "levelcomposer/mainwindow/RecentProjectsMenu.h"
#include "levelcomposer/mainwindow/WindowDocks.h"
#include "levelcomposer/mainwindow/WindowMenus.h"
#include "levelcomposer/mainwindow/WindowPanelHost.h"
#include "levelcomposer/mainwindow/commands/CommandGroups.h"
#include "levelcomposer/mainwindow/commands/DebuggerCommands.h"
#include "levelcomposer/mainwindow/commands/SettingsCommands.h"
#include "levelcomposer/properties/DraggableScenObjectsList.h"
#include "levelcomposer/properties/ObjectEditorDialogs.h"
#include "levelcomposer/properties/ProjectPropertyBrowser.h"
#include "levelcomposer/sceneview/SceneView.h"
#include "levelcomposer/sceneview/ToolButtonAcceptingDrop.h"
#include "levelcomposer/tree/ProjectTreeView.h"

#include <QMainWindow>

namespace tessarine::level {

/// LevelComposer's window. It owns the controller, the panels and the commands, and only wires them together.
class MainWindow : public QMainWindow {
    Q_OBJECT

public:
    /// What the program, or a test, gives the window. All of it outlives the window.
    struct Services {
        /// Brings the document, the settings and the prompts with it.
        ProjectDataManager& storage;
        ObjectTypeSets& sets;
        ProjectLink& link;
        FileChooser& files;
        ProcessStarter& starter;
    };

    explicit MainWindow(const Services& services);
    ~MainWindow() override;

    // Gives outside code the way to the session and the other parts; the program opens its first
    // project through it. The reference is good only as long as the window lives.
    [[nodiscard]] const Workbench& workbench() const { return m_bench; }

protected:
    void closeEvent(QCloseEvent* event) override;
    void changeEvent(QEvent* event) override;

private:
    QBoxLayout& createCentralColumn();
    [[nodiscard]] CurrentProperty currentProperty() const;
    void connectProjectActions();
    void connectToolActions();
    void connectPanels();
    void connectState();
    void applyToolBarSize();
    // Puts itself off and tries again later while the project or a dialog is busy.
    void stopRequest();

    [[nodiscard]] WindowState state() const;
    void updateUI();
    void updateUsersInfo();

    // In the order in which they are built: each stands on those above it.
    ProjectDataManager& m_storage;
    EditorSettings& m_settings = m_storage.context().settings;
    ProjectDocument& m_document = m_storage.context().document;
    // The recent projects menu and the docks work on this store by reference, so it has to stay
    // above them.
    std::unique_ptr<QSettings> m_store = openSettings(Program::LevelComposer, m_settings.editor.buildSuffix());
    Project m_project{m_storage};
    EditorDataTransfer m_link;
    // The QMainWindow base is complete at this point, so the window can be passed on as a widget,
    // although its later members do not exist yet.
    DialogProgress m_progress{this, DialogProgress::Cancel::NotOffered};
    SessionDialogs m_dialogs;
    ProjectSession m_session;
    ProjectUpdater m_updater{m_project, m_session};
    LoadedResources m_resources{m_storage.resources()};
    BaseReloader m_bases{m_storage, m_resources, m_session, m_link};
    ViewerLauncher m_viewer;
    EditorLauncher m_editors;

    WindowPanelHost m_host{m_project, m_session, m_viewer, m_editors, m_bases, m_link};
    PanelContext m_panelContext{m_document, m_settings.editor, m_resources, m_host};
    CreateItemDialogs m_itemDialogs{this};
    TreeCommands m_treeCommands{m_project, m_itemDialogs};
    ProjectTreeView m_tree{m_treeCommands};
    TreeActions m_treeActions{m_treeCommands, m_tree};
    LayoutComboBox m_layoutBox{m_project};
    ObjectEditorDialogs m_objectEditors{m_panelContext, this};
    ProjectPropertyBrowser m_properties{m_panelContext, m_objectEditors};
    DraggableScenObjectsList m_draggableObjects{m_host};
    // Stays above m_menus, which asks it for its commands while being built.
    SceneView m_scene{m_panelContext, m_objectEditors};
    CommentEdit m_comment{m_project};
    ToolButtonAcceptingDrop m_findTextButton{m_panelContext};

    WindowActions m_actions{*this};
    RecentProjectsMenu m_recentProjects{*m_store};
    WindowMenus m_menus{*this, m_actions, m_treeActions, m_scene.commands(), m_recentProjects};
    // The docks take these four widgets into their own layouts and so become their parents in Qt's
    // sense. The widgets remain members, destroyed before the window deletes its children.
    WindowDocks m_docks{*this, *m_store, {&m_layoutBox, &m_tree, &m_properties, &m_draggableObjects}};

    // Filled in the constructor with the parts above, the central column among them, so a part
    // that it names has to be declared before it.
    Workbench m_bench;
    SettingsCommands m_settingsCommands;
    DebuggerCommands m_debugger{m_bench};
    // Declared last and so destroyed first, while everything the commands reach through m_bench
    // still exists.
    CommandGroups m_commandGroups = createCommandGroups(m_bench);
};

} // namespace tessarine::level
