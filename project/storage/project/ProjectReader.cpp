/*
 * Loads a project into `m_project` without making it the open one, and moves it out at the end.
 * Resources come first, then the folder tree, then each layout, either from one file or from a
 * file per screen and scene. Ids that are met on the way raise `neededNextId`. In a layout file,
 * items that repeat an id wait in `m_waiting` until all layouts are read, because only then is it
 * known which ids are free. A reader serves for one project, since its state is not reset between
 * calls.
 */
#include "project/storage/project/ProjectReader.h"

#include "common/environment/XmlDocuments.h"
#include "common/files/LinkGuard.h"
#include "common/files/ResolvedPath.h"
#include "common/files/qt/OpenToRead.h"
#include "project/storage/Warnings.h"
#include "project/storage/elements/ElementNames.h"
#include "project/storage/elements/LayoutXml.h"
#include "project/storage/elements/ProjectXml.h"
#include "project/storage/multiuser/SharedSession.h"
#include "project/storage/resources/ModelsFolder.h"

#include <QScopeGuard>

#include <limits>

namespace tessarine::level {

namespace {

// Progress is counted in `int`, which a large file's size in bytes would overflow. The remainder
// is dropped: 5000 bytes count as 4.
int kilobytesOf(qint64 bytes) {
    return static_cast<int>(bytes / 1024);
}

/// Offers `takeScene` each scene as soon as it is read, so that a large project is never held as one tree. Gives the
/// rest of the file; null when the user has been told why it cannot be read.
std::unique_ptr<XmlElement> readLayoutFile(const QString& path, Progress& progress, Prompts& prompts,
                                           const std::function<bool(const XmlElement&)>& takeScene) {
    if (!checkFileExists(path, prompts))
        return nullptr;
    QFile file;
    if (!openToRead(file, path)) {
        warnFileNotOpen(path, prompts);
        return nullptr;
    }
    int kilobytesRead = 0;
    progress.start(message(Message::OpenProject), kilobytesOf(file.size()));
    // Both positions are rounded before they are subtracted, so no fractions add up to an error.
    // Going from byte 5000 to byte 9000 advances by 8 - 4 = 4.
    const auto take = [&](const XmlElement& element) {
        const int before = std::exchange(kilobytesRead, kilobytesOf(file.pos()));
        progress.advance(kilobytesRead - before);
        return takeScene(element);
    };
    XmlError error;
    std::unique_ptr<XmlElement> root = parseXmlList(file, "stages", take, &error);
    if (!root)
        warnInvalidXml(path, error, prompts);
    return root;
}

} // namespace

void adoptMissingScreens(const ProjectDocument::Layouts& layouts, const QList<int>& screenIds) {
    for (const auto& layout : layouts) {
        // One `MissingItems` per source layout, shared by all the screens that this layout takes
        // from it.
        std::map<const Layout*, MissingItems> missing;
        for (const int id : screenIds) {
            const auto holder =
                std::ranges::find_if(layouts, [&](const auto& each) { return each->getScreenById(id); });
            // A screen that the layout lists as removed is not brought back. The first layout that
            // has the screen serves as the source.
            if (holder != layouts.end() && !layout->getScreenById(id) && !layout->removedScreens().contains(id))
                missing.try_emplace(holder->get(), *layout, **holder)
                    .first->second.addScreen(*(*holder)->getScreenById(id));
        }
    }
}

std::optional<LoadedProject> ProjectReader::read(const ProjectFile& file, const QString& shownLanguage) {
    StoredProject& stored = m_project.stored;
    stored.paths = file.paths;
    stored.saveMode = file.saveMode;
    stored.projectText = file.text;
    if (file.saveMode == SaveMode::OneFile)
        stored.files.push_back({file.paths.projectFile(), file.version});
    stored.resources.shownLanguage = shownLanguage;
    // Both start from the stored number. `noteId` then raises only `neededNextId`, so a difference
    // at the end shows that the file's number was too low.
    m_project.storedNextId = m_project.neededNextId = file.settings().intAttribute("uid");
    if (!loadResources(file.settings()))
        return std::nullopt;

    const ModelContext::ImageReport report(m_context, ModelContext::ImageReport::Tell::All);
    // Objects take their sizes from the images of their own project.
    const ResourceLookup* openResources = &m_context.resources();
    m_context.setResources(&stored.resources);
    // Runs on each return from here on, failures included. The context must not keep a pointer to
    // resources that leave with `m_project`.
    const auto restore = qScopeGuard([&] {
        m_context.setResources(openResources);
        m_progress.finish();
    });

    // Must come before the layouts: a split layout asks the tree which screens to read. Folder ids
    // draw on the same counter as those of screens and scenes.
    m_project.folderTree = loadFolderTree(m_context, file.folders());
    for (const ProjectFolder* folder : m_project.folderTree.folders())
        noteId(folder->id());
    if (!loadLayouts(file.layouts()) || !checkScreenFiles())
        return std::nullopt;
    // Needs the final ids, so it follows `loadLayouts`, which ends with `adoptRepeated`.
    m_project.united.emplace(m_project.layouts);

    // An index out of range is moved to the nearest layout: with 3 layouts, 7 becomes 2 and -1
    // becomes 0. Without layouts it stays 0.
    if (const int count = static_cast<int>(m_project.layouts.size()); count > 0) {
        m_project.currentLayoutIndex = std::clamp(file.settings().intAttribute("lay"), 0, count - 1);
        m_project.folderTree.matchScreens(
            m_project.layouts[static_cast<std::size_t>(m_project.currentLayoutIndex)]->getScreenIds());
    }
    return std::move(m_project);
}

bool ProjectReader::loadResources(const XmlElement& settings) {
    ProjectResources& resources = m_project.stored.resources;
    const auto locate = [&](const XmlElement& element, ResourceLocation& location) {
        Result<ResourceLocation> named = readLocation(element, m_project.stored.paths.folder());
        if (!named)
            return reportError(m_prompts, reasonOf(named));
        location = *std::move(named);
        return true;
    };
    // The element is there, as `ProjectFile::read` refuses a file without it. "string_resource"
    // below is optional.
    if (!locate(*settings.child("resource"), resources.resourceLocation))
        return false;
    // The project may place its bases outside, though not through a link. There, too, links may lead anywhere.
    confineNamedFolder(toPath(resources.resourceLocation.folder));
    confineNamedFiles(toPath(modelsFolder(resources)));
    if (const XmlElement* texts = settings.child("string_resource")) {
        if (!locate(*texts, resources.textLocation))
            return false;
        confineNamedFiles(toPath(resources.textLocation.folder));
    }
    return resources.loadResourceBase(m_prompts) && resources.loadTextBase(m_prompts);
}

bool ProjectReader::loadLayouts(const XmlElement& list) {
    const bool split = m_project.stored.saveMode == SaveMode::Split;
    for (const XmlElement* entry : list.children("layout")) {
        // The layout lives on the heap, so this reference, and the pointers in `m_waiting`,
        // survive the growth of the vector.
        Layout& layout = *m_project.layouts.emplace_back(readLayoutEntry(m_context, *entry));
        // Duplicates are looked for within one layout; the same id in another layout is normal.
        m_firstHolders.clear();
        // The name becomes part of file names.
        if (!isPlainName(layout.getName()))
            return reportMissingPart(m_prompts, m_project.stored.paths.projectFile(), kNameProperty);
        if (!(split ? loadLayoutType3(layout, *entry) : loadLayoutType0(layout)) || m_progress.cancelled())
            return false;
    }
    // Has to wait for the last layout, whose ids may be higher than all before. For a split
    // project nothing is waiting, and it just succeeds.
    return adoptRepeated();
}

bool ProjectReader::loadLayoutType0(Layout& layout) {
    const std::optional<QString> path = containedPath(m_project.stored.paths.folder(), layout.fileName());
    if (!path)
        return reportMissingPart(m_prompts, m_project.stored.paths.projectFile(), "file");
    // What somebody saves from here on must not pass for read.
    m_project.stored.files.push_back(KnownFile::of(*path));
    std::map<ItemKey, int> counts;
    // Numbers the items with equal kind, id and birthmark in file order: the first gets 0, the
    // second 1. The count starts anew with each file, so the same item gets the same key in each
    // layout.
    const auto count = [&](const XmlElement& element) {
        ItemKey key = keyOf(element);
        key.number = counts[key]++;
        return key;
    };
    std::vector<ItemKey> repeatedScenes;
    std::unique_ptr<XmlElement> root = readLayoutFile(*path, m_progress, m_prompts, [&](const XmlElement& element) {
        // What is refused here stays in the tree that `readLayoutFile` returns: all that is no
        // scene, and the repeated scenes, which are read later.
        if (element.name() != kSceneType)
            return false;
        if (const ItemKey key = count(element); !keepsId(key)) {
            repeatedScenes.push_back(key);
            return false;
        }
        layout.addScene(m_elements.readScene(element));
        return true;
    });
    if (!root)
        return false;
    const XmlElement* scenes = root->child("stages");
    const XmlElement* screens = root->child("screens");
    if (!scenes || !screens)
        return reportMissingPart(m_prompts, *path, scenes ? "screens" : "stages");

    std::vector<std::pair<XmlElement*, ItemKey>> waiting;
    // The scenes left in the tree are just the refused ones, in the same order, so the size of
    // `waiting` is the index of the matching key.
    for (XmlElement* element : scenes->children(kSceneType))
        waiting.emplace_back(element, repeatedScenes[waiting.size()]);
    for (XmlElement* element : screens->children(kScreenType)) {
        // Once anything waits, all later screens wait too: one of them may show a scene whose id
        // will change, and their order is kept. `keepsId` is asked first, so that a waiting screen
        // still claims its id.
        if (const ItemKey key = count(*element); keepsId(key) && waiting.empty()) {
            m_elements.readScreen(layout, *element);
        } else {
            waiting.emplace_back(element, key);
            // It is not read yet, but its id must already count as taken when new ones are given
            // out.
            noteId(key.id);
        }
    }
    // Has to come before `m_firstHolders` is moved away with the waiting items.
    noteIds(layout);
    keepUnknownChildren(layout, *root);
    // Profiles are read when the layout has its screens and scenes; with items waiting,
    // `adoptRepeated` does it. The tree is moved along because the waiting items point into it.
    if (waiting.empty())
        readProfiles(layout, *root);
    else
        m_waiting.push_back({&layout, *path, std::move(root), std::move(waiting), std::move(m_firstHolders)});
    return true;
}

ProjectReader::ItemKey ProjectReader::keyOf(const XmlElement& element) {
    return {element.name() == kSceneType ? ItemKind::Scene : ItemKind::Screen, element.intAttribute(xml::kId),
            ElementReader::birthmarkOf(element)};
}

bool ProjectReader::keepsId(const ItemKey& key) {
    // The first key that asks for a kind and id becomes the keeper, and later calls compare with
    // it. If scene 5 with birthmark 1 came first, scene 5 with birthmark 2 is refused, even in
    // another layout, while an equal key passes again.
    return m_keepers.try_emplace({key.kind, key.id}, key).first->second == key;
}

/// A layout holds one screen or scene for each id. Those that repeat an id get a new one, or a save would drop them. It
/// is the same in each layout, and the screens follow their scenes.
bool ProjectReader::adoptRepeated() {
    // Shared by all layouts, so an item with the same key gets the same new id in each.
    std::map<ItemKey, int> newIds;
    for (WaitingItems& waiting : m_waiting) {
        Layout& layout = *waiting.layout;
        // Puts back the names that were met in this layout, so that duplicates among the waiting
        // items are found as well.
        m_firstHolders = std::move(waiting.firstHolders);
        // Each of them may need an id of its own.
        if (m_project.neededNextId + std::ssize(waiting.items) > std::numeric_limits<int>::max())
            return reportInvalidFile(m_prompts, waiting.path);
        for (const auto& [element, key] : waiting.items) {
            // The rows must point to the new ids before the screen is read. Scenes come before
            // screens in the list, so this layout's renamed scenes are already in `newIds`.
            for (XmlElement* row : element->children(kSceneType)) {
                ItemKey scene = keyOf(*row);
                // A screen that is there twice may have brought its scenes twice.
                scene.number = key.number;
                // If the second copy of a screen has no second copy of its scene, it shows the
                // first one, number 0. A row whose scene kept its id is left alone.
                if (!newIds.contains(scene))
                    scene.number = 0;
                if (const auto newId = newIds.find(scene); newId != newIds.end())
                    row->setAttribute(xml::kId, newId->second);
            }
            if (!keepsId(key)) {
                if (const auto first = m_firstHolders.constFind(key.id); first != m_firstHolders.cend())
                    m_project.stored.duplicateIds[layout.getName()]
                        << NamedId{element->attribute(kNameProperty), key.id} << NamedId{*first, key.id};
                // A key that is known from an earlier layout gives its old result; otherwise the
                // next free id is used. `noteIds` below then moves `neededNextId` past it, so with
                // 40 given here, the next item gets 41.
                const int newId = newIds.try_emplace(key, m_project.neededNextId).first->second;
                element->setAttribute(xml::kId, newId);
                if (key.number == 0)
                    element->setAttribute(xml::kBirthmark, birthmarkText(key.birthmark, newId));
            }
            if (key.kind == ItemKind::Scene)
                layout.addScene(m_elements.readScene(*element));
            else
                m_elements.readScreen(layout, *element);
            noteIds(layout);
        }
        readProfiles(layout, *waiting.root);
    }
    return true;
}

bool ProjectReader::loadLayoutType3(Layout& layout, const XmlElement& entry) {
    const ProjectPaths& paths = m_project.stored.paths;
    // Elsewhere, its screens could be another project's, and a save deletes those that it does not know.
    for (const SplitKind kind : {SplitKind::Screen, SplitKind::Scene}) {
        if (const QString folder = paths.splitFolder(kind, layout.getName()); isLedOutside(toPath(folder)))
            return reportInvalidFile(m_prompts, folder);
    }
    layout.setFileName({});
    // Scenes come first, so that the loop below can tell which ones a screen still lacks.
    if (!loadSplitScenes(layout))
        return false;
    for (const int id : m_project.folderTree.getScreenIDs()) {
        const QString path = paths.splitFile(SplitKind::Screen, layout.getName(), id);
        // Not an error here, as another layout may have the screen. `checkScreenFiles` deals with
        // those that none has.
        if (!isStored(path))
            continue;
        const SplitFile file = SplitFile::read(paths, SplitKind::Screen, layout.getName(), id, m_prompts);
        if (!file.root)
            return false;
        for (const int sceneId : ElementReader::sceneIdsOf(*file.root)) {
            if (layout.getSceneById(sceneId))
                continue;
            // Somebody may have added it since the folder was listed.
            if (const QString scene = paths.splitFile(SplitKind::Scene, layout.getName(), sceneId); !isStored(scene))
                m_project.missingFiles[scene].insert(id);
            else if (!loadSplitScene(layout, sceneId))
                return false;
        }
        m_elements.readScreen(layout, *file.root).setFileVersion(file.version);
    }
    noteIds(layout);
    readProfiles(layout, entry);
    keepUnknownChildren(layout, entry);
    return true;
}

bool ProjectReader::loadSplitScenes(Layout& layout) {
    const ProjectPaths& paths = m_project.stored.paths;
    const QStringList names =
        QDir(paths.splitFolder(SplitKind::Scene, layout.getName())).entryList({"*.scene"}, QDir::Files);
    m_progress.start(message(Message::OpenProject), names.size());
    for (const QString& name : names) {
        // Such as "12 (copy).scene", which is nobody's scene.
        const int id = QFileInfo(name).completeBaseName().toInt();
        // The number is turned back into a name and compared, which also rules out "012.scene": it
        // would give id 12, whose file is "12.scene".
        if (name != QString::number(id) + ".scene")
            continue;
        if (!loadSplitScene(layout, id))
            return false;
        m_progress.advance();
    }
    return true;
}

bool ProjectReader::loadSplitScene(Layout& layout, int id) {
    const SplitFile file = SplitFile::read(m_project.stored.paths, SplitKind::Scene, layout.getName(), id, m_prompts);
    if (file.root)
        layout.addScene(m_elements.readScene(*file.root)).setFileVersion(file.version);
    // `SplitFile::read` has told the user already, so callers just stop. The version stored with
    // the scene is that of the content just read.
    return file.root != nullptr;
}

/// A screen of the tree that no layout has a file for was lost, and the next save would forget it for good.
bool ProjectReader::checkScreenFiles() {
    if (m_project.stored.saveMode != SaveMode::Split || m_project.layouts.empty())
        return true;
    const ProjectPaths& paths = m_project.stored.paths;
    const QString layoutName = m_project.layouts.front()->getName();
    for (const int id : m_project.folderTree.getScreenIDs()) {
        if (std::ranges::any_of(m_project.layouts, [&](const auto& layout) { return layout->getScreenById(id); }))
            continue;
        // A missing folder stops the reading, unlike single missing files, which are listed under
        // the first layout's path and leave the result true.
        if (const QString folder = paths.splitFolder(SplitKind::Screen, layoutName); !QFileInfo::exists(folder))
            return reportError(m_prompts, message(Message::ScreensFolderNotFound).arg(folder));
        m_project.missingFiles[paths.splitFile(SplitKind::Screen, layoutName, id)].insert(id);
    }
    return true;
}

void ProjectReader::noteIds(const Layout& layout) {
    const std::vector<NamedId> met = m_elements.takeIdsMet();
    m_firstHolders.reserve(m_firstHolders.size() + static_cast<int>(met.size()));
    m_project.stored.usedIds.reserve(m_firstHolders.capacity());
    for (const NamedId& item : met) {
        // Both holders of the id are listed, the later one first. If "Door" has 7 and "Gate" turns
        // up with 7, the list gets Gate and Door, and Door stays the first holder.
        if (const auto first = m_firstHolders.constFind(item.id); first != m_firstHolders.cend())
            m_project.stored.duplicateIds[layout.getName()] << item << NamedId{*first, item.id};
        else
            m_firstHolders.insert(item.id, item.name);
        noteId(item.id);
    }
}

void ProjectReader::noteId(int id) {
    m_project.stored.usedIds.insert(id);
    // Keeps `neededNextId` above the ids met: at 10, id 14 raises it to 15 and id 3 changes
    // nothing. The largest `int` is left out, as adding 1 would overflow.
    if (id >= m_project.neededNextId && id < std::numeric_limits<int>::max())
        m_project.neededNextId = id + 1;
}

} // namespace tessarine::level
