#include "export/pipeline/run/ConvertedCopy.h"

#include "common/files/qt/QtFiles.h"
#include "export/assets/state/FileWork.h"
#include "export/pipeline/run/Steps.h"
#include "project/model/Messages.h"

#include <QDir>
#include <QSettings>

namespace tessarine::exporting {

using level::message;
using level::Message;

namespace {

bool replaceFolder(ExportContext& context, const QString& source, const QString& target) {
    // The default build exports into the folders of the previous export.
    if (QDir(source) == QDir(target))
        return true;
    return succeeded(context, removeFolder(target), message(Message::ExportFolderNotCopied).arg(source, target)) &&
           copyExportFolder(context, source, target);
}

bool writeProjectOrigin(ExportContext& context, const QString& folder) {
    const QString path = QDir::cleanPath(folder + "/common/fromProject.ini");
    QSettings origin(path, QSettings::IniFormat);
    origin.setValue("Project_path/path", context.projectFile);
    origin.sync();
    return origin.status() == QSettings::NoError || context.reporter.fail(message(Message::NamedFileNotOpen).arg(path));
}

} // namespace

bool copyExportFolder(ExportContext& context, const QString& source, const QString& target) {
    return succeeded(context, copyFolder(source, target, IfExists::Replace),
                     message(Message::ExportFolderNotCopied).arg(source, target));
}

bool copyPreviousResources(ExportContext& context, const PlatformExportPaths& previous, const QString& pvrFolder) {
    const QString common = previous.lastProjectPath + "common";
    const QString convertedCommon = previous.lastProjectPathPVR + "/common";
    if (previous.lastProjectPath.isEmpty() || !QFileInfo(common).isDir() || !QFileInfo(convertedCommon).isDir())
        return context.reporter.fail(QObject::tr("Previous export is non existent"));
    return replaceFolder(context, common, context.exportFolder + "common") &&
           replaceFolder(context, convertedCommon, pvrFolder + "/common");
}

bool copyPlatformFolders(ExportContext& context, const QString& pvrFolder) {
    if (!replaceFolder(context, context.exportFolder + "platforms", pvrFolder + "/platforms") ||
        !writeProjectOrigin(context, context.exportFolder) || !writeProjectOrigin(context, pvrFolder))
        return false;
    tidyFolder(pvrFolder + "/common");
    return true;
}

} // namespace tessarine::exporting
