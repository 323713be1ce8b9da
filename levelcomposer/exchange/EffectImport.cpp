/*
 * Brings an effect from an exported item folder into the project. Both XML files are opened and
 * the attributes checked against the catalogue before the project is touched. Then each listed
 * picture is found or added in the resource base, which yields a map from package ids to project
 * ids. The base is saved once, and with that map the picture ids in the XML are rewritten before
 * the special blocks are read from it.
 */
#include "levelcomposer/exchange/EffectImport.h"

#include "common/environment/XmlDocuments.h"
#include "common/files/qt/NumberedName.h"
#include "common/files/qt/SameContent.h"
#include "levelcomposer/exchange/ItemFolder.h"
#include "levelcomposer/exchange/ResourceBaseUpdater.h"
#include "project/objects/SpecialXml.h"
#include "project/storage/Warnings.h"
#include "project/storage/elements/ElementNames.h"

namespace tessarine::level {

namespace {

/// Empty for a picture that was not imported: its id in the package would name some other one in the project.
QString importedId(const QString& packageId, const IdMap& newIds) {
    // For a text that is not a number toInt gives 0, which might be a key of the map, so the flag
    // has to be asked too.
    bool isNumber = false;
    const auto found = newIds.find(packageId.toInt(&isNumber));
    return isNumber && found != newIds.end() ? QString::number(*found) : QString();
}

/// The attributes at and below an element that the catalogue does not define.
void findUndefined(const XmlElement& element, QStringList kinds, const SpecialData& effect, QStringList& undefined) {
    kinds << element.name();
    const PropertyDefList& definitions = effect.definition(kinds).children;
    for (const auto& [name, value] : element.attributes()) {
        if (!definitions.find(name) && name != effect.traits().nameKey)
            undefined << name;
    }
    for (const auto& child : element.children())
        findUndefined(*child, kinds, effect, undefined);
}

/// Makes the pictures of an element and those below it follow `newIds`.
void updateResIDForImportEffects(XmlElement& element, QStringList kinds, const SpecialData& effect,
                                 const IdMap& newIds) {
    kinds << element.name();
    const PropertyDefList& definitions = effect.definition(kinds).children;
    // Goes over a copy of the attributes, since setAttribute changes the list itself. With a map
    // of 12 to 40, a picture "12" becomes "40", and "13" becomes empty.
    for (const auto& [name, value] : std::vector(element.attributes())) {
        if (const PropertyDef* def = definitions.find(name); def && def->code == PropertyTypeCode::ResId)
            element.setAttribute(name, importedId(value, newIds));
    }
    for (const auto& child : element.children())
        updateResIDForImportEffects(*child, kinds, effect, newIds);
}

// The pointers lead into `item`, which must outlive them. An item without an objects section gets
// an empty one, and the result is empty.
std::vector<XmlElement*> effectObjects(XmlElement& item) {
    std::vector<XmlElement*> objects;
    for (const auto& element : item.ensureChild(item_folder::kObjects).children()) {
        if (!QStringList{xml::kObject, xml::kState, xml::kComment}.contains(element->name()))
            objects.push_back(element.get());
    }
    return objects;
}

/// Tells the user what is missing in the catalogue.
bool checkAttributes(const SpecialData& effect, const std::vector<XmlElement*>& objects) {
    // Collects the names from all objects first, so that the user gets one message with each name
    // once.
    QStringList undefined;
    for (const XmlElement* element : objects)
        findUndefined(*element, {}, effect, undefined);
    undefined.removeDuplicates();
    return undefined.isEmpty() ||
           reportError(effect.context().prompts(), message(Message::ImportEffectFailed).arg(undefined.join('\n')));
}

} // namespace

int importImageResource(ProjectResources& resources, const QString& sourceFolder, const XmlElement& element,
                        Prompts& prompts) {
    ImageResourceInfo image;
    image.readXml(element);
    const auto notCopied = [&](const QString& path) {
        reportCopyFailure(prompts, message(Message::ImageNotCopied).arg(path));
        return kNoId;
    };
    // The source must lie within the package folder and the name must be a plain one, as both come
    // from the package's XML.
    const std::optional<QString> source = containedPath(sourceFolder, image.fileName());
    QString target = resources.filePath(image.fileName());
    if (!source || target.isEmpty() || !isPlainName(image.src))
        return notCopied(sourceFolder + '/' + image.fileName());

    ResourceBase& base = resources.base;
    // An image counts as known only if folder, name and content agree. One with the same name but
    // other content is added under a new name below.
    for (auto known = base.images.cbegin(); known != base.images.cend(); ++known) {
        if (known->dir == image.dir && known->src == image.src && QFileInfo::exists(target) &&
            haveSameContent(target, *source))
            return known.key();
    }

    if (const QString folder = QFileInfo(target).path();
        !succeeded(makeFolder(folder), prompts, Message::ImageFolderNotCreated, folder))
        return kNoId;
    // The new name goes into image.src as well, so that the record in the base matches the file on
    // disk.
    while (QFileInfo::exists(target)) {
        const QFileInfo taken(image.src);
        image.src = nextNumberedName(taken.baseName()) + '.' + taken.suffix();
        target = resources.filePath(image.fileName());
    }
    if (!copyFile(*source, target))
        return notCopied(*source);

    // Raises the counter at least once, and further while an image has that id. With maxIntId 20
    // and an image 21 present, the new id is 22. It runs after the copy, so a failed copy uses up
    // no id.
    do
        ++base.maxIntId;
    while (base.images.contains(base.maxIntId));
    base.images.insert(base.maxIntId, image);
    const QString mask = replaceSuffix(*source, "msk");
    // A mask that cannot be copied is reported, but the image stays in the base and its id is
    // still returned.
    if (image.hasMask && !copyFile(mask, replaceSuffix(target, "msk")))
        notCopied(mask);
    return base.maxIntId;
}

std::optional<std::vector<SpecialBlock>> importEffect(ProjectDataManager& storage, const SpecialData& effect,
                                                      const QString& itemPath, const QString& imagesBasePath) {
    Prompts& prompts = storage.context().prompts;
    ProjectResources& resources = storage.resources();
    const auto item = openXmlDocument(itemPath, prompts);
    const auto package = item ? openXmlDocument(imagesBasePath, prompts) : nullptr;
    const std::vector<XmlElement*> objects = package ? effectObjects(*item) : std::vector<XmlElement*>();
    // Describes the file as it stood before the reload below; saveVova gets it when the base is
    // written.
    const KnownFile base = KnownFile::of(resources.resourceBaseFile());
    // Before anything is copied into the project.
    if (!package || !checkAttributes(effect, objects) ||
        !resources.loadResourceBase(prompts, ProjectResources::Reload::Always))
        return std::nullopt;

    // Kept to restore the base in memory if saving fails.
    const ResourceBase former = resources.base;
    const QString sourceFolder = QFileInfo(itemPath).absolutePath() + item_folder::kResources;
    IdMap newIds;
    QSet<int> tried;
    for (const XmlElement* image : package->ensureChild("images").children("img")) {
        // A picture is listed once for each particle that shows it.
        const int oldId = image->intAttribute(xml::kId);
        if (tried.contains(oldId))
            continue;
        // Noted before the attempt, so a picture that fails is reported once and not again for
        // each particle.
        tried.insert(oldId);
        if (const int id = importImageResource(resources, sourceFolder, *image, prompts); id != kNoId)
            newIds.insert(oldId, id);
    }
    // Each added image raises maxIntId, so an equal value means that all pictures were known or
    // failed, and the file need not be written.
    if (resources.base.maxIntId != former.maxIntId && !saveVova(storage, base)) {
        resources.base = former;
        return std::nullopt;
    }
    std::vector<SpecialBlock> blocks;
    for (XmlElement* element : objects) {
        // Must precede readSpecialBlock, which takes its values from this element.
        updateResIDForImportEffects(*element, {}, effect, newIds);
        blocks.push_back(readSpecialBlock(effect, *element));
    }
    return blocks;
}

} // namespace tessarine::level
