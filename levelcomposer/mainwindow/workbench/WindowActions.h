#pragma once

#include "levelcomposer/mainwindow/workbench/WindowState.h"

#include <QAction>
#include <QSet>

#include <map>

namespace tessarine::level {

/// The window's own commands. Those of the project tree and of the scene view come with their widgets.
enum class Action {
    NewProject,
    OpenProject,
    CloseProject,
    ReopenProject,
    SaveProject,
    SaveProjectSplit,
    SaveProjectAs,
    ExportProject,
    ProjectOptions,
    Exit,
    FindObject,
    FindAndReplaceObject,
    FindResIDInfo,
    FindTextResource,
    FindObjectDependences,
    FindResIDLinks,
    FindTextIDLinks,
    FindObjectIDLinks,
    SetupEditor,
    OpenComment,
    ResetDocks,
    RunViewer,
    RunViewerTime,
    SaveAndRunViewer,
    RunViewerBat,
    DeleteTempData,
    AddNewLayout,
    DeleteLayout,
    RunAssetComposer,
    RunTextComposer,
    AnalyseResources,
    CheckTextObjects,
    AnalyzeStateMachines,
    AnalyzeObjects,
    AnalyzeScreensImgs,
    AnalyzeSharedResources,
    OpenDebug,
    Fullscreen,
    RecalculateHiddenObjectPivots,
    EditorHelp,
    ViewerHelp,
    Learning,
    AboutQt,
    About,
    SaveNetProject,
    UpdateProject,
    UpdateResources,
    UpdateTexts,
    ObjectInfo,
    UsersInfo,
    SwitchLogs,
    ExportScreens,
    ImportScreens,
    ExportItem,
    ImportItem,
    ToggleEveryStateBreakpoint,
    RequestDebugData,
    DebuggerHighlightObject,
};

/// Makes the actions from one table, and keeps their texts and their availability up to date.
class WindowActions {
public:
    /// The actions become children of `owner`.
    explicit WindowActions(QObject& owner);

    [[nodiscard]] QAction* operator[](Action action) const { return m_actions.at(action); }

    /// Gives an action its command, as `QObject::connect` takes one. An action without a command stays disabled.
    template <typename Receiver, typename Slot>
    void on(Action action, const Receiver* receiver, Slot slot) {
        QObject::connect((*this)[action], &QAction::triggered, receiver, std::move(slot));
        m_attached.insert(static_cast<int>(action));
    }

    void update(const WindowState& state);
    void retranslate();

private:
    std::map<Action, QAction*> m_actions;
    QSet<int> m_attached{static_cast<int>(Action::UsersInfo)};
};

} // namespace tessarine::level
