#include "levelcomposer/mainwindow/workbench/WindowActions.h"

#include "common/ui/Icons.h"

#include <QCoreApplication>

namespace tessarine::level {

namespace {

/// Gives the texts of the table their translation context.
struct MainWindow {
    Q_DECLARE_TR_FUNCTIONS(MainWindow)
};

struct ActionRow {
    Action action;
    const char* name;
    const char* text;
    const char* icon;
    Needs needs = Needs::Nothing;
    const char* shortcut = "";
    const char* toolTip = "";
};

#define TEXT(text) QT_TRANSLATE_NOOP("MainWindow", text)
using enum Action;

constexpr ActionRow kActions[] = {
    {NewProject, "NewProject", TEXT("New Project"), "new", Needs::Nothing, "Ctrl+N"},
    {OpenProject, "OpenProject", TEXT("Open Project..."), "open", Needs::Nothing, "Ctrl+O"},
    {CloseProject, "CloseProject", TEXT("Close Project"), "close", Needs::Project, "Ctrl+W"},
    {ReopenProject, "ReopenProject", TEXT("Reopen Project"), "reopen", Needs::Project},
    {SaveProject, "SaveProject", TEXT("Save Project"), "save", Needs::Savable, "Ctrl+S"},
    {SaveProjectSplit, "SaveProjectSplit", TEXT("Save Project Split"), "save-split", Needs::Savable, "Ctrl+Alt+S",
     TEXT("Saves project split on screens and scenes")},
    {SaveProjectAs, "SaveProjectAs", TEXT("Save Project As..."), "save-as", Needs::Savable, "Ctrl+Shift+S"},
    {ExportProject, "ExportProject", TEXT("Export Project..."), "package", Needs::Exportable, "Ctrl+E"},
    {ProjectOptions, "ProjectOptions", TEXT("Project Options..."), "checklist", Needs::Options},
    {Exit, "Exit", TEXT("Exit"), "quit", Needs::Nothing, "Ctrl+Q"},

    {FindObject, "FindObject", TEXT("Find object..."), "find", Needs::Project, "Ctrl+F"},
    {FindAndReplaceObject, "FindAndReplaceObject", TEXT("Find and edit"), "edit", Needs::Project, "",
     TEXT("Edit properties")},
    {FindResIDInfo, "FindResIDInfo", TEXT("Find Res ID"), "image", Needs::Project, "", TEXT("Find Res ID Info")},
    {FindTextResource, "Findtextresource", TEXT("Find text resource"), "find-text", Needs::Project},
    {FindObjectDependences, "FindObjectDependences", TEXT("Find object dependences"), "graph-edge", Needs::Project,
     "Ctrl+Shift+F"},
    {FindResIDLinks, "FindResIDlinks", TEXT("Find ResID links"), "image", Needs::Project},
    {FindTextIDLinks, "FindTextIDlinks", TEXT("Find TextID links"), "text", Needs::Project},
    {FindObjectIDLinks, "FindObjectIDlinks", TEXT("Find ObjectID links"), "go-to", Needs::Project},
    {SetupEditor, "SetupEditor", TEXT("Setup Editor..."), "settings"},

    {OpenComment, "OpenComment", TEXT("open/hide comment"), "comment"},
    {ResetDocks, "SetDocwidgetsToDefaultPosition", TEXT("Set docwidgets to default position"), "docks"},

    {RunViewer, "RunViewer", TEXT("Start Viewer"), "play", Needs::NoViewer, "F5"},
    {RunViewerTime, "RunViewerTime", TEXT("Start Viewer with changed time"), "play-time", Needs::NoViewer},
    {SaveAndRunViewer, "SaveAndRunViewer", TEXT("Save and Run Viewer"), "play-save", Needs::NoViewer, "Ctrl+F5"},
    {RunViewerBat, "RunViewerBat", TEXT("Run Viewer.bat"), "play", Needs::Project},
    {DeleteTempData, "DeleteTempData", TEXT("Delete temp data"), "eraser", Needs::Project},

    {AddNewLayout, "AddNewLayout", TEXT("Add layout..."), "layout", Needs::Writable},
    {DeleteLayout, "DeleteLayout", TEXT("Delete layout..."), "delete", Needs::Writable},

    {RunAssetComposer, "RunAssetComposer", TEXT("Asset Composer"), "asset-composer", Needs::Nothing, "F6",
     TEXT("Call Asset Composer")},
    {RunTextComposer, "RunTextComposer", TEXT("Text Composer"), "text-composer", Needs::Nothing, "F7",
     TEXT("Call Text Composer")},
    {AnalyseResources, "AnalyseResources", TEXT("Analyzer"), "analyser", Needs::Project, "Ctrl+I",
     TEXT("Analyse used resources")},
    {CheckTextObjects, "CheckTextObjects", TEXT("Restore texts color for old projects"), "palette", Needs::SingleUser},
    {AnalyzeStateMachines, "AnalyzeStateMachines", TEXT("Analyze State Machines"), "analyser", Needs::Project},
    {AnalyzeObjects, "AnalyzeObjects", TEXT("Analyze Objects"), "analyser", Needs::Project},
    {AnalyzeScreensImgs, "AnalyzeScreensimgs", TEXT("Analyze Screens imgs"), "analyser", Needs::Project},
    {AnalyzeSharedResources, "AnalyzeSharedresources", TEXT("Analyze Shared resources"), "analyser", Needs::Project},
    {OpenDebug, "OpenDebug", TEXT("Open Debug"), "debug"},
    {Fullscreen, "Fullscreen", TEXT("Fullscreen"), "fullscreen", Needs::Nothing, "F11"},
    {RecalculateHiddenObjectPivots, "DoTheMagicTrick", TEXT("Recalculate Hidden Object Pivots"), "pivot",
     Needs::Writable},

    {EditorHelp, "EditorHelp", TEXT("Editor Help"), "help"},
    {ViewerHelp, "ViewerHelp", TEXT("Viewer help"), "help"},
    {Learning, "Learning", TEXT("Learning"), "help"},
    {AboutQt, "AboutQt", TEXT("About Qt..."), "about"},
    {About, "About", TEXT("About..."), "level-composer"},

    {SaveNetProject, "SaveNetProject", TEXT("Save Net Project"), "edit", Needs::MultiUser},
    {UpdateProject, "UpdateProject", TEXT("Update Project"), "refresh", Needs::MultiUser},
    {UpdateResources, "UpdateResources", TEXT("Update resources"), "database", Needs::Project},
    {UpdateTexts, "UpdateTexts", TEXT("Update texts"), "texts-base", Needs::Project},
    {ObjectInfo, "ObjectInfo", TEXT("Object info"), "about", Needs::Layout},
    {UsersInfo, "UsersInfo", TEXT("Users info"), "users", Needs::Nothing, "",
     TEXT("Show users who are currently editing")},
    {SwitchLogs, "Switch_Logs_On_Off", TEXT("Switch Logs On/Off"), "log"},

    {ExportScreens, "ExportScreens", TEXT("Export screens..."), "export", Needs::Layout},
    {ImportScreens, "ImportScreens", TEXT("Import screens..."), "import", Needs::Writable},
    {ExportItem, "ExportItem", TEXT("Export item..."), "export", Needs::Layout},
    {ImportItem, "ImportItem", TEXT("Import item..."), "import", Needs::Writable},
    {ToggleEveryStateBreakpoint, "ToggleEveryStateBreakpoint", TEXT("Toggle breakpoint on every state"), "pause",
     Needs::Layout},
    {RequestDebugData, "RequestDebugData", TEXT("Request debug data"), "debug", Needs::Layout},
    {DebuggerHighlightObject, "DebuggerHighlightObject", TEXT("Highlight object in viewer"), "find", Needs::Layout},
};

#undef TEXT

} // namespace

WindowActions::WindowActions(QObject& owner) {
    for (const ActionRow& row : kActions) {
        auto* action = new QAction(icon(row.icon), {}, &owner);
        action->setObjectName(QString("action") + row.name);
        action->setShortcut(QKeySequence(row.shortcut));
        m_actions[row.action] = action;
    }
    for (const Action action : {OpenComment, OpenDebug, Fullscreen, SaveNetProject, SwitchLogs})
        m_actions[action]->setCheckable(true);
    m_actions[SwitchLogs]->setChecked(true);
    m_actions[UpdateResources]->setVisible(false);
    m_actions[UpdateTexts]->setVisible(false);

    QIcon editOrSave = icon("edit");
    editOrSave.addFile(iconPath("save"), {}, QIcon::Normal, QIcon::On);
    m_actions[SaveNetProject]->setIcon(editOrSave);
    retranslate();
}

void WindowActions::update(const WindowState& state) {
    const bool shared = state.multiUser && !state.projectFile.isEmpty();
    m_actions[SaveProject]->setVisible(!state.multiUser);
    m_actions[UsersInfo]->setVisible(state.multiUser);
    m_actions[SaveNetProject]->setVisible(shared);
    m_actions[UpdateProject]->setVisible(shared);
    for (const ActionRow& row : kActions)
        m_actions[row.action]->setEnabled(m_attached.contains(static_cast<int>(row.action)) && isMet(row.needs, state));
}

void WindowActions::retranslate() {
    for (const ActionRow& row : kActions) {
        m_actions[row.action]->setText(MainWindow::tr(row.text));
        m_actions[row.action]->setToolTip(MainWindow::tr(row.toolTip));
    }
}

} // namespace tessarine::level
