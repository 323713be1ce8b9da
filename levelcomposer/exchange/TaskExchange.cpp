#include "levelcomposer/exchange/TaskExchange.h"

#include "common/environment/XmlDocuments.h"
#include "common/formats/xml/XmlText.h"
#include "levelcomposer/exchange/ItemFolder.h"
#include "levelcomposer/exchange/LinkedItems.h"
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

std::optional<std::vector<SpecialBlock>> importTasks(const SpecialData& taskOrganizer, const QString& path) {
    const auto root = openXmlDocument(path, taskOrganizer.context().prompts());
    if (!root)
        return std::nullopt;
    std::vector<SpecialBlock> tasks;
    for (const auto& element : root->children()) {
        if (taskOrganizer.definition(QStringList{element->name()}).isDefined())
            tasks.push_back(readSpecialBlock(taskOrganizer, *element));
    }
    return tasks;
}

bool isFromOpenProject(ProjectDataManager& storage, const QString& path) {
    const auto root = readXmlFile(path);
    const Layout* layout = storage.context().document.currentLayout();
    return !root || !layout || LinkedItems(**root, storage.getProjectFilePath(), *layout).areAllHere();
}

} // namespace tessarine::level
