#include "assetcomposer/app/UserOptions.h"

#include "assetcomposer/views/OwnSettings.h"
#include "common/environment/SettingsKeys.h"

namespace tessarine::assets {

namespace {

template <typename Options, typename Visit>
void visitKeys(Options& options, Visit visit) {
    visit("dir_view_mode", options.dirViewMode);
    visit("frame_view_mode", options.frameViewMode);
    visit("toolbar_icon_size", options.toolbarIconSize);
    visit("open_project_onstart", options.openProjectOnStart);
    visit("load_lc_theme", options.loadLevelComposerTheme);
    visit("editor_stylesheet", options.styleSheet);
    visit("scale_shape_start", options.scaleShapesOnStart);
    visit("editor_alphaBGColorCB", options.background);
    visit("editor_shapeEditorOnTop", options.shapeEditorOnTop);
}

} // namespace

UserOptions UserOptions::read() {
    const OwnSettings store;
    UserOptions options;
    visitKeys(options, ReadSetting{store});
    return options;
}

void UserOptions::write() const {
    OwnSettings store;
    visitKeys(*this, WriteSetting{store});
}

void UserOptions::applyTheme(EditorOptions& editorOptions) const {
    if (loadLevelComposerTheme)
        editorOptions.readEditorOptions();
    const QString& name = loadLevelComposerTheme ? editorOptions.styleSheet : styleSheet;
    // Without the built-in sheet, nothing would show which pivot anchor or edit mode is active.
    applyStyleSheet(name.isEmpty() ? kNoStyleSheet : name);
}

} // namespace tessarine::assets
