#pragma once

#include "common/environment/FileChooser.h"
#include "common/environment/ProcessStarter.h"
#include "levelcomposer/link/EditorDataTransfer.h"
#include "levelcomposer/mainwindow/workbench/BaseReloader.h"
#include "levelcomposer/mainwindow/workbench/EditorLauncher.h"
#include "levelcomposer/mainwindow/workbench/ProjectSession.h"
#include "levelcomposer/mainwindow/workbench/WindowActions.h"
#include "levelcomposer/properties/PanelContext.h"
#include "levelcomposer/tree/core/Project.h"

#include <functional>

class QBoxLayout;
class QMainWindow;

namespace tessarine::level {

class ObjectEditorDialogs;
class ProjectPropertyBrowser;
class ProjectTreeView;
class SceneView;
class ToolButtonAcceptingDrop;

/// All that a group of commands can reach in the main window. A group is a `QObject` that is built from this, attaches
/// itself to its actions and is listed in commands/CommandGroups.cpp. It is destroyed before any of these.
struct Workbench {
    /// The parent of dialogs.
    QMainWindow& window;
    WindowActions& actions;

    Prompts& prompts;
    FileChooser& files;
    ProcessStarter& starter;
    EditorDataTransfer& link;

    EditorSettings& settings;
    ProjectDocument& document;
    ProjectDataManager& storage;
    Project& project;
    ProjectSession& session;
    BaseReloader& bases;
    EditorLauncher& editors;

    PanelContext panelContext;
    ProjectTreeView& tree;
    ProjectPropertyBrowser& properties;
    ObjectEditorDialogs& objectEditors;
    SceneView& scene;
    /// Its click triggers `Action::FindTextResource`.
    ToolButtonAcceptingDrop& findTextButton;
    /// The column of the scene view and the comment box; a widget added to it stands below them.
    QBoxLayout& centralLayout;

    /// What the property panel's import of a hidden-object configuration does; see `PanelHost::importHiddenConfig`.
    std::function<QString()>& importHiddenConfig;
};

} // namespace tessarine::level
