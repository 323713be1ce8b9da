#pragma once

#include <QStringList>

namespace tessarine::level {

/// Everything that decides what the main window offers and how it is titled.
struct WindowState {
    /// A project is open and is not being read or written.
    bool ready = false;
    bool hasLayout = false;
    bool multiUser = false;
    bool readMode = false;
    bool updating = false;
    bool viewerMode = false;
    /// One row of the tree, and no more.
    bool itemSelected = false;
    /// A scene, or an object in one.
    bool sceneSelected = false;
    /// A spline or a graph is being built.
    bool building = false;
    bool hasLostScenes = false;
    bool hasOtherUsers = false;
    QString projectName;
    /// Empty without a project.
    QString projectFile;
};

/// When a command is available.
enum class Needs {
    Nothing,
    Project,
    Layout,
    SingleItem,
    SceneOrObject,
    /// A project that may be changed.
    Writable,
    /// As `Writable`, in single-user work: an import needs the other editors, and a shared project is not on the hub.
    Importable,
    /// A project that no Viewer is playing.
    NoViewer,
    /// As `NoViewer`, with a layout.
    Options,
    /// As `Options`, in single-user work.
    Savable,
    SingleUser,
    MultiUser,
    Exportable,
};

[[nodiscard]] bool isMet(Needs needs, const WindowState& state);
/// With Qt's placeholder for the mark of unsaved changes.
[[nodiscard]] QString windowTitleFor(const WindowState& state);
/// The other users, one a line, from the names of their info files.
[[nodiscard]] QString usersInfoText(const QStringList& infoFiles);

} // namespace tessarine::level
