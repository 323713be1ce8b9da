#pragma once

#include "export/assets/state/ExportContext.h"
#include "project/storage/ProjectDataManager.h"

namespace tessarine::exporting {

/// One export of the open project: by the Export program, inside LevelComposer, or for AssetComposer.
/// It leaves the project as it found it, and records its folders in the project's settings.
class ExportRun {
public:
    /// The cache folder and the encoders' time limit come from the editor's options. A run in the editor has fixed
    /// values for the settings from `dontUseForIncrementalExport` on. Without `tools` it starts the real encoders.
    ExportRun(level::ProjectDataManager& storage, ExportHost& host, const ExportSettings& settings, RunKind kind,
              ToolRunner* tools = nullptr);

    /// Starts and finishes the host's progress. False when the export was cancelled or has reported a failure.
    [[nodiscard]] bool exportProject();

    /// Holds the logs and the resources before their conversion; ends with "/". Empty until the run has named it.
    [[nodiscard]] const QString& exportFolder() const { return m_context.exportFolder; }
    /// The build: the converted copy of the export folder. AssetComposer's run makes none.
    [[nodiscard]] const QString& exportPvrFolder() const { return m_exportPvrFolder; }
    /// What the build will lack or show wrong although no box has said so.
    [[nodiscard]] const QStringList& skippedWarnings() const { return m_reporter.skippedWarnings(); }

private:
    [[nodiscard]] bool inEditor() const { return m_context.kind == RunKind::Editor; }
    /// The editor's default build replaces the last one of any project. Its folder also holds finished exports, so it
    /// never counts as unfinished.
    [[nodiscard]] bool hasFixedFolder() const { return inEditor() && m_context.settings.exportCurrentLayoutOnly; }

    bool checkSettings();
    bool makeDatedFolder();
    bool prepareCommonFolder();
    bool prepareAtlasFolder();
    bool refuse(const QString& text);

    bool updateAtlases();
    bool exportBuild();
    bool askToUpdateMasks();
    bool exportMainPart(bool masksConfirmed);
    void updateResourceBase();
    bool checkProfiles(bool packProfileFound);
    bool exportResources();
    bool saveVova();
    bool convertResources();
    bool exportLayouts();
    /// After a failed copy between the export's own folders, not even the additional packs are tried.
    bool abandonUnless(bool copied);

    void recordStart();
    void recordEnd();
    void writeProjectOptions();

    level::ProjectDataManager& m_storage;
    EditorProjectOptions& m_projectOptions;
    ExportHost& m_host;
    ExportReporter m_reporter;
    SystemToolRunner m_systemTools{m_reporter};
    ExportContext m_context;
    QString m_exportPvrFolder;
    bool m_abandoned = false;
};

} // namespace tessarine::exporting
