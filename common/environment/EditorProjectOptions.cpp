/*
 * Keeps one project's export and log options in an INI file that several programs write. Reading
 * resets the object, takes the shared file and then the user's own, and notes what it found;
 * writing compares with these notes and stores the differences. The visit functions hold the lists
 * of keys, so that reading, noting and writing go through the same ones. The project's folder
 * names its main group, and the same name with a suffix names the groups of its lists and
 * platforms. Reading has to come first, since it sets the file and the group.
 */
#include "common/environment/EditorProjectOptions.h"

#include "common/environment/Folders.h"
#include "common/environment/SettingsKeys.h"
#include "common/files/qt/QtFiles.h"

#include <QFileInfo>

namespace tessarine {

namespace {

constexpr int kBetaEditorLogMode = 6;
constexpr int kBetaAssetComposerLogMode = 2;
constexpr char kFileName[] = "projects.ini";
constexpr char kWorkModeKey[] = "editor_work_mode";
constexpr char kExportPathGroup[] = "_ExportPath";
constexpr char kExportPVRPathGroup[] = "_ExportPVRPath";

// The constness of the arguments follows the caller: reading needs them mutable, writing passes
// constant ones. The two scales are not among these keys, as they are read but not written.
template <typename Settings, typename Paths, typename Visit>
void visitPlatformKeys(Settings& settings, Paths& paths, Visit visit) {
    visit("editor_m_mode", settings.mode);
    visit("editor_m_qualityIndex", settings.qualityIndex);
    visit("editor_m_optimizationIndex", settings.optimizationIndex);
    visit("editor_m_convertToPVRFormat", settings.convertToPVRFormat);
    visit("editor_m_packResources", settings.packResources);
    visit("editor_m_packDynResources", settings.packDynResources);
    visit("editor_m_releaseMode", settings.releaseMode);
    visit("editor_m_incrementalExport", settings.incrementalExport);
    visit("editor_m_platformTypeID", settings.platformTypeID);
    visit("editor_m_forceContainerSettings", settings.forceContainerSettings);
    visit("editor_m_launchScriptAfterwards", settings.launchScriptAfterwards);
    visit("editor_m_packProfileIndex", settings.packProfileIndex);
    visit("editor_m_preloadProfileIndex", settings.preloadProfileIndex);
    visit("editor_m_path", settings.path);
    visit("editor_m_checkedLayouts", settings.checkedLayouts);
    visit("editor_m_textureSizeIndex", settings.textureSizeIndex);
    visit("editor_m_imgColorCorrosion", settings.imgColorCorrosion);
    visit("editor_m_datMaxSize", settings.datMaxSize);
    visit("editor_m_lastProjectPath", paths.lastProjectPath);
    visit("editor_m_lastProjectPathPVR", paths.lastProjectPathPVR);
}

/// The entries of a list have a group to themselves, and count as one value.
QStringList readList(QSettings& store, const QString& group, KnownSettings& known) {
    QStringList values;
    store.beginGroup(group);
    for (const QString& key : store.childKeys())
        values << store.value(key).toString();
    store.endGroup();
    // The list as a whole is noted under its group, which is what `writeList` asks about.
    known.note(store, group, values);
    return values;
}

void writeList(QSettings& store, const QString& group, const QString& keyPrefix, const QStringList& values,
               KnownSettings& known) {
    if (!known.isNews(store, group, values))
        return;
    store.beginGroup(group);
    // An empty key clears the open group, so a list that shrank from three entries to one leaves
    // no second and third behind. Outside a group it would clear the whole file.
    store.remove(QString());
    for (int i = 0; i < values.size(); ++i)
        store.setValue(keyPrefix + QString::number(i), values[i]);
    store.endGroup();
}

} // namespace

template <typename Self, typename Visit>
void EditorProjectOptions::visitProjectKeys(Self& self, Visit visit) {
    visit(kWorkModeKey, self.workMode);
    visit("editor_m_platformTypeName", self.platformTypeName);
    visit("editor_m_textsExportType", self.textsExportType);
    visit("editor_m_lastResourceExportProjectPath", self.lastResourceExportProjectPath);
    visit("editor_log_mode", self.editorLogMode);
    visit("asset_composer_log_mode", self.assetComposerLogMode);
    visit("editor_default_hidden_config_dir", self.hiddenConfigFile);
}

std::optional<WorkMode> EditorProjectOptions::readEditorOptions(const QString& optionsFolder,
                                                                const QString& projectPath, bool isBeta) {
    const QString shared = optionsFolder + '/' + kFileName;
    const QString file = folderToWriteIn(optionsFolder) + kFileName;
    // A "/" in a group's name would split it into nested groups, so the folder is escaped:
    // "/srv/games/chess/a.prj" gives "%2Fsrv%2Fgames%2Fchess". Projects in one folder share a
    // group.
    const QString group = QFileInfo(projectPath).absolutePath().replace('\\', "%5C").replace('/', "%2F");
    *this = EditorProjectOptions(*m_platforms);
    // Set after the reset, which empties them along with the notes and the platforms' values.
    m_file = file;
    m_group = group;
    editorLogMode = isBeta ? kBetaEditorLogMode : 0;
    assetComposerLogMode = isBeta ? kBetaAssetComposerLogMode : 0;

    bool hasWorkMode = false;
    // Mostly one and the same. Where the folder is closed to the user, he starts with what an administrator has set
    // there.
    for (const QString& name : {shared, file}) {
        // The user's own file comes second, so that its values win over the shared ones.
        QSettings store(name, QSettings::IniFormat);
        store.beginGroup(m_group);
        hasWorkMode |= store.contains(kWorkModeKey);
        visitProjectKeys(*this, ReadSetting{store});
        // Noted after reading, since the notes are to hold the values that are now in the members.
        visitProjectKeys(*this, NoteSetting{store, m_known});
        store.endGroup();
        unfinishedExportPaths = readList(store, m_group + kExportPathGroup, m_known);
        unfinishedExportPVRPaths = readList(store, m_group + kExportPVRPathGroup, m_known);

        for (const PlatformTypeDef& platform : m_platforms->platforms()) {
            // Without a stored choice the first platform of the catalogue is taken.
            if (platformTypeName.isEmpty())
                platformTypeName = platform.nm;
            // Creates the entry with the struct's defaults when there is none, so after reading
            // each platform of the catalogue has settings.
            PlatformExportSettings& settings = m_settings[platform.nm];
            const ReadSetting read{store};
            store.beginGroup(m_group + platform.nm);
            read("editor_m_scaleX", settings.scaleX);
            read("editor_m_scaleY", settings.scaleY);
            visitPlatformKeys(settings, m_paths[platform.nm], read);
            visitPlatformKeys(settings, m_paths[platform.nm], NoteSetting{store, m_known});
            store.endGroup();
        }
    }
    return hasWorkMode ? std::optional(workMode) : std::nullopt;
}

Status EditorProjectOptions::writeEditorOptions() {
    // Before the first read there is no project to write for, which is no error.
    if (m_group.isEmpty())
        return {};
    QSettings store(m_file, QSettings::IniFormat);
    store.beginGroup(m_group);
    visitProjectKeys(*this, WriteChanges{store, m_known});
    store.endGroup();
    writeList(store, m_group + kExportPathGroup, "editor_m_lastProjectPath_", unfinishedExportPaths, m_known);
    writeList(store, m_group + kExportPVRPathGroup, "editor_m_lastProjectPVRPath_", unfinishedExportPVRPaths, m_known);

    for (const PlatformTypeDef& platform : m_platforms->platforms()) {
        const PlatformExportSettings settings = getPlatformSettings(platform.nm);
        const PlatformExportPaths paths = getExportPath(platform.nm);
        store.beginGroup(m_group + platform.nm);
        visitPlatformKeys(settings, paths, WriteChanges{store, m_known});
        store.endGroup();
    }
    // Written here and not left to the destructor, since the status can tell of a failed write
    // only afterwards.
    store.sync();
    if (store.status() == QSettings::NoError)
        return {};
    // The values may not have reached the file. With the notes dropped, the next write cannot skip
    // them as already stored.
    m_known = {};
    return failure("Cannot write " + m_file);
}

PlatformExportSettings EditorProjectOptions::getPlatformSettings(const QString& platformName) const {
    if (m_settings.contains(platformName))
        return m_settings[platformName];
    // The struct's own defaults are not all zero: packing is on, the profile indexes are -1 and
    // `datMaxSize` is 5. The visit turns these into false and 0.
    PlatformExportSettings zeroed;
    PlatformExportPaths unused;
    visitPlatformKeys(zeroed, unused, []<typename T>(const char*, T& member) { member = T(); });
    return zeroed;
}

void EditorProjectOptions::setPlatformSettings(const PlatformExportSettings& settings) {
    // An unknown ID changes nothing.
    if (const PlatformTypeDef* platform = m_platforms->platformById(settings.platformTypeID))
        m_settings[platform->nm] = settings;
}

PlatformExportPaths EditorProjectOptions::getExportPath(const QString& platformName) const {
    return m_paths.value(platformName);
}

void EditorProjectOptions::setExportPath(int platformTypeId, const PlatformExportPaths& paths) {
    if (const PlatformTypeDef* platform = m_platforms->platformById(platformTypeId))
        m_paths[platform->nm] = paths;
}

void EditorProjectOptions::removeLastExportPath() {
    if (!unfinishedExportPaths.isEmpty())
        unfinishedExportPaths.removeLast();
}

void EditorProjectOptions::removeLastExportPVRPath() {
    if (!unfinishedExportPVRPaths.isEmpty())
        unfinishedExportPVRPaths.removeLast();
}

} // namespace tessarine
