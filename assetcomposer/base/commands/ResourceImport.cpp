/*
 * Takes the resources that an XML file lists into the game's base and tells the caller which old
 * ids have become which new ones. importResources() reads the document, importSections() goes
 * through the table of sections, and one ResourceImporter method handles each element. Such a
 * method checks the element's names first; all but the one for models then look for an equal
 * resource before they copy files under free names and append a resource. The index of known
 * resources starts with those of the base and grows during the import, so repeated elements are
 * recognised too. A refused element is noted and the rest go on.
 */
#include "assetcomposer/base/commands/ResourceImport.h"

#include "assetcomposer/base/BaseFiles.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/resources/MediaResources.h"
#include "assetcomposer/base/resources/T3DModelResource.h"
#include "assetcomposer/base/resources/TAnimationResource.h"
#include "assetcomposer/base/resources/TFontResource.h"
#include "assetcomposer/base/resources/TImageResource.h"
#include "common/environment/Log.h"
#include "common/files/LinkGuard.h"
#include "common/files/qt/NumberedName.h"
#include "common/files/qt/QtFiles.h"
#include "common/files/qt/SameContent.h"
#include "common/formats/xml/XmlText.h"

#include <QHash>

namespace tessarine::assets {

namespace {

/// The id that an imported resource has here; nothing when it keeps its id or was not imported.
using NewId = std::optional<int>;

/// What an equal resource would be listed under: its kind, its folder and its files.
QString identityKey(ItemType type, const QString& dir, const QStringList& files) {
    // The line breaks keep the parts apart, so that folder "a/" with "b.png" cannot equal another
    // split of the same letters. The order of the files counts: an animation with the same frames
    // in another order has another key.
    return QString::number(static_cast<int>(type)) + '\n' + dir + '\n' + files.join('\n');
}

// An id 12 that is still 12 gives nothing, while 12 that is now 40 gives 40.
NewId ifChanged(int id, int oldId) {
    return id == oldId ? std::nullopt : NewId(id);
}

/// An imported resource keeps its name, whatever its file is called here.
QString nameOf(const XmlElement& element, const SourceFile& file) {
    const QString name = element.attribute("nm");
    return name.isEmpty() ? file.baseName() : name;
}

/// Whether resources of this type have such files. Another could have a meaning of its own in the project.
bool isFileOf(ItemType type, const QString& name) {
    // Letter case does not matter, so "A.PNG" is an image file. A type without an entry has an
    // empty list and accepts no file.
    static const QMap<ItemType, QStringList> suffixes{{ItemType::Image, {"png", "jpg", "jpeg"}},
                                                      {ItemType::Sound, {"mp3", "ogg", "wav"}},
                                                      {ItemType::Video, {"mp4", "ogv", "wmv"}},
                                                      {ItemType::Font, {"ttf", "otf"}}};
    return suffixes.value(type).contains(QFileInfo(name).suffix().toLower());
}

/// Imports the elements of one import file, whose files lie below its folder as they lay below their base.
class ResourceImporter {
public:
    ResourceImporter(TRootBase& base, QString sourceFolder) : m_base(base), m_sourceFolder(std::move(sourceFolder)) {
        for (TBaseResource* resource : base.all<TBaseResource>())
            remember(*resource);
    }

    NewId importImage(const XmlElement& element) {
        const QString src = element.attribute("src");
        const std::optional<QString> source = sourceOf(element, src);
        if (!source || !isFileOf(ItemType::Image, src))
            return refuse(element);
        // Looked up before anything is copied, so importing the same file twice gives the resource
        // that is already there instead of a numbered double.
        if (const TBaseResource* known = equalFile(ItemType::Image, element, *source))
            return ifChanged(known->id(), element.intAttribute("id"));
        const auto* image = takeFile<TImageResource>(element, *source);
        if (!image)
            return refuse(element);
        // A mask that did not come along is made again by the mask check.
        if (image->frame().hasmask)
            (void)copyIntoBase(m_base, replaceSuffix(*source, "msk"), image->maskPath(), IfExists::Replace);
        return image->id();
    }

    NewId importSound(const XmlElement& element) { return importMedia<TSoundResource>(element, ItemType::Sound); }
    NewId importVideo(const XmlElement& element) { return importMedia<TVideoResource>(element, ItemType::Video); }

    NewId importFont(const XmlElement& element) {
        const std::optional<QString> source = sourceOf(element, element.attribute("src"));
        if (!source || !isFileOf(ItemType::Font, *source))
            return refuse(element);
        // Fonts are referred to by their own number, not by the resource id, so both the old and
        // the new id here are font ids.
        const int oldId = element.intAttribute("fntid");
        if (const TBaseResource* known = equalFile(ItemType::Font, element, *source))
            return ifChanged(static_cast<const TFontResource*>(known)->fontId(), oldId);
        // Chosen before the font joins the tree, so that the new font cannot itself count as the
        // holder of the number.
        const int fontId = freeFontId(m_base.project(), oldId);
        auto* font = takeFile<TFontResource>(element, *source);
        if (!font)
            return refuse(element);
        font->setFontId(fontId);
        return fontId;
    }

    NewId importAnimation(const XmlElement& element) {
        QString name = element.attribute("nm");
        // The name is also that of the folder with the frames, so it has to pass the same checks
        // as a file name.
        if (!isPlainName(name) || !sourceOf(element, name))
            return refuse(element);
        QStringList frames;
        for (const auto& frame : element.children()) {
            // Entries have the form "walk/0.png", relative to the element's folder. All of them
            // are checked before the first folder is made, so a refusal here leaves nothing to
            // clean up.
            frames << name + '/' + frame->attribute("src");
            if (!isPlainName(frame->attribute("src")) || !isFileOf(ItemType::Image, frames.back()) ||
                !isWithinFolder(m_sourceFolder, sourceFolderOf(element) + frames.back()))
                return refuse(element);
        }
        TResourcesDir& folder = folderOf(element);
        // Ends at the first name that is free both on disk and in the tree. Each taken name is
        // first compared with the import: if "walk" holds other frames, the next numbered name is
        // tried, which may hold these very frames from an earlier import.
        while (QFileInfo::exists(folder.directory() + '/' + name) || folder.ownerOfDirectory(name)) {
            if (const TBaseResource* known = equalAnimation(element, name, frames))
                return ifChanged(known->id(), element.intAttribute("id"));
            name = nextNumberedName(name);
        }
        // Not yet part of the tree: on an early return the object goes by itself, and only its
        // folder on disk has to be removed.
        auto animation = std::make_unique<TAnimationResource>(name, &folder);
        if (!makeBaseFolder(m_base, animation->framesDirectory()))
            return refuse(element);
        // A frame that is missing stays in the animation, where the check for missing files finds it.
        for (const QString& frame : std::as_const(frames)) {
            const QString source = sourceFolderOf(element) + frame;
            if (QFileInfo::exists(source) &&
                !copyOrReport(m_base, source, animation->framesDirectory() + '/' + QFileInfo(frame).fileName(),
                              IfExists::Fail)) {
                (void)removeFolder(animation->framesDirectory());
                // The folder goes with the first frame that cannot be copied, so that no
                // half-filled folder takes the name.
                return refuse(element);
            }
        }
        animation->createFromElement(element);
        return remember(*folder.appendChild(std::move(animation))).id();
    }

    // A model is neither looked up nor remembered, so each import adds one. Its texture must exist
    // and gets a name that is free in the folder.
    NewId importModel(const XmlElement& element) {
        const std::optional<QString> texture = sourceOf(element, element.attribute("texture_name"));
        const std::optional<QString> geometry = sourceOf(element, element.attribute("obj_name"));
        if (!texture || !isFileOf(ItemType::Image, *texture) || !geometry || !QFileInfo::exists(*texture))
            return refuse(element);
        TResourcesDir& folder = folderOf(element);
        auto model = std::make_unique<T3DModelResource>(nameOf(element, *geometry), &folder);
        if (!model->createFromElement(element, *geometry, numbered(folder, *texture)))
            return refuse(element);
        return folder.appendChild(std::move(model))->id();
    }

    /// The resources that could not be taken over.
    [[nodiscard]] const QStringList& refused() const { return m_refused; }

private:
    static QStringList folderNamesOf(const XmlElement& element) {
        return element.attribute("dir").split('/', Qt::SkipEmptyParts);
    }

    // Gives "ui/icons/" for "ui//icons", and an empty text for the root rather than "/". File
    // names can thus be appended directly, and the result matches dir() in the keys of the index.
    static QString dirOf(const XmlElement& element) {
        const QStringList names = folderNamesOf(element);
        return names.isEmpty() ? QString() : QString(names.join('/') + '/');
    }

    /// The file under a name that is free in the folder, also from resources whose own files are missing.
    static SourceFile numbered(const TResourcesDir& folder, const QString& source, bool hasMask = false) {
        // A name counts as used when a file or a resource has it. With a mask, both names of the
        // pair must be free: if "hero.png" is free but "hero.msk" is used, the next numbered name
        // is tried, since the mask is copied over whatever bears its name.
        const auto isUsed = [&](const QString& name) {
            return QFileInfo::exists(folder.directory() + '/' + name) || folder.userOfFile(name);
        };
        const auto isTaken = [&](const QString& name) {
            return isUsed(name) || (hasMask && isUsed(replaceSuffix(name, "msk")));
        };
        SourceFile file(source);
        while (isTaken(file.name))
            file.name = nextNumberedName(file.baseName()) + '.' + QFileInfo(file.name).suffix();
        return file;
    }

    // Ends in a slash in every case, as callers append the file name directly.
    [[nodiscard]] QString sourceFolderOf(const XmlElement& element) const {
        return m_sourceFolder + '/' + dirOf(element);
    }
    TResourcesDir& folderOf(const XmlElement& element) { return m_base.getFolderByPath(dirOf(element)); }

    /// Nothing when the element's names lead out of the source folder, or would lead out of the base.
    [[nodiscard]] std::optional<QString> sourceOf(const XmlElement& element, const QString& fileName) const {
        // The folder names and the file name are checked one by one as text, the path then as a
        // whole. A result does not mean that the file exists.
        const QString path = sourceFolderOf(element) + fileName;
        const bool plain = containedPath(m_sourceFolder, dirOf(element) + fileName) &&
                           std::ranges::all_of(folderNamesOf(element) << fileName,
                                               [](const QString& name) { return isPlainName(name); });
        return plain && isWithinFolder(m_sourceFolder, path) ? std::optional(path) : std::nullopt;
    }

    template <typename Resource>
    Resource& remember(Resource& resource) {
        // An animation is listed under all its frame files, the others under their one file. The
        // lists have to look like those that equalAnimation() and equalFile() ask for, or nothing
        // would be found again.
        const QStringList files =
            resource.type() == ItemType::Animation ? resource.ownedFiles() : QStringList(resource.fileName());
        // A list, because several resources may use the same file.
        m_known[identityKey(resource.type(), resource.dir(), files)] << &resource;
        return resource;
    }

    [[nodiscard]] QList<const TBaseResource*> knownAs(ItemType type, const XmlElement& element,
                                                      const QStringList& files) const {
        return m_known.value(identityKey(type, dirOf(element), files));
    }

    /// The resource that holds the file, be it under a name that an earlier import has numbered.
    [[nodiscard]] const TBaseResource* equalFile(ItemType type, const XmlElement& element,
                                                 const QString& source) const {
        const QString here = m_base.directory() + '/' + dirOf(element);
        // Steps through the names as numbered() does; another order would miss the copies that it
        // has made. If "hero.png" holds another picture here and its first numbered name holds
        // this one, the second round finds it. The search ends at the first name that has neither
        // a resource nor a file.
        for (SourceFile file(source);;
             file.name = nextNumberedName(file.baseName()) + '.' + QFileInfo(source).suffix()) {
            const QList<const TBaseResource*> known = knownAs(type, element, {file.name});
            if (known.isEmpty() && !QFileInfo::exists(here + file.name))
                return nullptr;
            // A file on disk that no resource uses leaves this loop without a round, and the
            // search goes on with the next name.
            for (const TBaseResource* resource : known) {
                if (haveSameContent(resource->filePath(), source))
                    return resource;
            }
        }
    }

    /// The animation in the folder of that name, when it has these frames.
    [[nodiscard]] const TBaseResource* equalAnimation(const XmlElement& element, const QString& name,
                                                      const QStringList& frames) const {
        QStringList files;
        for (const QString& frame : frames) {
            // The name here may be numbered already, while `frames` still has the folder's name in
            // the import. So only the last part of each path is taken over.
            files << name + '/' + QFileInfo(frame).fileName();
            if (!haveSameContent(m_base.directory() + '/' + dirOf(element) + files.back(),
                                 sourceFolderOf(element) + frame))
                return nullptr;
        }
        // Equal files are not enough: the key also requires that the animation has exactly these
        // frames in this order. An empty list gives null.
        return knownAs(ItemType::Animation, element, files).value(0);
    }

    template <typename Resource>
    Resource* takeFile(const XmlElement& element, const QString& source) {
        TResourcesDir& folder = folderOf(element);
        // The element says whether a mask belongs to the file, as that decides which names are
        // free.
        const SourceFile file = numbered(folder, source, element.intAttribute("hasmask") != 0);
        // Copied before the resource exists, so a failure leaves the tree as it was. The name was
        // found free just now, so a file that has appeared there since is not overwritten.
        if (!copyIntoBase(m_base, source, folder.directory() + '/' + file.name, IfExists::Fail))
            return nullptr;
        // The name shown comes from the element, while the possibly numbered file name is handed
        // over separately.
        auto resource = std::make_unique<Resource>(nameOf(element, file), &folder);
        resource->createFromElement(element, file.name);
        return &remember(*folder.appendChild(std::move(resource)));
    }

    template <typename Resource>
    NewId importMedia(const XmlElement& element, ItemType type) {
        const std::optional<QString> source = sourceOf(element, element.attribute("src"));
        if (!source || !isFileOf(type, *source))
            return refuse(element);
        if (const TBaseResource* known = equalFile(type, element, *source))
            return ifChanged(known->id(), element.intAttribute("id"));
        const Resource* added = takeFile<Resource>(element, *source);
        return added ? NewId(added->id()) : refuse(element);
    }

    // Gives the same empty answer as an id that has not changed; only the list of refused names
    // tells the two apart. An element without a name is listed by its file, for example
    // "ui/hero.png".
    NewId refuse(const XmlElement& element) {
        m_refused << dirOf(element) + element.attribute("nm", element.attribute("src"));
        return std::nullopt;
    }

    TRootBase& m_base;
    QString m_sourceFolder;
    QHash<QString, QList<const TBaseResource*>> m_known;
    QStringList m_refused;
};

// One row of the import: the list below the root, the tag of its entries, the attribute with their
// old id, and the method that takes an entry in.
struct Section {
    const char* name;
    const char* element;
    const char* key;
    NewId (ResourceImporter::*import)(const XmlElement&);
};

// Fonts have to stay last: only when the other sections are done is it known which numbers are
// also resource ids.
constexpr Section kSections[] = {
    {"images", "img", "id", &ResourceImporter::importImage},
    {"animations", "animation", "id", &ResourceImporter::importAnimation},
    {"sounds", "snd", "id", &ResourceImporter::importSound},
    {"videos", "video", "id", &ResourceImporter::importVideo},
    {"models", "mdl", "id", &ResourceImporter::importModel},
    {"fonts", "fnt", "fntid", &ResourceImporter::importFont},
};

QMap<int, int> importSections(ResourceImporter& importer, const XmlElement& root) {
    QMap<int, int> newIds;
    // Holds the old ids of all resource elements, also of those that kept their id or were
    // refused. If image 7 stays 7 and font 7 becomes 9, the answer has no entry for 7; without
    // this set, 7 to 9 would be read as the image's new id.
    QSet<int> resourceIds;
    for (const Section& section : kSections) {
        for (const auto& element : elementsOf(root, section.name)) {
            // Elements with another tag are ignored and do not count as refused.
            if (element->name() != section.element)
                continue;
            const int oldId = element->intAttribute(section.key);
            const NewId id = (importer.*section.import)(*element);
            // Font ids come last and share the answer with resource ids. A number that is both means the resource.
            if (section.import != &ResourceImporter::importFont)
                resourceIds << oldId;
            else if (resourceIds.contains(oldId))
                continue;
            if (id)
                newIds.insert(oldId, *id);
        }
    }
    return newIds;
}

} // namespace

ImportResult importResources(TProject& project, const QString& filePath) {
    // What is imported may be a stranger's, and bring links to any file of this machine.
    const QString sourceFolder = QFileInfo(filePath).path();
    // Has to come before the first read from this folder below.
    confineNamedFolder(toPath(sourceFolder));
    std::unique_ptr<XmlElement> root;
    // Otherwise `root` stays null and the default result is returned without a prompt.
    if (isStored(filePath)) {
        Result<std::unique_ptr<XmlElement>> document = readXmlFile(filePath);
        if (!document) {
            // The second read tells a file that cannot be opened from one that opens but does not
            // parse.
            const QString what = readFile(filePath) ? "Invalid XML file" : "Invalid open file";
            project.context().prompts.warn("ERROR", what + '\n' + reasonOf(document));
            return {};
        }
        root = *std::move(document);
    }

    writeLog("importResource Start");
    ImportResult result;
    // Without a document, or with no game base or one that is read-only, nothing is imported and
    // the result keeps its defaults.
    if (TRootBase* base = project.gameBase(); root && base && !base->readOnly()) {
        ResourceImporter importer(*base, sourceFolder);
        result.newIds = importSections(importer, *root);
        // Another program waits for the answer, so a save that has failed before is tried again at once.
        if (base->owesSave()) {
            base->note(Change::Import);
            base->save(false);
        }
        // owesSave() is asked again after the attempt above: if it is still true, the import
        // exists only in memory and is not complete. Refused elements or an outdated base also
        // rule that out.
        result.complete = importer.refused().isEmpty() && !base->owesSave() && !base->isOutdated();
        // The resources that were taken in stay, and their new ids are returned along with this
        // report.
        if (!importer.refused().isEmpty())
            reportError(*base, "Some resources could not be imported.", importer.refused().join('\n'));
    }
    writeLog("importResource END");
    return result;
}

} // namespace tessarine::assets
