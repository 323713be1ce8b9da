/*
 * Imports the items of an exported folder below a row of the tree. First come the checks that
 * leave the project's bases and items alone, then the other editors take over resources and texts,
 * and their answers fill the maps from file ids to project ids. Next the items get new ids in the
 * XML, are read into objects, have their references rewritten through the maps and are added. Last
 * come the reports and the files that the added objects name. Each step relies on the maps of the
 * steps before it.
 */
#include "levelcomposer/exchange/ItemImporter.h"

#include "common/environment/XmlDocuments.h"
#include "common/files/LinkGuard.h"
#include "common/files/qt/Entries.h"
#include "levelcomposer/exchange/ItemFolder.h"
#include "levelcomposer/exchange/LevelFileIds.h"
#include "levelcomposer/tree/core/TreeEditor.h"
#include "levelcomposer/tree/core/commands/ItemCopies.h"
#include "project/model/scans/ReferenceRemap.h"
#include "project/storage/Warnings.h"
#include "project/storage/elements/ElementNames.h"
#include "project/storage/project/ObjectFiles.h"

#include <QRegularExpression>
#include <QTemporaryDir>

#include <algorithm>
#include <map>

namespace tessarine::level {

using namespace item_folder;

namespace {

/// While it lives, the items of a context find resources by the ids that these had in the other project: an object
/// takes its size from its picture as it is read, before its references can be rewritten.
class ForeignResources : public ResourceLookup {
public:
    // The initialisers keep the context's own lookup before the body replaces it, and the
    // destructor puts it back. The map is held by reference and must outlive this object.
    ForeignResources(ModelContext& context, const IdMap& newIds)
        : m_context(context), m_own(context.resources()), m_newIds(newIds) {
        context.setResources(this);
    }
    ~ForeignResources() override { m_context.setResources(&m_own); }
    Q_DISABLE_COPY_MOVE(ForeignResources)

    [[nodiscard]] std::optional<ImageGeometry> imageGeometry(int id) const override {
        // The map lists only ids that have changed, so one that is not in it is looked up as it
        // is.
        return m_own.imageGeometry(m_newIds.value(id, id));
    }
    [[nodiscard]] std::optional<QList<QSize>> textureSizes(int id) const override {
        return m_own.textureSizes(m_newIds.value(id, id));
    }
    // Texts still have the other project's ids at this point and no map for them is held here, so
    // nothing is looked up.
    [[nodiscard]] TextAttachments textAttachments(int) const override { return {}; }

private:
    ModelContext& m_context;
    const ResourceLookup& m_own;
    const IdMap& m_newIds;
};

// Both attributes hold ids separated by commas. With 5 leading to 12, "5,,9" becomes "12,,9":
// empty parts and unknown ids stay. An element that lacks the attribute does not get one.
void updateTextResIds(XmlElement& element, const IdMap& newIds) {
    for (const char* name : {"rid", "r"}) {
        QStringList ids = element.attribute(name).split(',');
        for (QString& id : ids) {
            if (!id.isEmpty() && newIds.contains(id.toInt()))
                id = QString::number(newIds[id.toInt()]);
        }
        if (element.hasAttribute(name))
            element.setAttribute(name, ids.join(','));
    }
    for (const auto& child : element.children())
        updateTextResIds(*child, newIds);
}

/// The names of those in a section of an exported base that the project lacks, by their ids.
template <typename Record>
void noteMissing(const XmlElement* section, const QMap<int, Record>& own, QMap<int, QString>& missing) {
    if (!section)
        return;
    for (const auto& entry : section->children()) {
        const int id = entry->intAttribute(xml::kId, kNoId);
        const auto found = own.find(id);
        // An id that the project uses for another file counts as missing too, since a reference
        // would then show something else.
        if (found == own.end() || found->fileName() != entry->attribute("dir") + entry->attribute("src"))
            missing[id] = entry->attribute("nm");
    }
}

// Descends through the whole file, so nested objects are counted as well. A scene written once for
// each of its screens counts once, as it gets one new id.
void collectItemIds(const XmlElement& parent, QSet<int>& ids) {
    for (const auto& child : parent.children()) {
        if (QStringList{kScreenType, kSceneType, xml::kObject}.contains(child->name()))
            ids << child->intAttribute(xml::kId);
        collectItemIds(*child, ids);
    }
}

/// Whether objects have files of this kind: levels, lists and settings of games, and clips.
bool isDataFile(const QString& name) {
    return QStringList{"xml", "json", "ogv", "mp4", "wmv"}.contains(QFileInfo(name).suffix().toLower());
}

/// Whether `path` is this file, or one that is read in its place for a screen's size or a language, as
/// "viewer_1024_768.xml" and "text_de.xml" are.
bool isOrReplaces(const QString& path, const QString& file) {
    // The group is optional, so the file itself matches. For "viewer.xml" the stem is "viewer":
    // "viewer_pt-br.xml" leaves "_pt-br.xml" and matches, while "viewer_old.xml" leaves "_old.xml"
    // and does not.
    static const QRegularExpression kVariant(R"(^(_\d+_\d+|_[a-z]{2}(-[a-z]{2})?)?\.xml$)",
                                             QRegularExpression::CaseInsensitiveOption);
    const QString stem = file.left(file.lastIndexOf('.'));
    return path.startsWith(stem, Qt::CaseInsensitive) && kVariant.match(path.mid(stem.size())).hasMatch();
}

/// The font id that the project has for a file with these bytes.
std::optional<int> fontIdOfFile(const ProjectResources& resources, const QString& path) {
    const QString digest = getFileMd5(path);
    for (const FontResourceInfo& font : resources.base.fonts) {
        // An empty digest matches no font; otherwise two files without a digest would pass for the
        // same one.
        if (!digest.isEmpty() && getFileMd5(resources.filePath(font.fileName())) == digest)
            return font.fntid;
    }
    return std::nullopt;
}

} // namespace

ItemImporter::ItemImporter(Project& project, BaseEditors& editors, const QString& path, Prompts& prompts)
    : m_project(project), m_editors(editors), m_resources(project.storage().resources()), m_prompts(prompts),
      m_path(path), m_folder(QFileInfo(path).absolutePath()) {}

bool ItemImporter::importItem(const QPersistentModelIndex& target) {
    if (!m_project.acceptsCommands() || !target.isValid())
        return false;
    const Project::Command command(m_project);
    const ModelContext::ImageReport report(m_project.document().context(), ModelContext::ImageReport::Tell::News);

    // Done before any file of the folder is opened.
    confineLinks(toPath(m_folder));
    m_root = openXmlDocument(m_path, m_prompts);
    const auto base = m_root ? openXmlDocument(m_folder + kResourceBase, m_prompts) : nullptr;
    // The texts are optional, but if the file is there and cannot be read, the import stops.
    const bool hasTexts = isStored(m_folder + kTexts);
    const auto texts = base && hasTexts ? openXmlDocument(m_folder + kTexts, m_prompts) : nullptr;
    // The order matters: `base` is null whenever m_root is, so the checks after it can rely on
    // m_root.
    if (!base || (hasTexts && !texts) || !checkTarget(TreeRows::itemOf(target)->kind()) || !checkSceneReferences() ||
        !checkLock(*TreeRows::ownerOf(target)) || (texts && !checkPlaceForTexts()))
        return false;
    // Resources come first, because the texts refer to them by their new ids. The target is asked
    // again, since its row may have gone while the user was busy in the other editors.
    if (!importResources(*base) || (texts && !importTexts(*texts)) || !target.isValid())
        return false;
    const bool added = addItems(target);
    // What follows also runs when addItems failed; copyFiles keeps to the items noted in m_added.
    reportCutLinks();
    reportLeftOut(m_prompts, m_leftOut);
    copyFiles();
    return added;
}

std::vector<XmlElement*> ItemImporter::elements(const QString& section, const QString& tag) const {
    const XmlElement* list = m_root->child(section);
    return list ? list->children(tag) : std::vector<XmlElement*>();
}

// A layout or folder takes screens, which may bring scenes along. A screen takes scenes alone, and
// any other target takes objects alone.
bool ItemImporter::checkTarget(ItemKind kind) const {
    const bool screens = m_root->child(kScreens) != nullptr;
    const bool scenes = m_root->child(kScenes) != nullptr;
    const bool objects = m_root->child(kObjects) != nullptr;
    bool fits = objects && !screens && !scenes;
    if (kind == ItemKind::Layout || kind == ItemKind::Folder)
        fits = screens && !objects;
    else if (kind == ItemKind::Screen)
        fits = scenes && !screens && !objects;
    // Screens are asked before scenes because a file with screens has a scenes section as well.
    const char* word = screens ? "screen" : scenes ? "scene" : objects ? "object" : "";
    return fits || reportError(m_prompts, message(Message::IncompatibleImport) + word);
}

bool ItemImporter::checkLock(const PropertyOwner& target) const {
    const PropertyOwner* locked = userLockOf(target);
    return !locked || reportError(m_prompts, lockedText(locked->getName()));
}

// Each scene that a screen names must be in the file, because renumberItems looks up the new scene
// ids without asking whether they are there.
bool ItemImporter::checkSceneReferences() const {
    QSet<int> sceneIds;
    for (const XmlElement* scene : elements(kScenes, kSceneType))
        sceneIds << scene->intAttribute(xml::kId);
    for (const XmlElement* screen : elements(kScreens, kScreenType)) {
        if (!std::ranges::all_of(ElementReader::sceneIdsOf(*screen), [&](int id) { return sceneIds.contains(id); }))
            return reportInvalidFile(m_prompts, m_path);
    }
    return true;
}

QString ItemImporter::adoptedTextsFile() const {
    return m_project.storage().getProjectDir() + kTexts;
}

// A project without a texts base will get the imported file at this path, so a file that is
// already there stops the import instead of being overwritten.
bool ItemImporter::checkPlaceForTexts() const {
    const QString path = adoptedTextsFile();
    return m_resources.textLocation.isSet() || !isStored(path) ||
           reportError(m_prompts, message(Message::TextFileNotCopied).arg(m_folder + kTexts, path));
}

bool ItemImporter::importResources(const XmlElement& base) {
    const auto result = m_editors.importResources(m_folder + kResourceBase, BaseEditors::Source::Base);
    // An incomplete import is refused, since an unlisted id could then mean a resource of the
    // other project. The base is read anew because the other editor has written to it, and the
    // code below compares against it.
    if (!result || !result->complete || !m_resources.loadResourceBase(m_prompts, ProjectResources::Reload::Always))
        return false;

    // The answer is one map for resource ids and font ids. Where a number is both, it speaks of the resource.
    QSet<int> resourceIds;
    for (const auto& section : base.children()) {
        for (const auto& entry : section->children()) {
            if (!entry->hasAttribute("fntid"))
                resourceIds << entry->intAttribute(xml::kId, kNoId);
        }
    }
    m_resourceIds = result->newIds;
    const XmlElement* fonts = base.child("fonts");
    for (const XmlElement* font : fonts ? fonts->children("fnt") : std::vector<XmlElement*>()) {
        const int id = font->intAttribute("fntid");
        const auto file = containedPath(m_folder + kResources, font->attribute("dir") + font->attribute("src"));
        // If 7 is both a picture and a font and the answer says 20, then 20 is the picture's. The
        // font's id is found by comparing files: 31 if the project's font 31 has the same bytes,
        // else 7 stays. If 8 is only a font, its entry moves from the resource map to the font
        // map.
        if (resourceIds.contains(id))
            m_fontIds[id] = fontIdOfFile(m_resources, file.value_or(QString())).value_or(id);
        else if (m_resourceIds.contains(id))
            m_fontIds[id] = m_resourceIds.take(id);
    }
    // AssetComposer takes over neither of these.
    noteMissing(base.child("magicparticles"), m_resources.base.particles, m_missingResources);
    noteMissing(base.child("configs"), m_resources.base.configs, m_missingResources);
    // Leads each missing id to kNoId, so that updateResIdProps later clears the references to it.
    for (const int id : m_missingResources.keys())
        m_resourceIds[id] = kNoId;
    return true;
}

// When the texts are adopted, m_textIds stays empty, because the file itself becomes the base and
// its ids remain valid.
bool ItemImporter::importTexts(XmlElement& texts) {
    if (!m_resources.textLocation.isSet())
        return adoptTexts(texts);
    const auto newIds = m_editors.importTexts(m_folder + kTexts, m_resourceIds, BaseEditors::Source::Base);
    m_textIds = newIds.value_or(IdMap());
    return newIds && m_resources.loadTextBase(m_prompts);
}

/// The imported texts become the project's first texts base.
bool ItemImporter::adoptTexts(XmlElement& texts) {
    // The user may have had minutes to make one meanwhile.
    if (!checkPlaceForTexts())
        return false;
    const QString path = adoptedTextsFile();
    // TextComposer takes no part here, so the resource ids in the texts are changed directly.
    updateTextResIds(texts.ensureChild("ts"), m_resourceIds);
    // The path of the resource base is stored relative to the folder of the new texts file.
    texts.setAttribute("rfile", QFileInfo(path).dir().relativeFilePath(m_resources.resourceBaseFile()));
    if (!succeeded(writeFile(path, toXml(texts)), m_prompts, Message::NamedFileNotOpen, path))
        return false;
    if (!m_resources.setTextBaseFile(path, m_project.storage().getProjectDir(), m_prompts)) {
        // The file must go again, or checkPlaceForTexts would refuse the next attempt because of
        // it.
        removeFile(path);
        return false;
    }
    m_project.document().setModified();
    return true;
}

bool ItemImporter::renumberItems() {
    XmlElement* objects = m_root->child(kObjects);
    QSet<int> formerIds;
    collectItemIds(*m_root, formerIds);
    // With several users the ids are reserved in one go, before any element is changed. A refusal
    // ends the import of items.
    if (m_project.isMultiUser() && !m_project.storage().session().reserveIds(formerIds.size()))
        return false;
    if (!std::ranges::all_of(elements(kScenes, kSceneType),
                             [this](XmlElement* scene) { return remapElementIds(*scene); }) ||
        (objects && !renumberObjects(*objects)))
        return false;

    // A snapshot from before the screens are numbered: the loop below writes screen ids into
    // m_itemIds, and the scene lookups must not depend on those.
    const IdMap sceneIds = m_itemIds;
    return std::ranges::all_of(elements(kScreens, kScreenType), [&](XmlElement* screen) {
        for (XmlElement* scene : screen->children(kSceneType))
            scene->setAttribute(xml::kId, sceneIds[scene->intAttribute(xml::kId)]);
        const int id = m_project.document().context().createID();
        m_itemIds[screen->intAttribute(xml::kId)] = id;
        screen->setAttribute(xml::kId, id);
        // A negative id means that none could be had, and stops the import.
        return id >= 0;
    });
}

/// The ids of states and special blocks are names within their object, and stay.
bool ItemImporter::remapElementIds(XmlElement& element) {
    const int oldId = element.intAttribute(xml::kId);
    // An element that occurs again keeps the id of its first occurrence. If 12 is in the file
    // twice and first gets 305, both become 305, so references to it stay unambiguous.
    if (!m_itemIds.contains(oldId))
        m_itemIds[oldId] = m_project.document().context().createID();
    element.setAttribute(xml::kId, m_itemIds[oldId]);
    return m_itemIds[oldId] >= 0 && renumberObjects(element);
}

bool ItemImporter::renumberObjects(XmlElement& holder) {
    // The children are gathered before the loop, so taking an object out of the holder does not
    // disturb it. The type check must come first, because it may already settle the object's new
    // id.
    return std::ranges::all_of(holder.children(xml::kObject), [&](XmlElement* object) {
        if (!isSecondOfItsType(*object))
            return remapElementIds(*object);
        // A scene that several screens show is in the file once for each.
        if (const QString name = object->attribute(kNameProperty); !m_leftOut.contains(name))
            m_leftOut << name;
        holder.take(*object);
        return true;
    });
}

// For types of which a layout may hold one. If the layout has one with id 50, object 8 of the file
// is left out and references to 8 lead to 50. If it has none, 8 gets a new id and stays, and a
// further object 9 is left out and leads to that same id. A repeated 8 stays, as it belongs to a
// repeated scene.
bool ItemImporter::isSecondOfItsType(const XmlElement& object) {
    ModelContext& context = m_project.document().context();
    const QString type = object.attribute(xml::kType);
    const ObjectTypeDef* definition = context.sets().getObjectTypeInfo(type);
    if (!definition || !definition->single)
        return false;
    const QVector<SceneObject*> present = m_project.document().currentLayout()->objectsOfType(type);
    const int id = object.intAttribute(xml::kId);
    if (!m_firstOfType.contains(type)) {
        m_firstOfType[type] = id;
        m_itemIds[id] = present.isEmpty() ? context.createID() : present.first()->id();
    }
    m_itemIds[id] = m_itemIds[m_firstOfType[type]];
    return !present.isEmpty() || id != m_firstOfType[type];
}

// Expects an element that renumberItems has been through. The object comes back with its own id
// new but its references still those of the file, so followNewIds has to follow.
std::unique_ptr<SceneObject> ItemImporter::read(const XmlElement& element) {
    ModelContext& context = m_project.document().context();
    std::unique_ptr<SceneObject> object;
    {
        // The inner block ends this substitute as soon as the object is read, so the context has
        // its own lookup again for everything after.
        const ForeignResources foreign(context, m_resourceIds);
        ElementReader reader(context);
        object = element.name() == kSceneType ? reader.readScene(element) : reader.readObject(element);
    }
    // Those in the file are void beside the new ids.
    QVector<SceneObject*> objects;
    object->collectObjects(objects);
    for (SceneObject* each : std::as_const(objects)) {
        each->setLinkedBirthmarks({});
        each->setBirthmark(context.birthmarkFor(each->id()));
    }
    return object;
}

void ItemImporter::followNewIds(PropertyOwner& item) {
    const auto noteCut = [this](const PropertyOwner& holder, const QString& linked) {
        if (QStringList& cut = m_cutLinks[holder.getName()]; !cut.contains(linked))
            cut << linked;
    };
    // Works on a copy. If the entries for cut links went into m_itemIds, the next item with the
    // same link would find its id there, and its cut would go unreported.
    IdMap itemIds = m_itemIds;
    visitReferences(item, kToItems, [&](const PropertyOwner& holder, int id) {
        // A link stays if its target came with the file or if the project has the same item under
        // that id. Others are set to kNoId and noted under the name of their holder.
        if (m_itemIds.contains(id) || m_linked->isHere(id))
            return;
        itemIds[id] = kNoId;
        noteCut(holder, m_linked->describe(id));
    });
    updateRefIdProps(item, itemIds);

    // What a script gives to an object is a picture, a text or a mere number. That object tells, so the links go first.
    visitReferences(item, {ReferenceKind::Particles, ReferenceKind::Config}, [&](const PropertyOwner& holder, int id) {
        if (m_missingResources.contains(id))
            noteCut(holder, QString("%1 (id=%2)").arg(m_missingResources[id]).arg(id));
    });
    // Comes after the visit above, which compares with ids of the file; this call replaces them.
    updateResIdProps(item, m_resourceIds, m_textIds, &m_fontIds);
}

// Unknown screens are dropped without a report. With 3 leading to 41 and 9 unknown to this
// project, the list 3, 9 becomes 41.
QList<int> ItemImporter::followNewIds(const QList<int>& screenIds) const {
    QList<int> found;
    for (const int id : screenIds) {
        if (m_itemIds.contains(id) || m_linked->isHere(id))
            found << m_itemIds.value(id, id);
    }
    return found;
}

// Gathers everything into one warning with a line per holder name. Holders of the same name share
// a line.
void ItemImporter::reportCutLinks() const {
    QStringList lines;
    for (auto links = m_cutLinks.cbegin(); links != m_cutLinks.cend(); ++links)
        lines << links.key() + ": " + links->join(", ");
    if (!lines.isEmpty())
        m_prompts.warn(message(Message::Warning),
                       QObject::tr("The imported items referred to others that this project does not have. Choose "
                                   "new ones in:") +
                           '\n' + lines.join('\n'));
}

bool ItemImporter::addItems(const QPersistentModelIndex& target) {
    // Before any layout gets something: while a colleague holds the target, none may.
    TreeTransaction transaction(m_project);
    // The lock comes before the numbering, so no ids are used up for a target that cannot be
    // changed.
    if (!transaction.lockChildrenOf(target) || !renumberItems())
        return false;
    const ProjectDataManager& storage = m_project.storage();
    // followNewIds depends on this to judge ids from outside the file, so it is filled before the
    // first item is read.
    m_linked.emplace(
        *m_root, ItemProject{storage.getProjectFilePath(), *m_project.document().currentLayout(), storage.resources()});
    // Screens are asked for first, because their scenes are added with them and not on their own.
    if (m_root->child(kScreens))
        return addScreens(target);
    return addObjects(m_root->child(kScenes) ? elements(kScenes, kSceneType) : elements(kObjects, xml::kObject),
                      target);
}

bool ItemImporter::addScreens(const QPersistentModelIndex& target) {
    Layout& layout = *m_project.document().currentLayout();
    std::map<int, std::unique_ptr<SceneObject>> scenes;
    for (const XmlElement* scene : elements(kScenes, kSceneType))
        scenes[scene->intAttribute(xml::kId)] = read(*scene);
    // Only with all of them here: a script may give a picture to an object in any.
    for (const auto& [id, scene] : scenes)
        followNewIds(*scene);

    return std::ranges::all_of(elements(kScreens, kScreenType), [&](const XmlElement* element) {
        // A scene that several screens show comes with the first of them.
        for (const int id : ElementReader::sceneIdsOf(*element)) {
            // Extracting hands over ownership and leaves nothing for the next screen that shows
            // the same scene; by then the layout has it.
            if (const auto scene = scenes.extract(id))
                layout.addScene(std::unique_ptr<Scene>(static_cast<Scene*>(scene.mapped().release())));
        }
        Screen& screen = ElementReader(layout.context()).readScreen(layout, *element);
        screen.setBirthmark(layout.context().birthmarkFor(screen.id()));
        followNewIds(screen);
        screen.setPreloadIds(followNewIds(screen.preloadIds()));
        screen.setPreloadIdsOff(followNewIds(screen.preloadIdsOff()));
        // The screen is taken out of the layout again, since add() expects a detached item to
        // place under the target.
        if (!add(DetachedItem::of(layout.removeScreen(screen)), target))
            return false;
        // Noted only after it was added, so copyFiles does not bring files for a screen that
        // failed.
        m_added << &screen;
        return true;
    });
}

bool ItemImporter::add(DetachedItem item, const QPersistentModelIndex& target) const {
    // The other layouts come first, because the next call moves the item away.
    if (const PropertyOwner* parent = TreeRows::ownerOf(target))
        addInOtherLayouts(item, *parent);
    return TreeEditor(m_project).addItem(std::move(item), {target, Placement::Into});
}

// The set holds new ids, which a repeated scene shares with its first occurrence, so it is added
// once. Here each item can follow its new ids right after it is read.
bool ItemImporter::addObjects(const std::vector<XmlElement*>& objects, const QPersistentModelIndex& target) {
    QSet<int> added;
    return std::ranges::all_of(objects, [&](const XmlElement* element) {
        if (added.contains(element->intAttribute(xml::kId)))
            return true;
        std::unique_ptr<SceneObject> owned = read(*element);
        // The reference is taken before ownership moves on, and is used for m_added afterwards.
        SceneObject& object = *owned;
        followNewIds(object);
        added << object.id();
        if (!add(DetachedItem::of(std::move(owned)), target))
            return false;
        m_added << &object;
        return true;
    });
}

/// Whether the programs themselves read or write a file of this name in the project.
bool ItemImporter::hasMeaning(const QString& name) const {
    const ProjectPaths& paths = m_project.storage().paths();
    // Backslashes and detours are resolved before comparing, so that "levels\..\options.xml" is
    // recognised as the project's "options.xml".
    const QString path = QDir::cleanPath(paths.file(QString(name).replace('\\', '/')));
    // These four count together with their variants for screen sizes and languages. Names that
    // begin with the project's base name and an underscore, and the layouts' own files, are added
    // below.
    const QStringList own{paths.file("viewer.xml"), paths.file("options.xml"), adoptedTextsFile(),
                          m_resources.textBaseFile()};
    return std::ranges::any_of(own, [&](const QString& file) { return isOrReplaces(path, file); }) ||
           path.startsWith(paths.file(paths.baseName() + '_'), Qt::CaseInsensitive) ||
           std::ranges::any_of(m_project.document().layouts(), [&](const auto& layout) {
               return path.compare(paths.file(layout->fileName()), Qt::CaseInsensitive) == 0;
           });
}

/// Undo does not bring back a script of the project's own, so none is replaced unasked.
void ItemImporter::copyFiles() const {
    const QString projectFolder = m_project.storage().getProjectDir();
    // The files are gathered and renumbered here first, so the project's folder gets finished
    // files only. The folder is deleted at the end of this method.
    const QTemporaryDir renumbered;
    if (!renumbered.isValid()) {
        reportError(m_prompts, renumbered.errorString());
        return;
    }
    for (const auto& item : m_added) {
        // An entry may be empty by now, so it is asked before use. The filter lets through data
        // files whose names the programs do not use themselves.
        if (item)
            copyItemFiles(*item, renumbered.path(), m_folder,
                          [this](const QString& name) { return isDataFile(name) && !hasMeaning(name); });
    }
    // Must precede the comparison below, which would otherwise judge the files by ids that they
    // will not keep.
    Status copied = renumberLevelFiles(renumbered.path(), m_resourceIds, m_textIds);

    QStringList differing;
    for (const auto& item : m_added) {
        for (const SceneObject* object : item ? contentOf(*item) : QList<SceneObject*>())
            differing << differingObjectFiles(*object, projectFolder, renumbered.path());
    }
    differing.removeDuplicates();
    const bool replace =
        !differing.isEmpty() &&
        m_prompts.confirm(
            {},
            QObject::tr("The project has other files with these names. Replace them?\n%1").arg(differing.join('\n')),
            Answer::No);
    // If renumbering failed, nothing is copied, and its reason is reported below. If the user
    // declines, files that exist are skipped, and new ones are still copied.
    if (copied)
        copied = copyFolder(renumbered.path(), projectFolder, replace ? IfExists::Replace : IfExists::Skip);
    if (!copied)
        reportError(m_prompts, reasonOf(copied));
}

} // namespace tessarine::level
