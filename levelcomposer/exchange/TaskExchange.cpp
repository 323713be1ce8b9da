/*
 * Carries the tasks of a task organizer between projects as an XML file. Export writes the task
 * blocks and then a holder for what their pairs link to; import reads the blocks of one kind and
 * clears the ids that the file's linked items do not make known. Both depend on the current layout
 * for the linked part and go on without it when there is none.
 */
#include "levelcomposer/exchange/TaskExchange.h"

#include "common/environment/XmlDocuments.h"
#include "common/formats/xml/XmlText.h"
#include "levelcomposer/exchange/ItemFolder.h"
#include "levelcomposer/exchange/LinkedItems.h"
#include "project/model/scans/ReferenceRemap.h"
#include "project/objects/SpecialXml.h"
#include "project/storage/Warnings.h"
#include "project/storage/elements/XmlSaver.h"

namespace tessarine::level {

bool exportTask(ProjectDataManager& storage, const SpecialData& taskOrganizer, const std::vector<SpecialBlock>& tasks,
                const QString& folder) {
    const QByteArray text = xmlText([&](Saver& saver) {
        saver.startElement(item_folder::kRoot);
        // The pairs of all tasks are gathered first, so that one holder after the tasks serves
        // them together.
        PropertyList pairs;
        for (const SpecialBlock& task : tasks) {
            saver.writeElement(*writeSpecialBlock(taskOrganizer, task));
            task.appendPairsTo(pairs);
        }
        if (const Layout* layout = storage.context().document.currentLayout())
            writeHolder(saver, taskOrganizer, pairs, {storage.getProjectFilePath(), *layout, storage.resources()});
        saver.endElement();
    });
    const QString path = folder + item_folder::kItemFile;
    return succeeded(writeFile(path, text), taskOrganizer.context().prompts(), Message::NamedFileNotOpen, path);
}

std::optional<ImportedTasks> importTasks(ProjectDataManager& storage, const SpecialData& taskOrganizer,
                                         const QString& kind, const QString& path) {
    const ModelContext& context = taskOrganizer.context();
    const auto root = openXmlDocument(path, context.prompts());
    const Layout* layout = storage.context().document.currentLayout();
    if (!root)
        return std::nullopt;
    ImportedTasks imported;
    PropertyList pairs;
    for (const XmlElement* element : root->children(kind))
        imported.tasks.emplace_back(readSpecialBlock(taskOrganizer, *element)).appendPairsTo(pairs);
    // Without a layout no id can be checked, so the tasks keep their ids as they were read and
    // `cleared` stays empty.
    if (!layout)
        return imported;
    const LinkedItems linked(*root, {storage.getProjectFilePath(), *layout, storage.resources()});
    const IsKnownId isKnown = linked.knownIds(taskOrganizer, pairs);
    // Ids are cleared only now, since `knownIds` needs the pairs of all tasks as they were read.
    for (SpecialBlock& task : imported.tasks)
        imported.cleared << clearIds(task, taskOrganizer.definitions(), context.sets(), isKnown);
    return imported;
}

} // namespace tessarine::level
