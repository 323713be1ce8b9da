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
        for (const SpecialBlock& task : tasks)
            saver.writeElement(*writeSpecialBlock(taskOrganizer, task));
        if (const Layout* layout = storage.context().document.currentLayout())
            writeHolder(saver, static_cast<SceneObject&>(*taskOrganizer.ownerObject()), storage.getProjectFilePath(),
                        *layout);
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
    std::optional<LinkedItems> linked;
    if (layout)
        linked.emplace(*root, storage.getProjectFilePath(), *layout);
    const bool hasItems = !linked || linked->areAllHere();
    const bool isOurs = hasItems && (!linked || linked->hasSameBases());
    const std::span<const ReferenceKind> known = hasItems ? kToItems : std::span<const ReferenceKind>();
    ImportedTasks imported;
    for (const XmlElement* element : root->children(kind)) {
        SpecialBlock& task = imported.tasks.emplace_back(readSpecialBlock(taskOrganizer, *element));
        if (!isOurs)
            imported.cleared << clearIds(task, taskOrganizer.definitions(), context.sets(), known);
    }
    return imported;
}

} // namespace tessarine::level
