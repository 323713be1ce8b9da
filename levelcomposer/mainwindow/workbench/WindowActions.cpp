/*
 * Builds the main window's actions from one constant table and decides from a WindowState which of
 * them are shown and enabled. The constructor makes one QAction per row, adjusts the few that need
 * more than a row can say, and lets retranslate fill in the texts. Later, update combines two
 * things for each row: whether the action counts as having a command, and whether isMet accepts
 * the row's need. Lookups go through m_actions by enumerator, so the table has to cover the whole
 * enum.
 */
#include "levelcomposer/mainwindow/workbench/WindowActions.h"

#include "common/ui/Icons.h"

#include <QCoreApplication>

namespace tessarine::level {

namespace {

/// Gives the texts of the table their translation context.
struct MainWindow {
    Q_DECLARE_TR_FUNCTIONS(MainWindow)
};

// One action as data. The name only goes into the object name and need not match the enumerator:
// RecalculateHiddenObjectPivots becomes actionDoTheMagicTrick. Changing a name breaks whatever
// looks the action up by it.
struct ActionRow {
    Action action;
    const char* name;
    const char* text;
    const char* icon;
    Needs needs = Needs::Nothing;
    const char* shortcut = "";
    const char* toolTip = "";
};

// Only marks the text for the translation tools and leaves it as it is, because the table is a
// compile-time constant and the translation is looked up later, in retranslate.
#define TR(text) QT_TRANSLATE_NOOP("MainWindow", text)
using enum Action;

// Each enumerator needs exactly one row. Without one, operator[] would throw from m_actions.at;
// with two, the later action would replace the earlier in the map, and the earlier would stay
// behind as an unused child of the owner. The order of the rows does not matter to the lookups.
constexpr ActionRow kActions[] = {
    {NewProject, "NewProject", TR("New Project"), "new", Needs::Nothing, "Ctrl+N"},
    {OpenProject, "OpenProject", TR("Open Project..."), "open", Needs::Nothing, "Ctrl+O"},
    {CloseProject, "CloseProject", TR("Close Project"), "close", Needs::Project, "Ctrl+W"},
    {ReopenProject, "ReopenProject", TR("Reopen Project"), "reopen", Needs::Project},
    {SaveProject, "SaveProject", TR("Save Project"), "save", Needs::Savable, "Ctrl+S"},
    {SaveProjectSplit, "SaveProjectSplit", TR("Save Project Split"), "save-split", Needs::Savable, "Ctrl+Alt+S",
     TR("Saves project split on screens and scenes")},
    {SaveProjectAs, "SaveProjectAs", TR("Save Project As..."), "save-as", Needs::Savable, "Ctrl+Shift+S"},
    {ExportProject, "ExportProject", TR("Export Project..."), "package", Needs::Exportable, "Ctrl+E"},
    {ProjectOptions, "ProjectOptions", TR("Project Options..."), "checklist", Needs::Options},
    {Exit, "Exit", TR("Exit"), "quit", Needs::Nothing, "Ctrl+Q"},

    {FindObject, "FindObject", TR("Find object..."), "find", Needs::Project, "Ctrl+F"},
    {FindAndReplaceObject, "FindAndReplaceObject", TR("Find and edit"), "edit", Needs::Project, "",
     TR("Edit properties")},
    {FindResIDInfo, "FindResIDInfo", TR("Find Res ID"), "image", Needs::Project, "", TR("Find Res ID Info")},
    {FindTextResource, "Findtextresource", TR("Find text resource"), "find-text", Needs::Project},
    {FindObjectDependences, "FindObjectDependences", TR("Find object dependences"), "graph-edge", Needs::SceneOrObject,
     "Ctrl+Shift+F"},
    {FindResIDLinks, "FindResIDlinks", TR("Find ResID links"), "image", Needs::Project},
    {FindTextIDLinks, "FindTextIDlinks", TR("Find TextID links"), "text", Needs::Project},
    {FindObjectIDLinks, "FindObjectIDlinks", TR("Find ObjectID links"), "go-to", Needs::Project},
    {SetupEditor, "SetupEditor", TR("Setup Editor..."), "settings"},

    {OpenComment, "OpenComment", TR("open/hide comment"), "comment"},
    {ResetDocks, "SetDocwidgetsToDefaultPosition", TR("Set docwidgets to default position"), "docks"},

    {RunViewer, "RunViewer", TR("Start Viewer"), "play", Needs::NoViewer, "F5"},
    {RunViewerTime, "RunViewerTime", TR("Start Viewer with changed time"), "play-time", Needs::NoViewer},
    {SaveAndRunViewer, "SaveAndRunViewer", TR("Save and Run Viewer"), "play-save", Needs::NoViewer, "Ctrl+F5"},
    {RunViewerBat, "RunViewerBat", TR("Run Viewer.bat"), "play", Needs::Project},
    {DeleteTempData, "DeleteTempData", TR("Delete temp data"), "eraser", Needs::Project},

    {AddNewLayout, "AddNewLayout", TR("Add layout..."), "layout", Needs::Writable},
    {DeleteLayout, "DeleteLayout", TR("Delete layout..."), "delete", Needs::Writable},

    {RunAssetComposer, "RunAssetComposer", TR("Asset Composer"), "asset-composer", Needs::Nothing, "F6",
     TR("Call Asset Composer")},
    {RunTextComposer, "RunTextComposer", TR("Text Composer"), "text-composer", Needs::Nothing, "F7",
     TR("Call Text Composer")},
    {AnalyseResources, "AnalyseResources", TR("Analyzer"), "analyser", Needs::Project, "Ctrl+I",
     TR("Analyse used resources")},
    {CheckTextObjects, "CheckTextObjects", TR("Restore texts color for old projects"), "palette", Needs::SingleUser},
    {AnalyzeStateMachines, "AnalyzeStateMachines", TR("Analyze State Machines"), "analyser", Needs::Project},
    {AnalyzeObjects, "AnalyzeObjects", TR("Analyze Objects"), "analyser", Needs::Project},
    {AnalyzeScreensImgs, "AnalyzeScreensimgs", TR("Analyze Screens imgs"), "analyser", Needs::Project},
    {AnalyzeSharedResources, "AnalyzeSharedresources", TR("Analyze Shared resources"), "analyser", Needs::Project},
    {OpenDebug, "OpenDebug", TR("Open Debug"), "debug"},
    {Fullscreen, "Fullscreen", TR("Fullscreen"), "fullscreen", Needs::Nothing, "F11"},
    {RecalculateHiddenObjectPivots, "DoTheMagicTrick", TR("Recalculate Hidden Object Pivots"), "pivot",
     Needs::Writable},

    {EditorHelp, "EditorHelp", TR("Editor Help"), "help"},
    {ViewerHelp, "ViewerHelp", TR("Viewer help"), "help"},
    {Learning, "Learning", TR("Learning"), "help"},
    {AboutQt, "AboutQt", TR("About Qt..."), "about"},
    {About, "About", TR("About..."), "level-composer"},

    {SaveNetProject, "SaveNetProject", TR("Save Net Project"), "edit", Needs::MultiUser},
    {UpdateProject, "UpdateProject", TR("Update Project"), "refresh", Needs::MultiUser},
    {UpdateResources, "UpdateResources", TR("Update resources"), "database", Needs::Project},
    {UpdateTexts, "UpdateTexts", TR("Update texts"), "texts-base", Needs::Project},
    {ObjectInfo, "ObjectInfo", TR("Object info"), "about", Needs::Layout},
    {UsersInfo, "UsersInfo", TR("Users info"), "users", Needs::Nothing, "", TR("Show users who are currently editing")},
    {SwitchLogs, "Switch_Logs_On_Off", TR("Switch Logs On/Off"), "log"},

    {ExportScreens, "ExportScreens", TR("Export screens..."), "export", Needs::Layout},
    {ImportScreens, "ImportScreens", TR("Import screens..."), "import", Needs::Importable},
    {ExportItem, "ExportItem", TR("Export item..."), "export", Needs::SingleItem},
    {ImportItem, "ImportItem", TR("Import item..."), "import", Needs::Importable},
    {ToggleEveryStateBreakpoint, "ToggleEveryStateBreakpoint", TR("Toggle breakpoint on every state"), "pause",
     Needs::SingleItem},
    {RequestDebugData, "RequestDebugData", TR("Request debug data"), "debug", Needs::SingleItem},
    {DebuggerHighlightObject, "DebuggerHighlightObject", TR("Highlight object in viewer"), "find", Needs::SingleItem},
};

#undef TR

} // namespace

// The owner deletes the actions, so this object must not be used after the owner is gone.
// Availability is not settled here: the actions keep Qt's enabled default until the first update.
WindowActions::WindowActions(QObject& owner) {
    for (const ActionRow& row : kActions) {
        auto* action = new QAction(icon(row.icon), {}, &owner);
        action->setObjectName(QString("action") + row.name);
        action->setShortcut(QKeySequence(row.shortcut));
        m_actions[row.action] = action;
    }
    for (const Action action : {OpenComment, OpenDebug, Fullscreen, SaveNetProject, SwitchLogs})
        m_actions[action]->setCheckable(true);
    // Changes the state without running a command, as setChecked emits toggled while on() connects
    // to triggered.
    m_actions[SwitchLogs]->setChecked(true);
    // The visibility that update sets is that of four other actions, so these two stay hidden.
    m_actions[UpdateResources]->setVisible(false);
    m_actions[UpdateTexts]->setVisible(false);

    QIcon editOrSave = icon("edit");
    // Shows the save picture while the action is checked and the edit picture while it is not.
    editOrSave.addFile(iconPath("save"), {}, QIcon::Normal, QIcon::On);
    m_actions[SaveNetProject]->setIcon(editOrSave);
    retranslate();
}

// Has to run after a change of the state and also after on(), because a command attached later
// enables its action only at the next call.
void WindowActions::update(const WindowState& state) {
    // In multi-user mode without a project neither SaveProject nor SaveNetProject is shown: the
    // first is for single-user work, and the second also wants a project file.
    const bool shared = state.multiUser && !state.projectFile.isEmpty();
    m_actions[SaveProject]->setVisible(!state.multiUser);
    m_actions[UsersInfo]->setVisible(state.multiUser);
    m_actions[SaveNetProject]->setVisible(shared);
    m_actions[UpdateProject]->setVisible(shared);
    // UsersInfo counts as attached from the start, so it is enabled even before on() gives it a
    // command.
    for (const ActionRow& row : kActions)
        m_actions[row.action]->setEnabled(m_attached.contains(static_cast<int>(row.action)) && isMet(row.needs, state));
}

void WindowActions::retranslate() {
    for (const ActionRow& row : kActions) {
        // Starts from the source text in the table, not from the text on show, so this can run
        // again after each change of language.
        m_actions[row.action]->setText(MainWindow::tr(row.text));
        m_actions[row.action]->setToolTip(MainWindow::tr(row.toolTip));
    }
}

} // namespace tessarine::level
