/*
 * Writes screens, a scene or an object into a folder as one item file, together with the resources
 * and files they use. The XML is built in memory from the items, the references to the project's
 * bases and a description of linked items. Then it is written to disk, followed by the resources
 * and at last the objects' own files. The caller passes the result to reportOutcome, which can
 * delete the folder.
 */
#include "levelcomposer/exchange/ItemExporter.h"

#include "levelcomposer/exchange/ItemFolder.h"
#include "levelcomposer/exchange/ItemResources.h"
#include "levelcomposer/exchange/LinkedItems.h"
#include "project/storage/Warnings.h"
#include "project/storage/elements/ElementWriter.h"

namespace tessarine::level {

bool ItemExporter::exportItem(PropertyOwner& item) {
    return exportItems({&item}, item.kind(), item_folder::kItemFile);
}

bool ItemExporter::exportScreens(const QList<Screen*>& screens) {
    return exportItems({screens.begin(), screens.end()}, ItemKind::Screen, item_folder::kScreensFile);
}

// `fileName` begins with a slash and is appended to the folder as it is.
bool ItemExporter::exportItems(const QList<PropertyOwner*>& items, ItemKind kind, const QString& fileName) {
    QList<SceneObject*> content;
    for (PropertyOwner* item : items)
        content << contentOf(*item);

    const QByteArray text = xmlText([&](Saver& saver) {
        ElementWriter writer(saver);
        saver.startElement(item_folder::kRoot);
        writeResources(saver);
        // The sections tell ItemImporter what the file holds: objects alone, scenes alone, or
        // scenes together with screens. An object export has exactly one item, so first() is valid
        // there.
        if (kind == ItemKind::Object) {
            saver.startElement(item_folder::kObjects);
            writer.saveObjectElement(*content.first());
            saver.endElement();
        } else if (kind == ItemKind::Screen || kind == ItemKind::Scene) {
            saver.startElement(item_folder::kScenes);
            for (const SceneObject* scene : std::as_const(content))
                writer.saveSceneElement(*static_cast<const Scene*>(scene));
            saver.endElement();
        }
        if (kind == ItemKind::Screen) {
            saver.startElement(item_folder::kScreens);
            for (PropertyOwner* screen : items)
                writer.saveScreenElement(*static_cast<Screen*>(screen));
            saver.endElement();
        }
        // Describes what the items refer to outside the export, so that the importer can tell
        // whether its project has the same. Without a current layout this is left out.
        if (const Layout* layout = m_storage.context().document.currentLayout())
            writeLinkedItems(saver, items, {m_storage.getProjectFilePath(), *layout, m_storage.resources()});
        saver.endElement();
    });

    const QString path = m_folder + fileName;
    // If the item file cannot be written, the resources are not attempted.
    if (!succeeded(writeFile(path, text), m_storage.context().prompts, Message::NamedFileNotOpen, path) ||
        !exportItemResources(m_storage, items, m_folder))
        return false;
    // A file that is not copied here is reported but does not turn the export into a failure.
    for (PropertyOwner* item : items)
        copyItemFiles(*item, m_folder, m_storage.getProjectDir());
    return true;
}

void ItemExporter::writeResources(Saver& saver) const {
    const auto writeBase = [&](const char* tag, const QString& baseName, const QString& path) {
        saver.startElement(tag);
        saver.writeAttribute("base_name", baseName);
        saver.writeAttribute("path", path);
        saver.writeIntAttribute("rp", 1);
        saver.endElement();
    };
    saver.startElement("resources");
    writeBase("graphical_resources", "imgs", "imgs");
    // A project without a texts base gets no such element.
    if (const ResourceLocation& texts = m_storage.resources().textLocation; texts.isSet())
        writeBase("string_resources", texts.baseName, texts.relativeFolder(m_storage.getProjectDir()));
    saver.endElement();
}

void ItemExporter::reportOutcome(bool exported) const {
    Prompts& prompts = m_storage.context().prompts;
    if (exported)
        return prompts.warn(QObject::tr("Over"), QObject::tr("Export is over"));
    const Answer answer = prompts.ask({.text = QObject::tr("Export over with error."),
                                       .answers = Answer::Ok | Answer::Cancel,
                                       .informativeText = QObject::tr("Do you want to delete broken export?")});
    if (answer != Answer::Ok)
        return;
    // Removes the whole folder, with anything else that is in it.
    if (const Status removed = removeFolder(m_folder); !removed)
        reportError(prompts, reasonOf(removed));
}

} // namespace tessarine::level
