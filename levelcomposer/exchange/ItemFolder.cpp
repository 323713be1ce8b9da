/*
 * Helpers shared by export and import: they list the objects that make up an item, copy the files
 * these name, and report what could not be copied.
 */
#include "levelcomposer/exchange/ItemFolder.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "project/model/items/Screen.h"
#include "project/storage/Warnings.h"

namespace tessarine::level {

QList<SceneObject*> contentOf(PropertyOwner& item) {
    if (const auto* screen = qobject_cast<Screen*>(&item))
        return {screen->getScenes().begin(), screen->getScenes().end()};
    // The cast gives null for a layout or a folder, hence the empty list.
    auto* object = qobject_cast<SceneObject*>(&item);
    return object ? QList{object} : QList<SceneObject*>();
}

void copyItemFiles(PropertyOwner& item, const QString& toFolder, const QString& fromFolder, const NameCheck& mayCopy) {
    QStringList failures;
    for (const SceneObject* object : contentOf(item))
        failures << copyObjectFiles(*object, toFolder, fromFolder, IfExists::Replace, mayCopy);
    // Several objects may name the same file, so equal messages are shown once.
    failures.removeDuplicates();
    for (const QString& text : std::as_const(failures))
        reportError(item.context().prompts(), text);
}

bool reportCopyFailure(Prompts& prompts, const QString& text) {
    writeLog(kFailureLogLevel, "ProjectDataManager " + text);
    return reportError(prompts, text);
}

} // namespace tessarine::level
