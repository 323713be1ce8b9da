/*
 * Copies folders between an export, its converted copy and the previous export, by replacing or
 * merging them. A small settings file in "common" records which project an export came from.
 * copyPlatformFolders writes it to both folders, and copyPreviousResources reuses earlier folders
 * only if it names the present project in both. A step that fails is reported and ends the chain.
 */
#include "export/pipeline/run/ConvertedCopy.h"

#include "common/files/LinkGuard.h"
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

constexpr char kProjectPathKey[] = "Project_path/path";

bool replaceFolder(ExportContext& context, const QString& source, const QString& target) {
    // The default build exports into the folders of the previous export.
    if (QDir(source) == QDir(target))
        return true;
    // The target is removed first, so files that the source no longer has do not survive in it, as
    // they would in a merge.
    return succeeded(context, removeFolder(target), message(Message::ExportFolderNotCopied).arg(source, target)) &&
           copyExportFolder(context, source, target);
}

QString originFile(const QString& folder) {
    return QDir::cleanPath(folder + "/common/" + kOriginFileName);
}

bool writeProjectOrigin(ExportContext& context, const QString& folder) {
    const QString path = originFile(folder);
    removeLink(toPath(path));
    QSettings origin(path, QSettings::IniFormat);
    origin.setValue(kProjectPathKey, context.projectFile);
    // QSettings writes late, so the file has to be synced before status() can tell of a failed
    // write.
    origin.sync();
    return origin.status() == QSettings::NoError || context.reporter.fail(message(Message::NamedFileNotOpen).arg(path));
}

/// A run that was cut short has left no origin, and the default builds of all projects share a folder.
bool holdsExportOf(const ExportContext& context, const QString& folder) {
    const QSettings origin(originFile(folder), QSettings::IniFormat);
    // Only the folders are compared, so another project file in the same folder passes as the same
    // project.
    return QFileInfo(origin.value(kProjectPathKey).toString()).path() == context.projectFolder();
}

} // namespace

bool copyExportFolder(ExportContext& context, const QString& source, const QString& target) {
    return succeeded(context, copyFolder(source, target, IfExists::Replace),
                     message(Message::ExportFolderNotCopied).arg(source, target));
}

bool copyExportedResources(ExportContext& context, const QString& pvrFolder) {
    return copyExportFolder(context, context.exportFolder + "common", pvrFolder + "/common");
}

bool copyPreviousResources(ExportContext& context, const PlatformExportPaths& previous, const QString& pvrFolder) {
    // Both origins are checked before either folder is replaced, so a refused run leaves the
    // present resources as they were.
    if (!holdsExportOf(context, previous.lastProjectPath) || !holdsExportOf(context, previous.lastProjectPathPVR))
        return context.reporter.fail(QObject::tr("Previous export is non existent"));
    // exportFolder and lastProjectPath have to end in a slash here, while pvrFolder and
    // lastProjectPathPVR get one added.
    return replaceFolder(context, previous.lastProjectPath + "common", context.exportFolder + "common") &&
           replaceFolder(context, previous.lastProjectPathPVR + "/common", pvrFolder + "/common");
}

bool copyPlatformFolders(ExportContext& context, const QString& pvrFolder) {
    // The origins are written only after the layouts have been copied, so a copy that fails here
    // writes no new origin.
    if (!replaceFolder(context, context.exportFolder + "platforms", pvrFolder + "/platforms") ||
        !writeProjectOrigin(context, context.exportFolder) || !writeProjectOrigin(context, pvrFolder))
        return false;
    tidyFolder(pvrFolder + "/common");
    return true;
}

} // namespace tessarine::exporting
