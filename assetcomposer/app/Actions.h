#pragma once

#include "assetcomposer/app/session/ProjectSession.h"

#include <QAction>

#include <map>
#include <vector>

namespace tessarine::assets {

enum class Act {
    Separator,
    // Project
    NewProject,
    OpenProject,
    OpenExportedProject,
    OpenLastExport,
    ProjectOptions,
    CloseProject,
    Exit,
    Save,
    // Adding
    AddRootBase,
    AddImages,
    AddImagesWithParams,
    AddImagesFromFolder,
    AddAnimation,
    AddSounds,
    AddVideos,
    AddFonts,
    Add3DModel,
    AddMagicParticles,
    AddConfig,
    ImportTilesConfig,
    CreateContainer,
    CreateFolder,
    // The tree
    Delete,
    Cut,
    Paste,
    ConvertDirToContainer,
    ConvertDirToAnimation,
    ConvertContainerToDir,
    OpenDirectory,
    ReplaceImage,
    UpdateImage,
    FindItem,
    // An animation's frames
    AddFramesToOrder,
    AddFramesToOrderReversed,
    RemoveFramesFromOrder,
    AddAnimFiles,
    ReplaceAnimFile,
    DeleteAnimFiles,
    // View
    Options,
    AlwaysOnTop,
    ShowLastExportTextures,
    ShapeEditor,
    FullSourceImages,
    CroppedImages,
    CentreImage,
    CentrePivot,
    // All resources
    CheckUsedResources,
    DeleteUnusedResources,
    CheckMasks,
    UpdateMasks,
    UpdateModelFids,
    RemoveNotAdded,
    CropOldProject,
    CheckResourcesExist,
    MakeAllDynamic,
    MakeAllNotDynamic,
    ExportAtlases,
    Analyser,
    // Help
    Help,
    About,
};

/// What decides which actions are enabled.
struct WindowState {
    bool hasProject = false;
    EditMode mode = EditMode::Normal;
    bool hasFolder = false;
    bool hasSelection = false;
    /// The current item is a base, or there is none.
    bool atBase = false;
    bool imageShown = false;
    bool hasCutItems = false;
    bool hasLevelComposerProject = false;
};

/// A text of the main window's actions, menus and docks in the user's language.
[[nodiscard]] QString translated(const char* text);

/// The actions of the main window.
class Actions {
public:
    /// They become children of `window`.
    explicit Actions(QWidget& window);

    [[nodiscard]] QAction& operator[](Act id) const { return *m_actions.at(id); }

    /// Has the action call `handler` for as long as `receiver` lives.
    template <typename Receiver, typename Handler>
    void bind(Act id, Receiver* receiver, Handler handler) const {
        QObject::connect(m_actions.at(id), &QAction::triggered, receiver, handler);
    }

    /// Appends to a menu or a tool bar.
    void addTo(QWidget& target, const std::vector<Act>& ids) const;
    /// Shows a context menu at a point of `over`, and waits for it to close.
    void popUp(QWidget& over, QPoint point, const std::vector<Act>& ids) const;

    void updateActionStates(const WindowState& state) const;

private:
    std::map<Act, QAction*> m_actions;
};

} // namespace tessarine::assets
