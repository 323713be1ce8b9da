#include "export/pipeline/layouts/ProjectFiles.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/qt/QtFiles.h"
#include "common/files/qt/SameContent.h"
#include "common/formats/models/ModelTables.h"
#include "export/assets/state/MissingFiles.h"
#include "export/pipeline/packs/AdditionalPacks.h"
#include "export/pipeline/run/Steps.h"
#include "project/model/Messages.h"
#include "project/model/scans/PropertyWalk.h"
#include "project/storage/project/LevelConfigs.h"
#include "project/storage/resources/ModelsFolder.h"

#include <QDir>

namespace tessarine::exporting {

using level::PropertyTypeCode;

namespace {

/// Without the levels of the packs that are named.
QStringList namedFiles(const level::Layout& layout, const QString& projectFolder, bool withLevels,
                       const QStringList& packs) {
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
        for (const level::LevelEntry& entry : level::readLevelConfig(projectFolder, config)) {
            if (!packs.contains(packName(entry.pack)))
                files << entry.file;
        }
    }
    files.removeDuplicates();
    return files;
}

QStringList levelFilesOf(const ExportContext& context, const level::Layout& layout) {
    const bool everyLevel = context.kind == RunKind::Editor;
    return namedFiles(layout, context.projectFolder(), everyLevel || !hasAdditionalPacks(context.settings),
                      everyLevel ? QStringList() : context.settings.checkedPackNames);
}

bool isMissing(const QString& folder, const QString& name) {
    const std::optional<QString> path = containedPath(folder, name);
    return !path || !QFileInfo::exists(*path);
}

} // namespace

QStringList missingFiles(const level::Layout& layout, const QString& projectFolder) {
    QStringList missing;
    for (const QString& name : namedFiles(layout, projectFolder, true, {})) {
        if (isMissing(projectFolder, name))
            missing << projectFolder + '/' + name;
    }
    return missing;
}

bool copyBuildFile(ExportReporter& reporter, const QString& name, const QString& fromFolder,
                   const QStringList& toFolders, QStringList& missing) {
    if (isMissing(fromFolder, name)) {
        missing << fromFolder + '/' + name;
        return true;
    }
    return std::ranges::all_of(toFolders, [&](const QString& folder) {
        const Status copied = level::copyProjectFile(name, folder, fromFolder);
        return copied || reporter.fail(reasonOf(copied));
    });
}

bool copyLevelFiles(ExportContext& context, const level::Layout& layout, const QString& targetFolder) {
    const QStringList ownFiles = QDir(targetFolder).entryList(QDir::Files);
    QStringList missing;
    const bool copied = std::ranges::all_of(levelFilesOf(context, layout), [&](const QString& file) {
        const QString name = QDir::cleanPath(file);
        if (ownFiles.contains(name) &&
            !haveSameContent(context.projectFolder() + '/' + name, targetFolder + '/' + name))
            return context.reporter.fail(
                QObject::tr(
                    "The build has a file of its own with the name of %1. Rename the one that your objects use.")
                    .arg(name));
        return copyBuildFile(context.reporter, file, context.projectFolder(), {targetFolder}, missing);
    });
    warnOfMissing(context.reporter, missing);
    return copied;
}

bool copyModelsDatabase(ExportContext& context) {
    const QString from = level::modelsFolder(context.resources);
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
