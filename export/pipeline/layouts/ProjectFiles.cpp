#include "export/pipeline/layouts/ProjectFiles.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/models/ModelTables.h"
#include "export/pipeline/packs/AdditionalPacks.h"
#include "export/pipeline/run/Steps.h"
#include "project/model/Messages.h"
#include "project/model/scans/PropertyWalk.h"
#include "project/storage/project/LevelConfigs.h"

#include <QDir>

namespace tessarine::exporting {

using level::PropertyTypeCode;

namespace {

QStringList levelFilesOf(const ExportContext& context, const level::Layout& layout) {
    const bool everyLevel = context.kind == RunKind::Editor;
    const bool withLevels = everyLevel || !hasAdditionalPacks(context.settings);
    QStringList files;
    QStringList configs;
    for (const level::SceneObject* object : layout.allObjects()) {
        level::walkOwnValues(*object, [&](const level::WalkedValue& walked) {
            if (walked.def.code == PropertyTypeCode::File)
                files << walked.value;
            else if (walked.def.code == PropertyTypeCode::HidCfg && withLevels)
                configs << walked.value;
        });
    }
    configs.removeDuplicates();
    for (const QString& config : configs) {
        files << config;
        for (const level::LevelEntry& entry : level::readLevelConfig(context.projectFolder(), config)) {
            if (everyLevel || !context.settings.checkedPackNames.contains(packName(entry.pack)))
                files << entry.file;
        }
    }
    files.removeDuplicates();
    return files;
}

} // namespace

void copyLevelFiles(ExportContext& context, const level::Layout& layout, const QString& targetFolder) {
    const QString projectFolder = context.projectFolder();
    for (const QString& file : levelFilesOf(context, layout)) {
        if (const Status copied = level::copyProjectFile(file, targetFolder, projectFolder); !copied) {
            context.reporter.report(ReportLevel::Information, reasonOf(copied));
            writeLog(kFailureLogLevel, QString("ProjectDataManager::copyLevelFiles can't copy file %1/%3 to %2/%3")
                                           .arg(projectFolder, targetFolder, file));
        }
    }
}

bool copyModelsDatabase(ExportContext& context) {
    const QString from = QDir::cleanPath(context.resources.resourceLocation.folder + "/..");
    const QString to = QDir::cleanPath(context.exportResourceDir + "/..");
    const Result<sql::Database> held = sql::holdForCopy(toPath(from) / kViewerDatabaseName);
    const Status copied = level::copyProjectFile(kViewerDatabaseName, to, from);
    if (copied)
        return true;
    writeLog(kFailureLogLevel, QString("ProjectDataManager::copyModelsDatabase can't copy file %1/%3 to %2/%3")
                                   .arg(from, to, kViewerDatabaseName));
    return !QDir(from).exists(kViewerDatabaseName) || context.reporter.fail(reasonOf(copied));
}

} // namespace tessarine::exporting
