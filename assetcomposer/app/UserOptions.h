#pragma once

#include "assetcomposer/app/session/EditorOptions.h"
#include "assetcomposer/views/viewer/TImageViewer.h"
#include "common/ui/StyleSheets.h"

namespace tessarine::assets {

/// The choices of the options dialog, kept in AssetComposer's own settings store.
struct UserOptions {
    [[nodiscard]] static UserOptions read();
    void write() const;

    /// Dresses the application in the own style sheet, or in the one that LevelComposer has now.
    void applyTheme(EditorOptions& editorOptions) const;

    ThumbnailMode dirViewMode = ThumbnailMode::FullSource;
    ImageCentring frameViewMode = ImageCentring::Centre;
    int toolbarIconSize = 32;
    bool openProjectOnStart = true;
    bool loadLevelComposerTheme = true;
    QString styleSheet = kNoStyleSheet;
    bool scaleShapesOnStart = false;
    QString background = "bg_pattern.png";
    bool shapeEditorOnTop = false;
};

} // namespace tessarine::assets
