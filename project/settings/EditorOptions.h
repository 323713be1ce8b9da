#pragma once

#include "common/environment/EditorProjectOptions.h"
#include "common/files/qt/Backups.h"

#include <QPoint>
#include <QSize>
#include <QVariantMap>

#include <vector>

namespace tessarine::level {

/// Below the system folder: for exports without a folder of their own, and for the default build of a shared project.
inline constexpr char kDefaultExportFolder[] = "temp/projects/Tarvelmont/project/";

/// An entry of the utilities menu.
struct EditorUtility {
    QString name;
    QString path;

    bool operator==(const EditorUtility&) const = default;
};

/// Red, green, blue and alpha as decimal numbers.
using GuideColor = QStringList;

/// LevelComposer's own preferences. Whoever changes one calls `writeEditorOptions` to make it last.
class EditorOptions {
public:
    /// Builds with different suffixes keep separate stores.
    explicit EditorOptions(QString buildSuffix = getAppNameSuffix());

    /// Settles the system folder, looks for catalogues and translations, and takes every value that the store holds.
    void readEditorOptions();
    void writeEditorOptions() const;

    [[nodiscard]] const QString& buildSuffix() const { return m_buildSuffix; }
    [[nodiscard]] bool isMultiUser() const { return workMode != WorkMode::SingleUser; }
    [[nodiscard]] QString languageCode() const { return QStringList{"en", "ru"}.value(language, "cn"); }
    [[nodiscard]] BackupPolicy backupPolicy(const QString& projectName) const {
        return {bakSaveMode, bakSaveDir, projectName};
    }

    /// The base names of the object catalogues in the system folder, and of the translations.
    [[nodiscard]] const QStringList& getSetsList() const { return m_setsList; }
    [[nodiscard]] const QStringList& getTranslationsList() const { return m_translationsList; }

    [[nodiscard]] bool hasDialogPos(const QString& name) const { return m_dialogsPos.contains(name); }
    [[nodiscard]] bool hasDialogSize(const QString& name) const { return m_dialogsSize.contains(name); }
    [[nodiscard]] QPoint dialogPos(const QString& name) const { return m_dialogsPos.value(name).toPoint(); }
    [[nodiscard]] QSize dialogSize(const QString& name) const { return m_dialogsSize.value(name).toSize(); }
    void setDialogPos(const QString& name, QPoint pos) { m_dialogsPos.insert(name, pos); }
    void setDialogSize(const QString& name, QSize size) { m_dialogsSize.insert(name, size); }

    /// The language of the game's texts as the editor shows them; `languageCode` names it.
    int language = 1;
    WorkMode workMode = WorkMode::SingleUser;
    /// Seconds between two refreshes of a multi-user project, and the least that this may shrink to.
    int updateTimerInterval = 60;
    int updateTimerMinInterval = 5;
    bool autosaveEnabled = false;
    /// Minutes.
    int autosaveTime = 5;
    BackupMode bakSaveMode = BackupMode::TemporaryFolder;
    QString bakSaveDir;
    int logHistorySize = 50;
    bool logHistoryHEnabled = true;
    bool logHistoryLEnabled = true;

    QString currentSets;
    QString currentLang;
    QString styleSheet = "none";
    int toolbarIconSize = 32;
    int machineColumnWidth = 275;
    bool findDialogAutoSwitch = false;
    bool showViewerTimeDialog = true;
    std::vector<EditorUtility> utilities;

    bool moveScene = false;
    bool drawGrid = true;
    int gridSize = 30;
    bool showRulers = true;
    int renderMode = 0;
    bool drawGuides = true;
    bool guidesAutosave = false;
    bool guidesAskToSave = true;
    int guidesSnapRadius = 10;
    int guidesWidth = 2;
    GuideColor guidePivotColor;
    GuideColor guidePivotActiveColor;
    GuideColor guideGeometryColor;
    GuideColor guideGeometryActiveColor;
    GuideColor guideSelectedObjectColor;

    QString customSysPath;
    QString customToolsPath;
    QString customViewerPath;
    /// The folder of "projects.ini".
    QString projectOptionsDir;
    QString defaultProjectDir;
    QString defaultExportDir;
    QString defaultHiddenConfigDir;
    QString exportHelperPath;
    QString deployToolPath;
    QString deployConfigDir;
    /// Minutes that one run of the texture converter may take.
    int updateTextureExportTime = 30;

    /// Seconds that another user's lock is waited for. Like `turboRender`, it is never stored.
    int lockWaitTime = 7;
    bool turboRender = false;

private:
    template <typename Self, typename Visit>
    static void visitKeys(Self& self, Visit visit);
    void deriveDefaults();
    void readUtilities(const QSettings& store);
    void findSetsFiles();

    QString m_buildSuffix;
    QStringList m_setsList;
    QStringList m_translationsList;
    QVariantMap m_dialogsPos;
    QVariantMap m_dialogsSize;
};

} // namespace tessarine::level
