/*
 * Brings an existing XML resource base up to date with the records in memory, changing elements in
 * place so that attributes it does not handle survive. ResourceBaseUpdater first lists the files
 * and numbers them, then updates the records that refer to those numbers. Section finds the
 * element for a record or appends it. updateVova surrounds this with checks, a backup and the
 * writing, and then passes the texture numbers on to the models database. saveVova runs it all
 * through saveLocked.
 */
#include "levelcomposer/exchange/ResourceBaseUpdater.h"

#include "common/environment/LockedSaves.h"
#include "common/environment/XmlDocuments.h"
#include "common/formats/models/ModelTables.h"
#include "project/storage/Warnings.h"
#include "project/storage/resources/ModelsFolder.h"

namespace tessarine::level {

namespace {

// These lists say which attributes a record owns. What is not listed stays in the document as it
// was.
const QStringList kRecordAttributes{"fid", "id", "use", "p", "dir", "src", "nm"};
const QStringList kFrameAttributes{"fid", "use", "bss", "bs", "cx", "cy",  "cw",  "ch", "tx",
                                   "ty",  "px",  "py",  "r",  "rm", "dir", "src", "nm"};
// Built from kFrameAttributes, so it must stand below it: globals of one source file are
// initialised in the order of their definition.
const QStringList kImageAttributes = kFrameAttributes + QStringList{"id", "p", "tm", "dynNotAnim", "dyn", "hasmask"};

/// The children of an element that have one tag, found by two of their attributes without a search.
class Section {
public:
    // Indexes the children present now; if two have the same keys, the first one is used. Children
    // that others add or remove later are not noticed, so nothing else should do so while the
    // section is in use.
    Section(XmlElement& element, QString tag, QString firstKey = "id", QString secondKey = {})
        : m_element(element), m_tag(std::move(tag)), m_keys(std::move(firstKey), std::move(secondKey)) {
        for (XmlElement* child : element.children(m_tag))
            m_children.try_emplace({child->attribute(m_keys.first), child->attribute(m_keys.second)}, child);
    }

    /// Appended when there is none.
    XmlElement& at(const QString& first, const QString& second = {}) {
        // A new key gets a null pointer, which is the sign to append. The reference puts the new
        // element straight into the index, so the next call with these keys finds it.
        XmlElement*& child = m_children[{first, second}];
        if (!child) {
            child = &m_element.append(m_tag);
            child->setAttribute(m_keys.first, first);
            if (!m_keys.second.isEmpty())
                child->setAttribute(m_keys.second, second);
        }
        return *child;
    }
    // Ids are compared as text, so 7 finds the element whose key is written "7".
    XmlElement& at(int id) { return at(QString::number(id)); }

private:
    using Key = std::pair<QString, QString>;

    XmlElement& m_element;
    QString m_tag;
    Key m_keys;
    std::map<Key, XmlElement*> m_children;
};

/// Gives `target` these attributes as `source` has or lacks them.
void takeAttributes(XmlElement& target, const XmlElement& source, const QStringList& names) {
    for (const QString& name : names) {
        if (source.hasAttribute(name))
            target.setAttribute(name, source.attribute(name));
        else
            target.removeAttribute(name);
    }
}

// A value equal to `unwritten` is expressed by the lack of the attribute, so an old one has to go.
void setOrRemove(XmlElement& element, const QString& name, int value, int unwritten = 0) {
    if (value == unwritten)
        element.removeAttribute(name);
    else
        element.setAttribute(name, value);
}

// The record writes itself into a scratch element, from which only the named attributes are taken.
// Callers that pass -1 as an id or file number leave "id" or "fid" out of `names`, so the -1 does
// not reach the document.
void updateRecord(XmlElement& element, const BaseResourceInfo& record, int id, int fileId,
                  const QStringList& names = kRecordAttributes) {
    XmlElement scratch("scratch");
    takeAttributes(element, record.writeXml(scratch, element.name(), id, fileId), names);
}

void updateImage(XmlElement& element, const ImageResourceInfo& image, int id, int fileId, const QStringList& names) {
    XmlElement scratch("scratch");
    takeAttributes(element, image.writeXml(scratch, id, fileId), names);
}

// listTextures and updateAnimations must both use this key. With different ones, a frame would get
// a second number for a file that is already listed.
QString textureKey(const AnimationResourceInfo& animation, const ImageResourceInfo& frame) {
    return animation.name.isEmpty() ? frame.src : animation.frameFileName(frame);
}

QString maskPath(const ImageResourceInfo& image) {
    return replaceSuffix(image.fileName(), "msk");
}

/// One pass over the document. Records of one kind that name the same file share its element and its number.
class ResourceBaseUpdater {
public:
    ResourceBaseUpdater(const ResourceBase& base, XmlElement& root) : m_base(base), m_root(root) {}

    // All files get their numbers before any record is updated, so that the highest number can be
    // written and the records only look theirs up. A file that a record names but no list method
    // has numbered would get a number above "max_int_fid".
    void update() {
        listTextures();
        listMasks();
        listFiles(m_base.sounds, "sounds", "snd");
        listFiles(m_base.videos, "videos", "video");
        // Fonts are numbered but get no element under "files".
        for (const FontResourceInfo& font : m_base.fonts)
            number("fnt", font.fileName());
        listParticleFiles();
        listFiles(m_base.configs, "configs", "cfg");
        m_root.setAttribute("max_int_fid", static_cast<int>(m_numbers.size()));
        m_root.setAttribute("max_int_id", m_base.maxIntId);
        // The atlases exported last lack what has just changed, and the Viewer must not play with them.
        if (m_base.validExport)
            m_root.setAttribute("valid_export", 0);

        updateContainers();
        updateImages();
        updateAnimations();
        updateRecords(m_base.sounds, "sounds", "snd");
        updateRecords(m_base.videos, "videos", "video");
        updateRecords(m_base.fonts, "fonts", "fnt");
        updateParticles();
        updateRecords(m_base.configs, "configs", "cfg");
        updateModels();
    }

    /// The number of a file whose element has this tag; the next one when it is new.
    int number(const QString& tag, const QString& path) {
        // One count runs through all tags. The first file gets 1, and a new one after five others
        // gets 6, since the size is read before the insertion. Asking again for a known file
        // returns its old number.
        return m_numbers.try_emplace({tag, path}, static_cast<int>(m_numbers.size()) + 1).first->second;
    }

private:
    Section fileSection(const QString& name, const QString& tag) {
        return {m_root.ensureChild("files").ensureChild(name), tag, "dir", "nm"};
    }

    XmlElement& listFile(Section& section, const QString& tag, const QString& dir, const QString& name) {
        XmlElement& element = section.at(dir, name);
        // Folder and name are joined without a separator, so `dir` must end with a slash unless it
        // is empty. The result has to equal the fileName() of the record, by which the update
        // methods look the number up.
        element.setAttribute("fid", number(tag, dir + name));
        return element;
    }

    XmlElement& listPath(Section& section, const QString& tag, const QString& path) {
        // "a/b.png" is split into "a/" and "b.png". Without a slash, lastIndexOf gives -1, so the
        // start is 0 and the folder is empty.
        const int nameStart = path.lastIndexOf('/') + 1;
        return listFile(section, tag, path.left(nameStart), path.mid(nameStart));
    }

    void listTextures() {
        // The first record of a file decides whether it is dynamic; only such a file has a size.
        std::map<QString, std::optional<QSize>> textures;
        for (const ImageResourceInfo& image : m_base.images) {
            // The border lies on both sides: a width of 100 with a border of 2 gives 104.
            const QSize size(2 * image.bs + image.cw, 2 * image.bs + image.ch);
            textures.try_emplace(image.fileName(), image.dyn ? std::optional(size) : std::nullopt);
        }
        // try_emplace keeps what is there, so a frame or model that shares the file of a dynamic
        // image does not take its size away. Files that are new here have no size.
        for (const AnimationResourceInfo& animation : m_base.animations) {
            for (const ImageResourceInfo& frame : animation.frames)
                textures.try_emplace(textureKey(animation, frame));
        }
        for (const ModelResourceInfo& model : m_base.models)
            textures.try_emplace(model.texture.fileName());

        Section section = fileSection("atlases", "atl");
        // The map is sorted by path, so the numbers of textures follow their paths and not the ids
        // of the records.
        for (const auto& [key, size] : textures) {
            XmlElement& element = listPath(section, "atl", key);
            if (!size)
                continue;
            element.setAttribute("dyn", 1);
            element.setAttribute("rw", size->width());
            element.setAttribute("rh", size->height());
            element.setAttribute("vw", size->width());
            element.setAttribute("vh", size->height());
        }
    }

    void listMasks() {
        Section section = fileSection("hitmasks", "msk");
        for (const ImageResourceInfo& image : m_base.images) {
            if (image.hasMask)
                listPath(section, "msk", maskPath(image));
        }
    }

    template <typename Record>
    void listFiles(const QMap<int, Record>& records, const QString& name, const QString& tag) {
        Section section = fileSection(name, tag);
        // Records that share a file share its element, and the last one sets the "id". As the map
        // runs in ascending order, records 3 and 8 with one file leave 8.
        for (auto record = records.cbegin(); record != records.cend(); ++record)
            listFile(section, tag, record->dir, record->src).setAttribute("id", record.key());
    }

    void listParticleFiles() {
        // This shares the parent "configs" with the files tagged "cfg"; the tag keeps the two
        // sections apart.
        Section configurations = fileSection("configs", "mpcfg");
        for (const MagicPaticlesResourceInfo& effect : m_base.particles)
            listFile(configurations, "mpcfg", effect.dir, effect.src);
        Section images = fileSection("particlesimgs", "mpimg");
        for (const MagicPaticlesResourceInfo& effect : m_base.particles) {
            if (!effect.particleImage.src.isEmpty())
                listFile(images, "mpimg", effect.particleImage.dir, effect.particleImage.src);
        }
    }

    void updateContainers() {
        Section section(m_root.ensureChild("containers"), "container", "nm");
        for (const ContainerInfo& container : m_base.containers) {
            XmlElement& element = section.at(container.name);
            element.setAttribute("ut", container.useTexture);
            element.setAttribute("ts", container.textureSize);
            element.setAttribute("q", container.quality);
            element.setAttribute("o", container.optimization);
            // The flag is written only when it is set.
            setOrRemove(element, "dyn", container.dynamic);
        }
    }

    void updateImages() {
        Section section(m_root.ensureChild("images"), "img");
        for (auto image = m_base.images.cbegin(); image != m_base.images.cend(); ++image) {
            XmlElement& element = section.at(image.key());
            updateImage(element, *image, image.key(), number("atl", image->fileName()), kImageAttributes);
            // Looked up with find and not with number(), which would give a number to a mask that
            // does not exist. An image whose mask path is listed through another image gets that
            // number too.
            if (const auto mask = m_numbers.find({"msk", maskPath(*image)}); mask != m_numbers.end())
                element.setAttribute("hid", mask->second);
            // The old shapes go before writeShapes runs, so that none of them stays beside the new
            // ones.
            if (!image->shapes.isEmpty())
                element.ensureChild("shapes").removeChildren("shape");
            image->writeShapes(element);
        }
    }

    void updateAnimations() {
        Section section(m_root.ensureChild("animations"), "animation");
        for (auto animation = m_base.animations.cbegin(); animation != m_base.animations.cend(); ++animation) {
            XmlElement& element = section.at(animation.key());
            // An animation has no file of its own, hence the -1; the file numbers are in its
            // frames.
            updateRecord(element, *animation, animation.key(), -1, {"use", "p", "dir", "nm"});
            element.setAttribute("fps", animation->fps);
            element.setAttribute("loop", animation->loop);
            setOrRemove(element, "tm", animation->tm, -1);
            element.setAttribute("rm", animation->rm);
            element.setAttribute("frames_order", animation->framesOrder);
            element.setAttribute("frames_duration", animation->framesDuration);
            // The keys are the name first and then the folder, the reverse of fileSection, and
            // at() below must keep to this order. Frames of one animation with the same name and
            // folder share an element, which ends up with the values of the last.
            Section frames(element, "img", "src", "dir");
            for (const ImageResourceInfo& frame : animation->frames)
                updateImage(frames.at(frame.src, frame.dir), frame, -1, number("atl", textureKey(*animation, frame)),
                            kFrameAttributes);
        }
    }

    template <typename Record>
    void updateRecords(const QMap<int, Record>& records, const QString& name, const QString& tag) {
        Section section(m_root.ensureChild(name), tag);
        for (auto record = records.cbegin(); record != records.cend(); ++record) {
            XmlElement& element = section.at(record.key());
            updateRecord(element, *record, record.key(), number(tag, record->fileName()));
            // Decided at compile time, since the other record types need not have this member.
            if constexpr (std::is_same_v<Record, FontResourceInfo>)
                element.setAttribute("fntid", record->fntid);
        }
    }

    void updateParticles() {
        Section section(m_root.ensureChild("magicparticles"), "mparticle");
        for (auto effect = m_base.particles.cbegin(); effect != m_base.particles.cend(); ++effect) {
            XmlElement& element = section.at(effect.key());
            updateRecord(element, *effect, effect.key(), -1, {"use", "p", "dir", "nm"});
            const auto updateFile = [&](XmlElement& child, const BaseResourceInfo& file) {
                // The tag of the child is also the key of the number, so these children must be
                // named like the tags in listParticleFiles.
                updateRecord(child, file, -1, number(child.name(), file.fileName()), {"fid", "dir", "src"});
                child.setAttribute("nm", effect->name);
            };
            updateFile(element.ensureChild("mpcfg"), *effect);
            // The element is made even for an effect without an image, and then gets no attributes
            // here.
            if (XmlElement& image = element.ensureChild("mpimg"); !effect->particleImage.src.isEmpty())
                updateFile(image, effect->particleImage);
        }
    }

    void updateModels() {
        Section section(m_root.ensureChild("models"), "mdl");
        for (auto model = m_base.models.cbegin(); model != m_base.models.cend(); ++model) {
            XmlElement& element = section.at(model.key());
            updateRecord(element, *model, model.key(), -1, {"use", "dir", "src", "nm"});
            if (model->pack != 0)
                element.setAttribute("p", model->pack);
            setOrRemove(element, "alphaEnabled", model->alphaEnabled);
            updateImage(element.ensureChild("img"), model->texture, -1, number("atl", model->texture.fileName()),
                        kFrameAttributes);
        }
    }

    const ResourceBase& m_base;
    XmlElement& m_root;
    // Filled while files are listed and kept after update(), since updateVova asks for the texture
    // numbers once more.
    std::map<std::pair<QString, QString>, int> m_numbers;
};

// Returns true only when the base and, if there are models, all their texture numbers have been
// written. The checks come before any change, so a file of another kind or an outdated one is left
// alone.
bool updateVova(ProjectDataManager& storage, const KnownFile& known, Prompts& prompts) {
    StorageContext& context = storage.context();
    const ResourceBase& base = storage.resources().base;
    const QString& path = known.path;
    const auto root = openXmlDocument(path, prompts);
    if (!root)
        return false;
    if (root->name() != "resources")
        return reportInvalidFile(prompts, path);
    // A new resource of ours may have the id of one of theirs.
    if (known.isOutdated())
        return reportNotSaved(prompts, message(Message::UnworkedChanges) + '\n' + path);

    ResourceBaseUpdater updater(base, *root);
    updater.update();
    // The order of the && matters: without a backup the file is not written.
    const auto write = [&] {
        const bool written = succeeded(context.backups.createBakFile(path, context.backupPolicy()), prompts,
                                       Message::ProjectBackupNotCreated, path) &&
                             succeeded(writeFile(path, toXml(*root)), prompts, Message::NamedFileNotOpen, path);
        // Once the document says that the export is no longer valid, the record in memory has to
        // say so too. After a failed write it keeps its value, so the next attempt marks the
        // document again.
        storage.resources().base.validExport &= !written;
        return written;
    };
    // Without models no texture number has to be passed on, so the database is not opened.
    if (base.models.isEmpty())
        return write();

    // The models name their textures by number, so the base is not renumbered while they cannot follow.
    const QString databaseFolder = modelsFolder(storage.resources());
    const QString databasePath = databaseFolder + '/' + kViewerDatabaseName;
    auto database = openViewerDatabase(toPath(databaseFolder));
    // The database must open before write() runs, which the order of the || ensures.
    if (!succeeded(database, prompts, Message::NamedFileNotOpen, databasePath) || !write())
        return false;
    for (auto model = base.models.cbegin(); model != base.models.cend(); ++model) {
        // listTextures has numbered all textures of models, so this returns the number that the
        // base now has and adds none.
        const int fileId = updater.number("atl", model->texture.fileName());
        if (!succeeded(setModelFrameId(*database, model.key(), fileId), prompts, Message::NamedFileNotOpen,
                       databasePath))
            return false;
    }
    return true;
}

} // namespace

bool saveVova(ProjectDataManager& storage, const KnownFile& known) {
    // The work uses the prompts that saveLocked hands in, not those of the context directly.
    return saveLocked(known.path, storage.context().prompts,
                      [&](Prompts& prompts) { return updateVova(storage, known, prompts); });
}

} // namespace tessarine::level
