#include "project/settings/EditorOptions.h"

#include "common/environment/Folders.h"
#include "common/environment/SettingsKeys.h"

#include <QDir>
#include <QStandardPaths>

#include <map>

namespace tessarine::level {

namespace {

constexpr char kCustomSysPathKey[] = "editor_custom_sys_path";
constexpr char kUtilityPathsKey[] = "editor_utilities";
constexpr char kUtilityNamesKey[] = "editor_utilities_names";

/// The base names of this editor's files of one kind, by name.
QStringList editorFiles(const QString& folder, const QString& suffix) {
    QStringList names;
    for (const QFileInfo& file : QDir(folder).entryInfoList(QDir::Files)) {
        if (file.suffix() == suffix && file.baseName().contains("LevelComposer_"))
            names << file.baseName();
    }
    return names;
}

/// What this process last knew of a build's store.
KnownSettings& knownSettings(const QString& buildSuffix) {
    static std::map<QString, KnownSettings> stores;
    return stores[buildSuffix];
}

void keepWithin(QString& choice, const QStringList& offered) {
    if (!offered.isEmpty() && !offered.contains(choice))
        choice = offered.first();
}

} // namespace

template <typename Self, typename Visit>
void EditorOptions::visitKeys(Self& self, Visit visit) {
    visit("editor_language", self.language);
    visit("editor_work_mode", self.workMode);
    visit("editor_update_timer_interval", self.updateTimerInterval);
    visit("editor_update_timer_min_interval", self.updateTimerMinInterval);
    visit("editor_move_scene", self.moveScene);
    visit("editor_draw_grid", self.drawGrid);
    visit("editor_show_rulers", self.showRulers);
    visit("editor_draw_guides", self.drawGuides);
    visit("editor_grid_size", self.gridSize);
    visit("editor_find_dialog", self.findDialogAutoSwitch);
    visit("editor_stylesheet", self.styleSheet);
    visit("editor_current_sets", self.currentSets);
    visit("editor_current_lang", self.currentLang);
    visit("editor_toolbar_icon_size", self.toolbarIconSize);
    visit("show_viewer_time_dialog", self.showViewerTimeDialog);
    visit("editor_dialogs_pos", self.m_dialogsPos);
    visit("editor_dialogs_size", self.m_dialogsSize);
    visit("editor_export_helper_path", self.exportHelperPath);
    visit("editor_machine_column_width", self.machineColumnWidth);
    visit("editor_update_texture_export_time", self.updateTextureExportTime);
    visit("editor_deploy_tool_path", self.deployToolPath);
    visit("editor_deploy_config_dir", self.deployConfigDir);
    visit(kCustomSysPathKey, self.customSysPath);
    visit("editor_custom_tools_path", self.customToolsPath);
    visit("editor_custom_viewer_path", self.customViewerPath);
    visit("editor_autosave_enabled", self.autosaveEnabled);
    visit("editor_autosave_time", self.autosaveTime);
    visit("editor_bak_save_mode", self.bakSaveMode);
    visit("editor_bak_save_dir", self.bakSaveDir);
    visit("editor_project_options_dir", self.projectOptionsDir);
    visit("editor_default_project_dir", self.defaultProjectDir);
    visit("editor_render_mode", self.renderMode);
    visit("editor_default_export_dir", self.defaultExportDir);
    visit("editor_default_hidden_config_dir", self.defaultHiddenConfigDir);
    visit("editor_guides_autosave", self.guidesAutosave);
    visit("editor_guides_asktosave", self.guidesAskToSave);
    visit("editor_guides_snap_radius", self.guidesSnapRadius);
    visit("editor_guides_width", self.guidesWidth);
    visit("editor_loghistoryHEnabled", self.logHistoryHEnabled);
    visit("editor_loghistoryLEnabled", self.logHistoryLEnabled);
    visit("editor_loghistorySize", self.logHistorySize);
    visit("editor_guide_pivot_color", self.guidePivotColor);
    visit("editor_guide_pivot_active_color", self.guidePivotActiveColor);
    visit("editor_guide_geometry_color", self.guideGeometryColor);
    visit("editor_guide_geometry_active_color", self.guideGeometryActiveColor);
    visit("editor_guide_selected_object_color", self.guideSelectedObjectColor);
}

EditorOptions::EditorOptions(QString buildSuffix)
    : projectOptionsDir(programFolder()),
      exportHelperPath(QStandardPaths::writableLocation(QStandardPaths::AppLocalDataLocation)),
      m_buildSuffix(std::move(buildSuffix)) {
    deriveDefaults();
}

void EditorOptions::readEditorOptions() {
    const auto store = openSettings(Program::LevelComposer, m_buildSuffix);
    const ReadSetting read{*store};
    read(kCustomSysPathKey, customSysPath);
    setSystemDir(customSysPath);
    findSetsFiles();
    m_translationsList = editorFiles(programFolder() + "/translations/", "qm");

    m_dialogsPos.clear();
    m_dialogsSize.clear();
    deriveDefaults();
    const EditorOptions usual = *this;
    visitKeys(*this, read);
    projectOptionsDir = optionsFolder(projectOptionsDir);
    for (const auto path :
         {&EditorOptions::defaultProjectDir, &EditorOptions::defaultExportDir, &EditorOptions::defaultHiddenConfigDir,
          &EditorOptions::deployToolPath, &EditorOptions::deployConfigDir})
        this->*path = pathOfThisInstallation(this->*path, usual.*path);
    readUtilities(*store);
    visitKeys(*this, NoteSetting{*store, knownSettings(m_buildSuffix)});
    keepWithin(currentSets, m_setsList);
    keepWithin(currentLang, m_translationsList);
}

void EditorOptions::writeEditorOptions() const {
    const auto store = openSettings(Program::LevelComposer, m_buildSuffix);
    const WriteChanges write{*store, knownSettings(m_buildSuffix)};
    visitKeys(*this, write);
    QStringList paths;
    QStringList names;
    for (const EditorUtility& utility : utilities) {
        paths << utility.path;
        names << utility.name;
    }
    write(kUtilityPathsKey, paths);
    write(kUtilityNamesKey, names);
}

void EditorOptions::deriveDefaults() {
    defaultProjectDir = QStandardPaths::locate(QStandardPaths::DocumentsLocation, "Tarvelmont/Projects",
                                               QStandardPaths::LocateDirectory);
    if (defaultProjectDir.isEmpty())
        defaultProjectDir = folderToWriteIn(programFolder()) + "Projects";
    deployToolPath = systemDir() + "project_build/tools/TvmDeployer/TvmDeployerGUI.exe";
    deployConfigDir = systemDir() + "project_build/data/";
    // Until the folder has been found, nobody knows whether it is closed and the user's documents need one.
    const QString shipped = systemDir();
    defaultExportDir = (QDir::isRelativePath(shipped) ? shipped : folderToWriteIn(shipped)) + kDefaultExportFolder;
    defaultHiddenConfigDir = systemDir() + "hiddens/config.ini";
    guidePivotColor = GuideColor{"0", "0", "255", "255"};
    guidePivotActiveColor = GuideColor{"0", "255", "255", "255"};
    guideGeometryColor = GuideColor{"0", "128", "0", "255"};
    guideGeometryActiveColor = GuideColor{"0", "255", "0", "255"};
    guideSelectedObjectColor = GuideColor{"255", "0", "255", "255"};
}

void EditorOptions::readUtilities(const QSettings& store) {
    if (!store.contains(kUtilityPathsKey))
        return;
    const QStringList paths = store.value(kUtilityPathsKey).toStringList();
    const QStringList names = store.value(kUtilityNamesKey).toStringList();
    const NoteSetting note{store, knownSettings(m_buildSuffix)};
    note(kUtilityPathsKey, paths);
    note(kUtilityNamesKey, names);
    utilities.clear();
    for (int i = 0; i < paths.size(); ++i)
        utilities.push_back({names.value(i), paths[i]});
}

void EditorOptions::findSetsFiles() {
    // Every language's catalogue has a name of this length, before the suffix of a build.
    const int plainLength = QString("LevelComposer_en_US").size();
    const QStringList found = editorFiles(systemDir(), "sets");
    m_setsList.clear();
    for (const QString& name : found) {
        // A catalogue of this build takes the place of the general one of the same language.
        const QString ownName = name.left(plainLength) + m_buildSuffix;
        if (name.size() >= plainLength && (name == ownName || (name.size() == plainLength && !found.contains(ownName))))
            m_setsList << name;
    }
}

} // namespace tessarine::level
