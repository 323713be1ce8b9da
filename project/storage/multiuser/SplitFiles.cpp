/*
 * Saves, re-reads and deletes the files of scenes and screens, which each layout has for itself,
 * and keeps an item's copies in the layouts alike. `save` is the usual path: lock the item,
 * re-read the other copies, let them follow the lead, then write each one that differs from its
 * file. `catchUp` goes the other way and brings the files into the document before an item is
 * edited. `finishMoves` and `alignLayouts` complete what an interruption or another user's lock
 * has left half done. The version that each item carries tells whether its file has changed since.
 */
#include "project/storage/multiuser/SplitFiles.h"

#include "common/files/LockHolder.h"
#include "common/files/qt/Entries.h"
#include "common/formats/xml/XmlText.h"
#include "project/model/items/RepeatedIds.h"
#include "project/storage/Warnings.h"
#include "project/storage/elements/ElementNames.h"
#include "project/storage/elements/ElementWriter.h"
#include "project/storage/multiuser/ProjectRefresher.h"
#include "project/storage/multiuser/ScatteredObjects.h"
#include "project/storage/multiuser/UnfinishedMoves.h"
#include "project/storage/project/FileBatch.h"
#include "project/storage/project/OtherProjects.h"

#include <set>

namespace tessarine::level {

namespace {

template <typename Item>
constexpr SplitKind kKindOf = std::is_same_v<Item, Scene> ? SplitKind::Scene : SplitKind::Screen;

// Goes by the version that the item carries, not by the disk. An item that had a file which
// somebody has deleted does not count as lacking one; `isStored` tells that case.
template <typename Item>
bool lacksFile(const Twin<Item>& twin) {
    return !twin.item->fileVersion().exists();
}

// Both overloads ask whether a place has an item, an object in a scene or a scene on a screen, so
// that `finishMovesOutOf` can serve both kinds of move.
bool holds(Scene& scene, int objectId) {
    return scene.findObject(objectId) != nullptr;
}

bool holds(const Screen& screen, int sceneId) {
    return screen.getSceneIds().contains(sceneId);
}

/// Whether a scene's or a screen's file has the item, as far as it can be read.
bool mayHold(const XmlElement& element, int itemId) {
    return std::ranges::any_of(element.children(), [&](const auto& child) {
        return child->intAttribute(xml::kId, kNoId) == itemId || mayHold(*child, itemId);
    });
}

bool mayHold(const QString& path, int itemId) {
    const auto root = readXmlFile(path);
    // A file that cannot be read counts as having the item, so that a caller does not take the
    // item for deleted.
    return !root || mayHold(**root, itemId);
}

// The ids are copied into a set, so each comes up once and callers may change the layouts while
// they go through them.
std::set<int> idsInAnyLayout(const ProjectDocument& document, QList<int> (Layout::*idsOf)() const) {
    std::set<int> all;
    for (const auto& layout : document.layouts()) {
        const QList<int> ids = (*layout.*idsOf)();
        all.insert(ids.begin(), ids.end());
    }
    return all;
}

/// Nobody can undo a deletion in a shared project, so its last version stays as a backup.
bool setAside(const QString& path) {
    // Only one backup is kept. The older one goes first, which leaves its name free for the move.
    removeFile(path + ".bak");
    return moveFile(path, path + ".bak");
}

void removeScreenFromAllLayouts(const ProjectDocument& document, int screenId) {
    for (const auto& layout : document.layouts()) {
        if (Screen* screen = layout->getScreenById(screenId))
            layout->removeScreen(*screen);
    }
}

} // namespace

template <typename Item>
QString SplitFiles::pathOf(const Twin<Item>& twin) const {
    return m_context.stored.paths.splitFile(kKindOf<Item>, twin.layout->getName(), twin.item->id());
}

// Brings the list of layouts up to date first, since the lock has to cover the item in each of
// them. Null means that nothing may be written. Callers keep the result alive for the whole of
// their work, and `save` locks again what `align` or `finishMovesOutOf` already holds.
HeldLock SplitFiles::lock(SplitKind kind, int id, OwnStale ownStale) {
    return m_refresher.updateLayouts() ? m_locks.lockInAllLayouts(kind, id, ownStale) : nullptr;
}

// Looks for copies of a scene in layouts that do not know it yet although its file is there. A
// layout learns of a scene from its screens, so those that show the known copy are re-read there.
// False means that such a re-read failed, not that no copy was found.
bool SplitFiles::findCopies(int sceneId) {
    const ProjectDocument::Layouts& layouts = m_context.document.layouts();
    const std::vector<Twin<Scene>> twins = m_twins.twinsOf<Scene>(sceneId);
    // Nothing to start from, or nothing left to find.
    if (twins.empty() || twins.size() == layouts.size())
        return true;
    Scene& known = *twins.front().item;
    return std::ranges::all_of(layouts, [&](const auto& layout) {
        return layout->getSceneById(sceneId) || !isStored(pathOf(Twin<Scene>{layout.get(), &known})) ||
               std::ranges::all_of(known.getParentScreens(), [&](const Screen* screen) {
                   const Twin<Screen> twin{layout.get(), layout->getScreenById(screen->id())};
                   return !twin.item || !isStored(pathOf(twin)) || m_refresher.updateScreen(*twin.item);
               });
    });
}

// Takes in the files of an item's copies in all layouts. `known` is left out because it holds the
// changes that are about to be written. A copy without a stored file is passed over, so a deletion
// does not show here; `catchUpTwins` looks for that itself.
template <typename Item>
bool SplitFiles::reread(int id, const Item* known) {
    if constexpr (std::is_same_v<Item, Scene>) {
        if (!findCopies(id))
            return false;
    }
    return std::ranges::all_of(m_twins.twinsOf<Item>(id), [&](const Twin<Item>& twin) {
        if (twin.item == known || !isStored(pathOf(twin)))
            return true;
        if constexpr (std::is_same_v<Item, Scene>)
            return m_refresher.updateScene(*twin.layout, *twin.item);
        else
            return m_refresher.updateScreen(*twin.item);
    });
}

// The order matters: noted moves are finished first, so that the re-read finds the scene as it is
// after them. Only then are the other layouts compared with it.
bool SplitFiles::catchUp(const Layout& layout, Scene& scene) {
    return finishMoves(scene.id()) && m_refresher.updateScene(layout, scene) && catchUpTwins<Scene>(scene.id());
}

bool SplitFiles::catchUp(Screen& screen) {
    return finishMoves(screen.id()) && m_refresher.updateScreen(screen) && catchUpTwins<Screen>(screen.id());
}

template <typename Item>
bool SplitFiles::catchUpTwins(int id) {
    // A twin that never had a file, as in a layout that has come since, does not tell that another user has deleted it.
    if (const Twin<Item> first = m_twins.leadOf<Item>(id);
        first.item && !lacksFile(first) && !isStored(pathOf(first))) {
        if constexpr (std::is_same_v<Item, Scene>)
            return m_refresher.updateScene(*first.layout, *first.item);
        else
            return m_refresher.updateScreen(*first.item);
    }
    if (!reread<Item>(id))
        return false;
    // Unsaved changes reach the other layouts when they are written.
    const Twin<Item> lead = m_twins.leadOf<Item>(id);
    if (!lead.item || m_twins.isUnsaved(lead))
        return true;
    // Writes only when following has changed a copy, so that merely opening an item leaves files
    // that agree alone.
    return !m_twins.follow(lead) || save(lead);
}

// Gives scenes that share an id with something else ids of their own. True also means "not now":
// whenever somebody is at work on one of them, the attempt is dropped without an error and
// `mayRepeatIds` stays set for the next one. False is kept for locks, re-reads and writes that
// failed.
bool SplitFiles::tellApart() {
    ProjectDocument& document = m_context.document;
    bool& mayRepeatIds = m_context.stored.mayRepeatIds;
    // The flag is cleared here and set again just below if there are repeats. After a successful
    // renumbering it is therefore the next call that clears it.
    if (!std::exchange(mayRepeatIds, false) || RepeatedIds(document).sceneIds().isEmpty())
        return true;
    // What has moved, and not everywhere yet, is one object.
    mayRepeatIds = true;
    if (!alignLayouts() || !UnfinishedMoves::formerHolders(m_context.stored.paths).isEmpty())
        return true;
    // Collects the locks of all the scenes concerned, since renumbering one may touch the others.
    // They are released together at the end.
    std::vector<HeldLock> locks;
    const QSet<int> formerIds = RepeatedIds(document).sceneIds();
    for (const int id : formerIds) {
        const Twin<Scene> lead = m_twins.leadOf<Scene>(id);
        const auto isScreenHeld = [this](const Screen* screen) { return isHeld<Screen>(screen->id()); };
        if (!lead.item || m_twins.isUnsaved(lead) || isHeld<Scene>(id) ||
            std::ranges::any_of(lead.item->getParentScreens(), isScreenHeld))
            return true;
        if (!locks.emplace_back(lock(SplitKind::Scene, id)) || !reread<Scene>(id))
            return false;
    }
    RepeatedIds repeated(document);
    // The re-reads may have brought in repeats in scenes that are not locked here, or have settled
    // the matter. In both cases nothing is renumbered.
    if (!formerIds.contains(repeated.sceneIds()) || !repeated.renumber())
        return true;

    for (const int id : repeated.sceneIds()) {
        for (const Twin<Scene>& twin : m_twins.twinsOf<Scene>(id))
            emit m_context.sceneReread(twin.item);
    }
    emit m_context.structureReread();
    const bool written = std::ranges::all_of(repeated.sceneIds(), [&](int id) {
        const Twin<Scene> lead = m_twins.leadOf<Scene>(id);
        // A scene that kept its id needs no change on its screens. One with a new id is named by
        // that id in its screens' files, so these are written as well.
        const QList<Screen*> screens = formerIds.contains(id) ? QList<Screen*>() : lead.item->getParentScreens();
        return save(lead) && std::ranges::all_of(screens, [&](Screen* screen) {
                   return save(Twin<Screen>{lead.layout, screen});
               });
    });
    // Files under ids that no longer belong to these scenes go last, once the new ones are
    // written. With 7 and 9 locked and 9 renumbered to 30, only those of 9 are deleted.
    return written && deleteSceneFiles((formerIds - repeated.sceneIds()).values());
}

// With a `holderId`, only moves out of or into that item are finished; `kNoId` stands for all of
// them.
bool SplitFiles::finishMoves(int holderId) {
    const ProjectPaths& paths = m_context.stored.paths;
    return std::ranges::all_of(UnfinishedMoves::formerHolders(paths), [&](int formerId) {
        if (holderId != kNoId && holderId != formerId &&
            !UnfinishedMoves(paths, formerId).read().values().contains(holderId))
            return true;
        // The note gives an id without saying whether it is a scene's or a screen's. The kind that
        // has no item with this id returns at once.
        return finishMovesOutOf<Scene>(formerId) && finishMovesOutOf<Screen>(formerId);
    });
}

template <typename Item>
bool SplitFiles::finishMovesOutOf(int formerId) {
    const auto isWithinReach = [this](int id) {
        return !m_twins.twinsOf<Item>(id).empty() && !m_locks.isLockedByOtherUser(kKindOf<Item>, id);
    };
    // Not a failure: the note stays, and a later call finishes the move.
    if (!isWithinReach(formerId))
        return true;
    const HeldLock heldFormer = lock(kKindOf<Item>, formerId);
    if (!heldFormer || !reread<Item>(formerId))
        return false;
    const UnfinishedMoves moves(m_context.stored.paths, formerId);
    const QMap<int, int> items = moves.read();
    // The note can only be cleared as a whole. Of two moves out of scene 3, one into a free scene
    // 5 and one into scene 8 that a colleague has locked, the first is finished, but the note
    // stays because of the second.
    bool areSettled = !items.isEmpty();
    for (auto move = items.cbegin(); move != items.cend(); ++move) {
        // The files of both places can only be brought into line together.
        const bool isFree = isWithinReach(*move);
        const HeldLock held = isFree ? lock(kKindOf<Item>, *move) : nullptr;
        if (isFree && (!held || !reread<Item>(*move)))
            return false;
        if (held && finishMove<Item>(move.key(), formerId, *move)) {
            // The new place is written before the former one. An interruption between the two
            // leaves the item in both files rather than in neither.
            if (!save(m_twins.leadOf<Item>(*move)) || !save(m_twins.leadOf<Item>(formerId)))
                return false;
            continue;
        }
        // The user of this editor may have seen the item move. Written so, the former place would lose it for good.
        // One that its file has not either was deleted, and whoever edits that place has nothing to read anew.
        for (const Twin<Item>& twin : m_twins.twinsOf<Item>(formerId)) {
            if (!lacksFile(twin) && !holds(*twin.item, move.key()) && mayHold(pathOf(twin), move.key()))
                twin.item->setFileVersion(FileVersion::unknown());
        }
        if (!reread<Item>(formerId))
            return false;
        // What is in neither place has been deleted since, whoever noted it.
        const bool isThere = std::ranges::any_of(m_twins.twinsOf<Item>(formerId),
                                                 [&](const Twin<Item>& twin) { return holds(*twin.item, move.key()); });
        // Stays unsettled while the new place is out of reach, or while the item still lies in the
        // former one and the move is somebody else's.
        areSettled &= isFree && !(isThere && moves.isSomebodyElses(move.key()));
    }
    if (areSettled)
        moves.clear();
    return true;
}

template <>
bool SplitFiles::finishMove<Scene>(int objectId, int formerSceneId, int newSceneId) {
    if (!m_context.document.finishMove(objectId, formerSceneId, newSceneId))
        return false;
    for (const int id : {formerSceneId, newSceneId}) {
        for (const Twin<Scene>& twin : m_twins.twinsOf<Scene>(id))
            emit m_context.sceneReread(twin.item);
    }
    return true;
}

// Goes by the new screen: if it does not show the scene, there is no move to complete and nothing
// is changed.
template <>
bool SplitFiles::finishMove<Screen>(int sceneId, int formerScreenId, int newScreenId) {
    const Twin<Screen> lead = m_twins.leadOf<Screen>(newScreenId);
    if (!lead.item || !holds(*lead.item, sceneId))
        return false;
    // Off its last screen, a scene would leave the layout.
    m_twins.follow(lead);
    for (const Twin<Screen>& twin : m_twins.twinsOf<Screen>(formerScreenId)) {
        if (Scene* scene = twin.layout->getSceneById(sceneId))
            twin.item->removeScene(*scene);
    }
    emit m_context.structureReread();
    return true;
}

bool SplitFiles::alignLayouts() {
    const ProjectDocument& document = m_context.document;
    if (!m_refresher.updateLayouts() || !finishMoves())
        return false;
    // A single layout has no copies to compare.
    if (document.layouts().size() < 2)
        return true;
    // Goes through a copy of the set, so that the removals cannot change it under the loop.
    for (const int id : QSet<int>(document.currentLayout()->removedScreens()))
        removeScreenFromAllLayouts(document, id);
    // Screens come before scenes, and the first failure ends the run. The scene ids are collected
    // only after the screens are done, so they include scenes that came in with them.
    return std::ranges::all_of(idsInAnyLayout(document, &Layout::getScreenIds),
                               [this](int id) { return !needsAligning<Screen>(id) || align<Screen>(id); }) &&
           std::ranges::all_of(idsInAnyLayout(document, &Layout::getSceneIds),
                               [this](int id) { return !needsAligning<Scene>(id) || align<Scene>(id); });
}

// More than a question: it makes the other copies follow the lead in memory, even when it then
// answers false because another user has the item locked. True means that files have to be
// written.
template <typename Item>
bool SplitFiles::needsAligning(int id) {
    const Twin<Item> lead = m_twins.leadOf<Item>(id);
    // Changes to what somebody else has written since are not passed on; saving them is refused.
    if (!lead.item || (m_twins.isUnsaved(lead) && lead.item->fileVersion().isOutdated(pathOf(lead))))
        return false;
    if constexpr (std::is_same_v<Item, Scene>) {
        // Copies must not take the place of what another scene has to give back first.
        if (m_twins.isUnsaved(lead) && !ScatteredObjects(m_context, lead).layouts().empty())
            return !m_locks.isLockedByOtherUser(SplitKind::Scene, id);
    }
    // Taken before the copies follow, so that `lacksFile` judges those that were there already.
    const std::vector<Twin<Item>> twins = m_twins.twinsOf<Item>(id);
    const bool followed = m_twins.follow(lead);
    // A colleague may have given the files back the very content that the copies had before they followed. Only what is
    // in edit mode is safe from that.
    if (followed && m_locks.lockState(kKindOf<Item>, *lead.layout, id) != LockState::ThisUser) {
        for (const Twin<Item>& twin : twins) {
            if (twin.item != lead.item && !lacksFile(twin))
                twin.item->setFileVersion(FileVersion::unknown());
        }
    }
    const bool outOfLine = followed || std::ranges::any_of(twins, lacksFile<Item>);
    return outOfLine && !m_locks.isLockedByOtherUser(kKindOf<Item>, id);
}

template <typename Item>
bool SplitFiles::align(int id) {
    const HeldLock held = lock(kKindOf<Item>, id);
    if (!held || !reread<Item>(id))
        return false;
    const Twin<Item> lead = m_twins.leadOf<Item>(id);
    // What another user has deleted does not get its files back.
    if (!lead.item || (!lacksFile(lead) && !isStored(pathOf(lead))))
        return true;
    // Scenes take the longer way, which also brings back objects that lie in other scenes.
    if constexpr (std::is_same_v<Item, Scene>)
        return execSaveScene(*lead.layout, *lead.item);
    else
        return save(lead);
}

QSet<int> SplitFiles::saveUnited(const LayoutUnion& united) {
    QSet<int> others;
    // The first failure ends the run, and the scenes are not begun if a screen failed. The result
    // is dropped because the caller is told only which items were in other hands.
    std::ignore = std::ranges::all_of(united.screens(), [&](int id) { return saveUnited<Screen>(id, others); }) &&
                  std::ranges::all_of(united.scenes(), [&](int id) { return saveUnited<Scene>(id, others); });
    return others;
}

// Looks at the lock files themselves, such as "12.lock" for item 12, in the folder of each layout.
// One held lock is enough.
template <typename Item>
bool SplitFiles::isHeld(int id) const {
    return std::ranges::any_of(m_context.document.layouts(), [&](const auto& layout) {
        const QString folder = m_context.stored.paths.splitFolder(kKindOf<Item>, layout->getName());
        return isLockHeld(toPath(QString("%1/%2.lock").arg(folder).arg(id)));
    });
}

template <typename Item>
bool SplitFiles::saveUnited(int id, QSet<int>& others) {
    const bool isFree = !isHeld<Item>(id);
    const HeldLock held = isFree ? lock(kKindOf<Item>, id) : nullptr;
    const std::vector<Twin<Item>> twins = m_twins.twinsOf<Item>(id);
    const auto isNewer = [this](const Twin<Item>& twin) {
        return !lacksFile(twin) && twin.item->fileVersion().isOutdated(pathOf(twin));
    };
    // Written only if the lock was free and no copy has been overtaken by its file. Without any
    // copy there is nothing to do.
    if (held && std::ranges::none_of(twins, isNewer))
        return twins.empty() || save(m_twins.leadOf<Item>(id));
    // Some of the files were read while a colleague was writing them.
    others << id;
    for (const Twin<Item>& twin : twins) {
        if (!lacksFile(twin))
            twin.item->setFileVersion(FileVersion::unknown());
    }
    // An item in other hands does not stop the run. One that was free does if it could not be
    // locked or read again.
    return !isFree || (held && reread<Item>(id));
}

// Writes an item in all layouts, with `lead` as the model. The other copies are re-read before
// they follow, so that what their files have gained is there when the lead's content is applied.
// `lead` is taken by value because it may have to be exchanged on the way.
template <typename Item>
bool SplitFiles::save(Twin<Item> lead) {
    const int id = lead.item->id();
    const HeldLock held = lock(kKindOf<Item>, id);
    if (!held || !reread(id, lead.item))
        return false;
    m_twins.follow(lead);
    // The work in a layout that somebody has deleted lives on in the others.
    if (m_context.document.layoutIndex(lead.layout) < 0)
        lead = m_twins.leadOf<Item>(id);
    // No layout has the item any more, so there is nothing to write, and that is no failure.
    if (!lead.item)
        return true;
    if constexpr (std::is_same_v<Item, Screen>) {
        if (!saveNewScenes(*lead.item))
            return false;
    } else {
        QList<Scene*> scenes;
        for (const Twin<Scene>& twin : m_twins.twinsOf<Scene>(id))
            scenes << twin.item;
        noteLinks(m_context.document, scenes);
    }
    // After an interruption the first layout has been written, and the others catch up with it.
    const bool written =
        std::ranges::all_of(m_twins.twinsOf<Item>(id), [this](const Twin<Item>& twin) { return write(twin); });
    // Until then a colleague could delete the last other screen of a scene, and its file with it.
    if constexpr (std::is_same_v<Item, Screen>)
        return written && saveNewScenes(*lead.item);
    return written;
}

template <typename Item>
bool SplitFiles::write(const Twin<Item>& twin) {
    const QString path = pathOf(twin);
    FileVersion stored;
    // Text and version come from the same read, so the comparison below judges exactly this
    // content. A file that is not there gives empty text.
    const QByteArray present = readFile(path, stored).valueOr({});
    // Only a program that knows no locks can have written it.
    if (stored.exists() && twin.item->fileVersion().exists() && !stored.hasContentOf(twin.item->fileVersion())) {
        twin.item->setFileVersion(FileVersion::unknown());
        return reportError(m_context.prompts, message(Message::UnworkedChanges) + '\n' + path);
    }
    const QByteArray text = splitFileText(*twin.item);
    // Equal text is not written again, which spares other users a change that is none. The version
    // read above is then the one to remember.
    if (present != text) {
        FileBatch files(m_context);
        if (!files.write(path, text, splitFileMessages(kKindOf<Item>)))
            return false;
        stored = files.writtenVersion(path);
    }
    twin.item->setFileVersion(stored);
    // Reached only when the file has the item's content. After a failure the item still counts as
    // changed.
    twin.item->setChanged(false);
    return true;
}

/// No screen's file may name a scene that has none in its layout.
bool SplitFiles::saveNewScenes(const Screen& screen) {
    return std::ranges::all_of(screen.getSceneIds(), [this](int id) {
        const std::vector<Twin<Scene>> twins = m_twins.twinsOf<Scene>(id);
        const auto hasFile = [this](const Twin<Scene>& twin) { return isStored(pathOf(twin)); };
        if (std::ranges::all_of(twins, hasFile))
            return true;
        // A new layout need not wait for a colleague, whose next write reaches its copy too.
        if (m_locks.isLockedByOtherUser(SplitKind::Scene, id)) {
            // Writes just the copies that have no file, without the lock. Files that are there
            // belong to the colleague and stay untouched.
            return std::ranges::all_of(twins, [&](const Twin<Scene>& twin) {
                if (hasFile(twin))
                    return true;
                FileBatch files(m_context);
                const bool written =
                    files.writeCopy(pathOf(twin), splitFileText(*twin.item), splitFileMessages(SplitKind::Scene));
                twin.item->setFileVersion(files.writtenVersion(pathOf(twin)));
                return written;
            });
        }
        const HeldLock held = lock(SplitKind::Scene, id);
        return held && reread<Scene>(id) && save(m_twins.leadOf<Scene>(id));
    });
}

// Saves a scene together with the objects that other layouts have in different scenes. Without
// such objects it is a plain `save`. Otherwise the scenes that hold them are locked as well; what
// can be had is gathered, the rest stays where it is and becomes local. `align` comes through here
// for scenes, so the former places are treated the same way.
bool SplitFiles::execSaveScene(const Layout& layout, Scene& scene) {
    // An error object is written back as it was read, so nothing is lost by it here.
    const Twin<Scene> lead{&layout, &scene};
    if (ScatteredObjects(m_context, lead).layouts().empty())
        return save(lead);

    // Keeps the lock of this scene and of each scene that gives something back until all of them
    // are written.
    std::vector<HeldLock> locks{lock(SplitKind::Scene, scene.id())};
    // A colleague may have moved them since the last refresh.
    if (!locks.back() || !reread(scene.id(), &scene) || !m_refresher.updateProject())
        return false;
    // Worked out anew, because the refresh may have moved objects or brought in others.
    ScatteredObjects scattered(m_context, lead);
    std::map<int, QSet<int>> gathered;
    for (const int id : scattered.scenes()) {
        if (!m_locks.isLockedByOtherUser(SplitKind::Scene, id) && locks.emplace_back(lock(SplitKind::Scene, id)) &&
            reread<Scene>(id)) {
            gathered[id] = scattered.gather(id);
            for (const int objectId : std::as_const(gathered[id]))
                UnfinishedMoves(m_context.stored.paths, id).add(objectId, scene.id());
        } else if (const QStringList names = scattered.leave(id); !names.isEmpty()) {
            m_context.prompts.warn(message(Message::Warning),
                                   QObject::tr("Another user is editing a scene in which another layout has these "
                                               "objects. They stay unsynchronised:\n%1")
                                       .arg(names.join('\n')));
        }
    }
    // The scene that receives the objects is saved first, then the ones that gave them. A note is
    // removed only once its former scene has been brought into line, so a failure leaves it for
    // `finishMoves`.
    return save(lead) && std::ranges::all_of(gathered, [this](const auto& former) {
               const auto& [id, objectIds] = former;
               if (!align<Scene>(id))
                   return false;
               for (const int objectId : objectIds)
                   UnfinishedMoves(m_context.stored.paths, id).remove(objectId);
               return true;
           });
}

bool SplitFiles::execSaveScreen(Screen& screen) {
    return save(Twin<Screen>{&screen.layout(), &screen});
}

bool SplitFiles::execDeleteScreen(int screenId, const QList<int>& sceneIds) {
    // The row goes first: a file without a row is harmless, but a row without a file is asked about at each opening.
    if (!m_projectFile.execDeleteScreenFromProjectFile(screenId))
        return false;
    // Done before the scene files are looked at, so that the screen no longer counts as one that
    // shows them.
    removeScreenFromAllLayouts(m_context.document, screenId);
    for (const auto& layout : m_context.document.layouts()) {
        const QString path = m_context.stored.paths.splitFile(SplitKind::Screen, layout->getName(), screenId);
        if (isStored(path) && !hasNamesake(m_context.stored.paths, layout->getName()) && !setAside(path))
            return reportError(m_context.prompts, message(Message::ScreenFileNotDeleted).arg(path));
    }
    return deleteSceneFiles(sceneIds);
}

bool SplitFiles::execDeleteScene(const Layout& layout, const QList<int>& screenIds, int sceneId) {
    // The screens' files have to stop naming the scene before its own file goes. A screen that is
    // gone from the layout meanwhile is passed over.
    for (const int id : screenIds) {
        if (Screen* screen = layout.getScreenById(id); screen && !execSaveScreen(*screen))
            return false;
    }
    // If the layout still has the scene, as when another screen shows it, its files stay.
    return layout.getSceneById(sceneId) || deleteSceneFiles({sceneId});
}

// Sets the files of these scenes aside in each layout, but only where no screen shows them any
// more. This is checked against the document and against the screens' files, once before and once
// after. A scene that is still in use is passed over without an error; false means that a file
// could not be moved.
bool SplitFiles::deleteSceneFiles(const QList<int>& sceneIds, CountedScreens counted) {
    const ProjectPaths& paths = m_context.stored.paths;
    return std::ranges::all_of(m_context.document.layouts(), [&](const auto& layout) {
        const auto hasFile = [&](Screen* screen) { return isStored(pathOf(Twin<Screen>{layout.get(), screen})); };
        const auto isGone = [&](int id) {
            Scene* scene = layout->getSceneById(id);
            // A colleague may have taken it off a screen that this user has not looked at in each layout since.
            for (Screen* screen : scene ? QList<Screen*>(scene->getParentScreens()) : QList<Screen*>()) {
                if (hasFile(screen) && !m_refresher.updateScreen(*screen))
                    return false;
            }
            // Looked up again, since the re-reads may have removed the scene from the layout.
            scene = layout->getSceneById(id);
            return !scene || layout->removeScene(*scene) || std::ranges::none_of(scene->getParentScreens(), hasFile);
        };
        QStringList removed;
        const auto screenIds =
            counted == CountedScreens::OfProject ? std::optional(layout->getScreenIds()) : std::nullopt;
        const ScenesOnDisk before(paths, layout->getName(), screenIds);
        for (const int id : sceneIds) {
            const QString path = paths.splitFile(SplitKind::Scene, layout->getName(), id);
            if (!isGone(id) || before.areShown(id) || !isStored(path))
                continue;
            if (!setAside(path))
                return reportError(m_context.prompts, message(Message::SceneFileNotDeleted).arg(path));
            removed << path;
        }
        if (removed.isEmpty())
            return true;
        // A screen that was written while this looked finds the file gone or gets it back.
        const ScenesOnDisk after(paths, layout->getName(), screenIds);
        return std::ranges::all_of(removed, [&](const QString& path) {
            return !after.areShown(QFileInfo(path).completeBaseName().toInt()) || moveFile(path + ".bak", path) ||
                   isStored(path);
        });
    });
}

// Saves those screens of the current layout that differ from their files although nobody has them
// locked. Projects that are not split have no such files, so there is nothing to do.
bool SplitFiles::saveUnlockedScreens() {
    const Layout* layout = m_context.document.currentLayout();
    if (!layout || m_context.stored.saveMode != SaveMode::Split)
        return true;
    WriteOptions options;
    for (Screen* screen : layout->getScreens()) {
        const QString path = pathOf(Twin<Screen>{layout, screen});
        const bool isLocked = m_locks.lockState(SplitKind::Screen, *layout, screen->id()) != LockState::None;
        // The lock and the file's version are looked at first, so the file is read and the screen
        // turned into text only if both allow it. A screen whose file seems newer is left out, or
        // old content would replace it.
        if (isLocked || screen->fileVersion().seemsOutdated(path) ||
            readFile(path).valueOr({}) == splitFileText(*screen, options))
            continue;
        const HeldLock held = lock(SplitKind::Screen, screen->id());
        // Catches up after locking, since the file may have changed between the look above and the
        // lock.
        if (!held || !catchUp(*screen) || !execSaveScreen(*screen))
            return false;
        // Other users' work may have come in.
        options = {};
    }
    return true;
}

} // namespace tessarine::level
