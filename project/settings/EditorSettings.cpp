#include "project/settings/EditorSettings.h"

#include "common/environment/Folders.h"
#include "common/environment/Log.h"
#include "common/files/qt/QtFiles.h"

namespace tessarine::level {

bool EditorSettings::load(Prompts& prompts) {
    editor.readEditorOptions();
    user = UserManager::loadUserSets(systemDir(), prompts, editor.buildSuffix());
    layouts = LayoutSets::load(systemDir(), prompts, editor.buildSuffix());
    platforms = PlatformSets::load(systemDir(), prompts, PlatformSets::Reader::LevelComposer, editor.buildSuffix());
    return user.isLoaded() && layouts.isValid() && platforms.isValid();
}

void EditorSettings::readProjectOptions(const QString& projectPath) {
    const bool isBeta = !editor.buildSuffix().isEmpty();
    if (const std::optional<WorkMode> mode = project.readEditorOptions(editor.projectOptionsDir, projectPath, isBeta)) {
        editor.workMode = *mode;
        editor.writeEditorOptions();
    }
    setLogLevel(project.editorLogMode);
}

void EditorSettings::setWorkMode(WorkMode mode) {
    editor.workMode = mode;
    editor.writeEditorOptions();
    project.workMode = mode;
    if (const Status written = project.writeEditorOptions(); !written)
        writeLog(reasonOf(written));
}

} // namespace tessarine::level
