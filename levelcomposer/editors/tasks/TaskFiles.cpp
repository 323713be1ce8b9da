/*
 * Asks the user where tasks go to or come from, starting in the project's folder, or in the
 * program's when there is no project folder. An empty result stands for a cancelled dialog as well
 * as for a failure, so a caller just stops on it and needs no message of its own.
 */
#include "levelcomposer/editors/tasks/TaskFiles.h"

#include "common/environment/FileChooser.h"
#include "common/environment/Programs.h"
#include "common/files/qt/Stamps.h"
#include "common/ui/WaitCursor.h"
#include "levelcomposer/editors/core/FolderName.h"
#include "levelcomposer/exchange/ItemFolder.h"
#include "project/storage/Warnings.h"

#include <QDir>

namespace tessarine::level {
namespace {

QString startFolder(const EditorServices& services) {
    const QString project = services.storage.getProjectDir();
    return project.isEmpty() ? programFolder() : project;
}

} // namespace

QString makeTaskExportFolder(const EditorServices& services, const QString& name) {
    const QString parent = services.files.folder(message(Message::SelectExportFolder), startFolder(services));
    if (parent.isEmpty())
        return {};
    const QString stamped =
        plainFolderName(name) + stampOf(services.storage.context().clock.now(), "_yyyy-MM-dd__hh-mm-ss");
    // The call to mkdir also fails for a folder that exists, so an export does not land in an
    // earlier one. A name that containedPath refuses ends in the same message.
    if (const std::optional<QString> folder = containedPath(parent, stamped); folder && QDir().mkdir(*folder))
        return *folder;
    reportError(services.panels.prompts(), message(Message::ExportFolderNotCreated).arg(parent + '/' + stamped));
    return {};
}

QString chooseTaskFile(const EditorServices& services) {
    return services.files.openFile(message(Message::ImportItem), startFolder(services),
                                   QObject::tr("Level Composer Files (*.%1)").arg(item_folder::kItemSuffix));
}

std::optional<ImportedTasks> readTaskFile(const EditorServices& services, const SpecialData& organizer,
                                          const QString& kind, const QString& path) {
    std::optional<ImportedTasks> imported = [&] {
        const WaitCursor waiting;
        return importTasks(services.storage, organizer, kind, path);
    }();
    // When importTasks gives nothing, that is passed on without a second message; a file that was
    // read but has no task of this kind is reported below. The wait cursor went with the lambda,
    // before any prompt opens.
    if (!imported || !imported->tasks.empty())
        return imported;
    reportError(services.panels.prompts(), message(Message::ImportScreensFailed));
    return std::nullopt;
}

} // namespace tessarine::level
