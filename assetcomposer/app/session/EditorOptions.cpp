/*
 * Loads the options that AssetComposer shares with LevelComposer from the latter's settings store,
 * and writes back only the two that are its own. Both directions must open the store with the same
 * program and suffix, or a written value would not be read again.
 */
#include "assetcomposer/app/session/EditorOptions.h"

#include "common/environment/Folders.h"
#include "common/environment/SettingsKeys.h"

namespace tessarine::assets {

namespace {

// One list of keys serves reading and writing, so a key added here is handled both ways and the
// names cannot drift apart.
template <typename Options, typename Visit>
void visitOwnKeys(Options& options, Visit visit) {
    visit("editor_shapeEditorOnTop", options.shapeEditorOnTop);
    visit("editor_showItemOnDrag", options.showItemOnDrag);
}

} // namespace

void EditorOptions::readEditorOptions() {
    const auto store = openSettings(Program::LevelComposer, getAppNameSuffix());
    const ReadSetting read{*store};
    read("editor_project_options_dir", projectOptionsDir);
    // Applied even when the key is absent, so the default folder goes through optionsFolder too.
    projectOptionsDir = optionsFolder(projectOptionsDir);
    read("editor_stylesheet", styleSheet);
    read("editor_toolbar_icon_size", toolbarIconSize);
    read("editor_custom_sys_path", customSysPath);
    read("editor_custom_tools_path", customToolsPath);
    visitOwnKeys(*this, read);
}

void EditorOptions::writeEditorOptions() const {
    const auto store = openSettings(Program::LevelComposer, getAppNameSuffix());
    visitOwnKeys(*this, WriteSetting{*store});
}

} // namespace tessarine::assets
