/*
 * Copies what a list of items refers to into a folder: image, sound, model and other files, a
 * resource base that lists them and, when the project has a text location, a base with the texts
 * in use. exportItemResources first collects ids from the items, then ResourceCopier looks up the
 * record of each id, adds an element to an XML tree in memory and copies the files. The tree is
 * written after the copying has succeeded, and the texts come last. Ids keep their project values,
 * so the copied items still match the copied bases.
 */
#include "levelcomposer/exchange/ItemResources.h"

#include "common/environment/XmlDocuments.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/NumberedName.h"
#include "common/formats/models/ModelTables.h"
#include "levelcomposer/exchange/ItemFolder.h"
#include "levelcomposer/exchange/ObjWriter.h"
#include "project/model/scans/ReferenceScans.h"
#include "project/storage/Warnings.h"
#include "project/storage/resources/ModelsFolder.h"

#include <QDir>

#include <algorithm>

namespace tessarine::level {

namespace {

/// What the user is told when a folder is not made, and when a file is not copied.
struct CopyMessages {
    // Takes the path of the folder; the other message takes the source path, or the recorded name
    // when there is no source path.
    Message folder;
    Message file;
};

constexpr CopyMessages kImageMessages{Message::ImageFolderNotCreated, Message::ImageNotCopied};

// Ascending copy without kNoId, so that a reference that is not set is not looked up and reported
// as missing. For example, 7, kNoId, 3 becomes 3, 7.
QList<int> sorted(const IdList& ids) {
    QList<int> list = ids.list();
    list.removeAll(kNoId);
    std::sort(list.begin(), list.end());
    return list;
}

void removeAttributes(XmlElement& element, const QStringList& names) {
    for (const QString& name : names)
        element.removeAttribute(name);
}

/// Writes a size that is known.
void setSize(XmlElement& element, const char* width, const char* height, QSize size) {
    // QSize counts as empty when either side is zero or less, so 640 by 0 writes neither
    // attribute.
    if (size.isEmpty())
        return;
    element.setAttribute(width, size.width());
    element.setAttribute(height, size.height());
}

/// Lists resources in the base of an item folder and copies their files there.
class ResourceCopier {
public:
    ResourceCopier(ProjectDataManager& storage, QString folder)
        : m_resources(storage.resources()), m_base(m_resources.base), m_prompts(storage.context().prompts),
          m_folder(std::move(folder)) {
        m_root.setAttribute("max_int_id", m_base.maxIntId);
        // Sections with nothing in them are written too, in this order; the add methods then find
        // theirs by name.
        for (const char* name :
             {"images", "animations", "sounds", "videos", "magicparticles", "models", "fonts", "configs"})
            m_root.append(name);
    }

    // Stops at the first id or kind that returns false, and what was copied by then stays in the
    // folder. Text ids are not handled here but in exportTexts.
    [[nodiscard]] bool addAll(const ResIds& ids, const IdList& fonts) {
        return std::ranges::all_of(sorted(ids.images), [this](int id) { return addPicture(id); }) &&
               addEach(ids.sounds, m_base.sounds, Message::SoundResourceNotFound) &&
               addEach(ids.videos, m_base.videos, Message::VideoResourceNotFound) &&
               addEach(ids.particles, m_base.particles, Message::ParticlesResourceNotFound) &&
               addEach(fonts, m_base.fonts, Message::FontResourceNotFound) &&
               addEach(ids.configs, m_base.configs, Message::ConfigResourceNotFound);
    }

    [[nodiscard]] const XmlElement& root() const { return m_root; }

private:
    // The type of the record picks the add overload. An id without a record is reported, and the
    // result of that report takes the place of the copy's.
    template <typename Record>
    bool addEach(const IdList& ids, const QMap<int, Record>& records, Message notFound) {
        return std::ranges::all_of(sorted(ids), [&](int id) {
            const Record* record = findRecord(records, id);
            return record ? add(id, *record) : reportError(m_prompts, message(notFound).arg(id));
        });
    }

    // Items refer to images, animations and models through the same list of ids, so the tables are
    // tried in turn. An id found in two of them counts as the earlier one.
    bool addPicture(int id) {
        if (const auto* image = findRecord(m_base.images, id))
            return add(id, *image);
        if (const auto* animation = findRecord(m_base.animations, id))
            return add(id, *animation);
        if (const auto* model = findRecord(m_base.models, id))
            return add(id, *model);
        return reportError(m_prompts, message(Message::ImageResourceNotFound).arg(id));
    }

    bool add(int id, const ImageResourceInfo& image) {
        XmlElement& element = image.writeXml(m_root.ensureChild("images"), id, -1);
        removeAttributes(element, {"p", "r"});
        element.setAttribute("use", 1);
        element.setAttribute("hasmask", image.hasMask);
        setSize(element, "sw", "sh", image.canvas);
        setSize(element, "fw", "fh", image.fileSize);
        // The mask lies beside the image under the same name with the suffix msk, as wall.msk for
        // wall.png, and is tried only after the image was copied.
        return copy(image.fileName(), kImageMessages) &&
               (!image.hasMask || copy(replaceSuffix(image.fileName(), "msk"), kImageMessages));
    }

    // The animation's own element has no src, because the files belong to the frames, which become
    // its children.
    bool add(int id, const AnimationResourceInfo& animation) {
        XmlElement& element = entry("animations", "animation", id, animation);
        element.removeAttribute("src");
        element.setAttribute("fps", animation.fps);
        element.setAttribute("loop", animation.loop);
        // Here -1 stands for no value and leaves the attribute out, while 0 is written.
        if (animation.tm != -1)
            element.setAttribute("tm", animation.tm);
        element.setAttribute("frames_order", animation.framesOrder);
        element.setAttribute("frames_duration", animation.framesDuration);
        element.setAttribute("rm", animation.rm);
        element.setAttribute("offpx", animation.offpx);
        element.setAttribute("offpy", animation.offpy);
        if (animation.alwaysOne)
            element.setAttribute("alwaysOne", 1);
        setSize(element, "sw", "sh", animation.canvas);
        return std::ranges::all_of(animation.frames, [&](const ImageResourceInfo& frame) {
            XmlElement& child = frame.writeXml(element, -1, -1);
            // Frames are listed without a mask, and no mask file is copied for them.
            removeAttributes(child, {"p", "r", "tm", "dyn", "dynNotAnim", "hasmask"});
            child.removeChildren();
            setSize(child, "fw", "fh", frame.fileSize);
            // The animation works out the path of a frame's file, so the frame's own fileName is
            // not used here.
            return copy(animation.frameFileName(frame), kImageMessages);
        });
    }

    // The mesh comes from the viewer database, not from a file of its own, and is written as an
    // obj file into the folder meant for the texture. The database is opened again for each model.
    bool add(int id, const ModelResourceInfo& model) {
        const QString path = modelsFolder(m_resources) + '/' + kViewerDatabaseName;
        auto database = sql::Database::open(toPath(path), sql::Database::Mode::ReadOnly);
        if (!succeeded(database, m_prompts, Message::NamedFileNotOpen, path))
            return false;
        const QString texture = model.dir + model.texture.src;
        // Without a place for the texture inside the folder there is none for the mesh either, so
        // the model ends here before anything is written.
        const std::optional<QString> target = containedPath(m_folder, texture);
        if (!target)
            return reportCopyFailure(m_prompts, message(Message::ImageNotCopied).arg(texture));
        // Models may share a name, or have one that no file can have.
        const QString folder = QFileInfo(*target).path();
        // The name must be settled before the element is filled, since obj_name has to match the
        // file. If crate.obj exists, the numbered names after it are tried until one is free.
        QString name = isPortableName(model.name) ? model.name : "model";
        while (QFileInfo::exists(folder + '/' + name + ".obj"))
            name = nextNumberedName(name);

        const QString skin = m_resources.filePath(texture);
        if (!QFileInfo(skin).isFile())
            reportCopyFailure(m_prompts, message(Message::ImageNotCopied).arg(skin.isEmpty() ? texture : skin));
        XmlElement& element = entry("models", "mdl", id, model);
        element.removeAttribute("src");
        element.setAttribute("obj_name", name + ".obj");
        // Only src, without dir, because the obj file goes into the folder of the texture.
        element.setAttribute("texture_name", model.texture.src);
        if (model.alphaEnabled)
            element.setAttribute("alphaEnabled", 1);
        return succeeded(exportModelObj(*database, id, folder, skin, name), m_prompts, Message::NamedFileNotOpen,
                         folder + '/' + name + ".obj");
    }

    bool add(int id, const SoundResourceInfo& sound) {
        XmlElement& element = entry("sounds", "snd", id, sound);
        if (sound.dyn)
            element.setAttribute("dyn", 1);
        return copy(sound.fileName(), {Message::SoundFolderNotCreated, Message::SoundNotCopied});
    }

    bool add(int id, const VideoResourceInfo& video) {
        XmlElement& element = entry("videos", "video", id, video);
        // A priority of zero or less is left out.
        if (video.priority > 0)
            element.setAttribute("priority", QString::number(video.priority));
        if (video.dyn)
            element.setAttribute("dyn", 1);
        return copy(video.fileName(), {Message::VideoFolderNotCreated, Message::VideoNotCopied});
    }

    // An effect consists of two files, so dir and src move from the effect's element to one child
    // for each file. Both children carry the effect's name.
    bool add(int id, const MagicPaticlesResourceInfo& effect) {
        XmlElement& element = entry("magicparticles", "mparticle", id, effect);
        element.removeAttribute("src");
        const auto addFile = [&](const char* tag, const BaseResourceInfo& file, CopyMessages messages) {
            XmlElement& child = element.append(tag);
            // An effect may lack one of the files: its child stays without attributes, and this
            // counts as success.
            if (file.src.isEmpty())
                return true;
            child.setAttribute("dir", file.dir);
            child.setAttribute("src", file.src);
            child.setAttribute("nm", effect.name);
            return copy(file.fileName(), messages);
        };
        return addFile("mpcfg", effect, {Message::ParticlesFolderNotCreated, Message::ParticlesNotCopied}) &&
               addFile("mpimg", effect.particleImage,
                       {Message::ParticlesImageFolderNotCreated, Message::ParticlesImageNotCopied});
    }

    bool add(int id, const FontResourceInfo& font) {
        XmlElement& element = entry("fonts", "fnt", id, font);
        element.setAttribute("fntid", font.fntid);
        for (auto koef = font.koef.cbegin(); koef != font.koef.cend(); ++koef) {
            // The key "koef" belongs to the font itself, any other key gets a locale child. With
            // "koef" at 1 and "de" at 1.2, the font element has koef 1 and one child named de has
            // koef 1.2.
            XmlElement& holder = koef.key() == "koef" ? element : element.append("locale");
            if (&holder != &element)
                holder.setAttribute("name", koef.key());
            holder.setAttribute("koef", QString::number(*koef));
        }
        return copy(font.fileName(), {Message::FontFolderNotCreated, Message::FontNotCopied});
    }

    bool add(int id, const ConfigResourceInfo& config) {
        entry("configs", "cfg", id, config);
        return copy(config.fileName(), {Message::ExportFolderNotCreated, Message::NamedFileNotOpen});
    }

    /// Packs mean nothing in another project. The item uses all of this, and AssetComposer asks before it deletes what
    /// is in use.
    XmlElement& entry(const char* section, const char* tag, int id, const BaseResourceInfo& record) {
        // The element lives in m_root, so whatever the caller adds to it reaches the written base.
        // Callers that record their files in another way remove src themselves.
        XmlElement& element = record.writeXml(m_root.ensureChild(section), tag, id, -1);
        element.removeAttribute("p");
        element.setAttribute("use", 1);
        return element;
    }

    // Keeps the relative path of the file, so dir and src in the base stay valid below the new
    // folder.
    bool copy(const QString& fileName, CopyMessages messages) {
        const QString source = m_resources.filePath(fileName);
        const std::optional<QString> target = containedPath(m_folder, fileName);
        // Without a target the folder step is skipped, and the failure is reported as a file that
        // was not copied.
        if (const QString folder = QFileInfo(target.value_or(QString())).path(); target && !makeFolder(folder))
            return reportError(m_prompts, message(messages.folder).arg(folder));
        // The folder is new, so a file that is there came from another record of the same file.
        if (target && copyFile(source, *target, IfExists::Skip, Durability::Derived))
            return true;
        return reportCopyFailure(m_prompts, message(messages.file).arg(source.isEmpty() ? fileName : source));
    }

    // Must stay declared before m_base, which is initialised from it.
    const ProjectResources& m_resources;
    const ResourceBase& m_base;
    Prompts& m_prompts;
    QString m_folder;
    XmlElement m_root{"resources"};
};

// Takes over the sections ds and cts whole, but from ts only the texts in use. No ids means no
// texts file, which is a success.
bool exportTexts(const QString& textBaseFile, const IdList& ids, const QString& folder, Prompts& prompts) {
    if (ids.isEmpty())
        return true;
    const auto base = openXmlDocument(textBaseFile, prompts);
    if (!base)
        return false;

    // Points into the opened base, which has to outlive the cloning below. If two texts share an
    // iid, the later one wins.
    QHash<int, const XmlElement*> textsById;
    for (const XmlElement* text : base->ensureChild("ts").children("t"))
        textsById.insert(text->intAttribute("iid"), text);

    XmlElement root("p");
    root.setAttribute("rfile", folder + item_folder::kResourceBase);
    root.setAttribute("iid", base->attribute("iid"));
    root.append(base->ensureChild("ds").clone());
    XmlElement& texts = root.append("ts");
    for (const int id : sorted(ids)) {
        // An id without a text is passed over silently, unlike a missing resource.
        if (const XmlElement* text = textsById.value(id))
            texts.append(text->clone());
    }
    root.append(base->ensureChild("cts").clone());
    const QString path = folder + item_folder::kTexts;
    return succeeded(writeFile(path, toXml(root, {.standaloneNo = true})), prompts, Message::TextFileNotCreated, path);
}

} // namespace

bool exportItemResources(ProjectDataManager& storage, const QList<PropertyOwner*>& items, const QString& folder) {
    // mkdir fails on a folder that exists, so an earlier export is never mixed with this one. It
    // makes one level only, so the parent must exist.
    if (!QDir().mkdir(folder + item_folder::kResources))
        return false;

    const ProjectResources& resources = storage.resources();
    // Objects' font references go through this map, and the resulting ids are the ones looked up
    // in the font table.
    const IdMap fontIdMap = resources.base.getFontIdMap();
    ResIds ids;
    IdList fonts;
    for (PropertyOwner* item : items) {
        // A screen has references of its own besides those of its contents.
        if (item->kind() == ItemKind::Screen)
            getResIds(*item, ids);
        for (const SceneObject* object : contentOf(*item)) {
            getResIds(*object, ids);
            getFontIdsMapped(*object, fonts, fontIdMap);
        }
    }

    Prompts& prompts = storage.context().prompts;
    const QString path = folder + item_folder::kResourceBase;
    ResourceCopier copier(storage, folder + item_folder::kResources);
    // The order matters: root() is complete only after addAll, and each step runs only if the one
    // before succeeded.
    return copier.addAll(ids, fonts) &&
           succeeded(writeFile(path, toXml(copier.root(), {.standaloneNo = true})), prompts,
                     Message::ResourceVovaNotCreated, path) &&
           (!resources.textLocation.isSet() || exportTexts(resources.textBaseFile(), ids.texts, folder, prompts));
}

} // namespace tessarine::level
