#pragma once

#include "common/environment/PlatformSets.h"
#include "common/environment/SettingsKeys.h"
#include "common/files/Result.h"

#include <QMap>
#include <QStringList>

#include <optional>

namespace tessarine {

/// The numbers are those of the settings stores.
enum class WorkMode { SingleUser = 0, MultiUser = 1 };

/// What the user chose last when exporting for one platform.
struct PlatformExportSettings {
    float scaleX = 0;
    float scaleY = 0;
    int mode = 0;
    int qualityIndex = 0;
    int optimizationIndex = 0;
    bool convertToPVRFormat = true;
    bool packResources = true;
    bool packDynResources = true;
    bool releaseMode = false;
    bool incrementalExport = true;
    int platformTypeID = 0;
    bool forceContainerSettings = false;
    bool launchScriptAfterwards = false;
    /// -1 for none.
    int packProfileIndex = -1;
    int preloadProfileIndex = -1;
    QString path;
    QStringList checkedLayouts;
    int textureSizeIndex = 0;
    bool imgColorCorrosion = false;
    int datMaxSize = 5;

    bool operator==(const PlatformExportSettings&) const = default;
};

/// The folders of a platform's last completed export.
struct PlatformExportPaths {
    QString lastProjectPath;
    QString lastProjectPathPVR;

    bool operator==(const PlatformExportPaths&) const = default;
};

/// One project's groups in "projects.ini", which LevelComposer, AssetComposer and Export share.
class EditorProjectOptions {
public:
    /// `platforms` outlives this object.
    explicit EditorProjectOptions(const PlatformSets& platforms) : m_platforms(&platforms) {}

    /// Replaces every value by that of the project whose file is `projectPath`. A beta build logs more by default.
    /// Gives the work mode when the file holds one for the project; LevelComposer then switches to it.
    std::optional<WorkMode> readEditorOptions(const QString& optionsFolder, const QString& projectPath, bool isBeta);
    /// Writes what has changed in the groups of the project read last. All else in the file stays as other programs
    /// have written it meanwhile.
    Status writeEditorOptions();

    /// All zero and off for a name that is not in the catalogue.
    [[nodiscard]] PlatformExportSettings getPlatformSettings(const QString& platformName) const;
    /// Stores them for the platform with their `platformTypeID`.
    void setPlatformSettings(const PlatformExportSettings& settings);
    [[nodiscard]] PlatformExportPaths getExportPath(const QString& platformName) const;
    void setExportPath(int platformTypeId, const PlatformExportPaths& paths);

    void removeLastExportPath();
    void removeLastExportPVRPath();

    WorkMode workMode = WorkMode::SingleUser;
    /// The platform chosen last in the export dialog.
    QString platformTypeName;
    /// As a database or as JSON, by the number that Export knows.
    int textsExportType = 1;
    QString lastResourceExportProjectPath;
    int editorLogMode = 0;
    int assetComposerLogMode = 0;
    QString hiddenConfigFile;
    /// The folders of export runs that never ended; the two lists belong together index by index.
    QStringList unfinishedExportPaths;
    QStringList unfinishedExportPVRPaths;

private:
    template <typename Self, typename Visit>
    static void visitProjectKeys(Self& self, Visit visit);

    const PlatformSets* m_platforms;
    QString m_file;
    QString m_group;
    KnownSettings m_known;
    QMap<QString, PlatformExportSettings> m_settings;
    QMap<QString, PlatformExportPaths> m_paths;
};

} // namespace tessarine
