#pragma once

#include "common/environment/PlatformSets.h"
#include "export/assets/conversion/ToolRunner.h"
#include "export/assets/state/ExportReporter.h"
#include "export/assets/state/ExportSettings.h"
#include "export/assets/state/ExportState.h"
#include "project/model/ProjectDocument.h"
#include "project/storage/resources/ProjectResources.h"

#include <QFileInfo>

namespace tessarine::exporting {

enum class RunKind {
    /// The full run of the Export program.
    Program,
    /// The full run inside LevelComposer.
    Editor,
    /// The update in place that AssetComposer asks for.
    AssetComposer
};

/// All that one export works with. Each step is a function of it that gives false to end the export, and has then
/// told the user why, unless the user has cancelled.
struct ExportContext {
    const level::ProjectDocument& document;
    ExportReporter& reporter;
    ToolRunner& tools;

    RunKind kind = RunKind::Program;
    ExportSettings settings;
    PlatformTypeDef platform;
    QString projectFile;
    /// The export's own copy, read for its platform.
    level::ProjectResources resources;
    QList<level::Layout*> layoutsToExport;

    /// Ends with "/".
    QString exportFolder;
    /// The "imgs" folder that resources are exported to, without a trailing "/". That of pack N has N appended.
    QString exportResourceDir;

    ExportState state;

    [[nodiscard]] QString projectFolder() const { return QFileInfo(projectFile).absolutePath(); }
};

} // namespace tessarine::exporting
