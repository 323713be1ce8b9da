#pragma once

#include "project/settings/AppIcfOptions.h"
#include "project/settings/EditorOptions.h"
#include "project/settings/LayoutSets.h"
#include "project/settings/UserManager.h"

namespace tessarine::level {

/// All the settings and small catalogues of one running LevelComposer or Export.
class EditorSettings {
public:
    EditorSettings() = default;
    EditorSettings(const EditorSettings&) = delete;
    EditorSettings& operator=(const EditorSettings&) = delete;

    /// Reads the user's preferences, then the catalogues of the system folder. False when one of these is unusable.
    [[nodiscard]] bool load(Prompts& prompts);

    /// Reads the project's group of "projects.ini", and takes over its log level and its work mode.
    void readProjectOptions(const QString& projectPath);
    /// Switches the editor and the project read last, and stores both.
    void setWorkMode(WorkMode mode);

    EditorOptions editor;
    UserManager user;
    LayoutSets layouts;
    PlatformSets platforms;
    EditorProjectOptions project{platforms};
    AppIcfOptions icf;
};

} // namespace tessarine::level
