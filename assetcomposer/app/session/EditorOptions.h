#pragma once

#include "common/environment/Programs.h"

#include <QString>

namespace tessarine::assets {

/// What AssetComposer takes from LevelComposer's settings store.
struct EditorOptions {
    /// A key that is absent leaves its member as it is.
    void readEditorOptions();
    /// Writes AssetComposer's own two keys there.
    void writeEditorOptions() const;

    /// The folder of "projects.ini".
    QString projectOptionsDir = programFolder();
    int toolbarIconSize = 32;
    QString styleSheet;
    QString customSysPath;
    QString customToolsPath;
    bool shapeEditorOnTop = false;
    bool showItemOnDrag = true;
};

} // namespace tessarine::assets
