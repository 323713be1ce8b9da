/*
 * Clones a project tree item in the current layout and then clones the counterparts that the other
 * layouts have of it. copyItem makes a detached copy and records old and new ids in copiedIdMap.
 * copyInOtherLayouts starts from that map, so that the counterparts come out under the same new
 * ids, and extends it with what only those layouts have. Reference properties are rewritten
 * through the map after the copying, because a link can only be redirected once its target has an
 * entry. addInOtherLayouts serves new items without counterparts, and countCopiedIds tells
 * beforehand how many ids a copy will need.
 */
#include "levelcomposer/tree/core/commands/ItemCopies.h"

#include "project/model/Messages.h"
#include "project/model/ModelEdit.h"
#include "project/model/items/FittedScene.h"
#include "project/model/scans/ReferenceRemap.h"

namespace tessarine::level {
namespace {

/// Leaves the references as they are, and the copy outside the layout.
DetachedScreen copyScreen(const Screen& source, Layout& layout, CopyIds& ids) {
    // The copy is built inside the layout and is taken out again below, so every path after this
    // point has to reach removeScreen.
    Screen* copy = source.createCopy(layout, ids);
    if (!copy)
        return {};
    // A script that names the screen goes on naming the original.
    ids.copiedIdMap.remove(source.id());
    // Once one scene cannot be cloned, this stops further cloning but not the function. If the
    // second of three own scenes fails, the first has been added, the third is not tried, and the
    // screen still leaves the layout.
    bool whole = true;
    for (Scene* scene : source.getScenes()) {
        if (scene->isShared()) {
            copy->addScene(*scene);
        } else if (std::unique_ptr<Scene> own = whole ? scene->cloneScene(ids) : nullptr) {
            own->setLockState(LockState::None);
            copy->addScene(std::move(own));
        } else {
            whole = false;
        }
    }
    // Done on failure too, since returning earlier would leave a half-filled screen in the layout.
    DetachedScreen detached = layout.removeScreen(*copy);
    return whole ? std::move(detached) : DetachedScreen();
}

DetachedItem copyFolder(const ProjectFolder& source, Layout& layout, CopyIds& ids) {
    std::unique_ptr<ProjectFolder> folder = source.createCopy();
    if (!folder)
        return {};
    // A temporary tree lets the folder hold the ids of its new screens without touching the tree
    // of the layout.
    FolderTree aside;
    ProjectFolder& placed = aside.insertFolder(std::move(folder));
    std::vector<DetachedScreen> screens;
    for (int id : source.screenIds()) {
        // An empty entry means that the screen could not be copied. Those before it are already
        // detached, so they simply go with the vector.
        if (!screens.emplace_back(copyScreen(*layout.getScreenById(id), layout, ids)).screen)
            return {};
        aside.insertScreen(screens.back().screen->id(), &placed);
    }
    DetachedItem copy = DetachedItem::of(aside.takeFolder(&placed));
    copy.screens = std::move(screens);
    return copy;
}

std::vector<Layout*> otherLayouts(const ProjectDocument& document) {
    std::vector<Layout*> others;
    for (const auto& layout : document.layouts()) {
        if (layout.get() == document.currentLayout())
            continue;
        // Brings the layout up to date first, because the callers look up counterparts in it at
        // once.
        layout->restoreState();
        others.push_back(layout.get());
    }
    return others;
}

/// Where another layout has the parent of an object that it is to have too; else null.
SceneObject* twinOf(const PropertyOwner& parent, const Layout& layout) {
    const auto* object = qobject_cast<const SceneObject*>(&parent);
    // Null for a parent that is no SceneObject, for a local one, and where the layout lacks the
    // scene.
    Scene* scene = object && !object->isLocal() ? layout.getSceneById(object->holdingScene()->id()) : nullptr;
    return scene ? scene->findTwin(*object) : nullptr;
}

// Needs the finished map, since a scene copied early may refer to one copied later. Shared scenes
// are not among the owned ones and keep their references, as they are still shown on other
// screens.
void followCopies(const DetachedItem& copy, const IdMap& copiedIds) {
    if (copy.owned)
        updateRefIdProps(*copy.owned, copiedIds);
    for (const DetachedScreen& screen : copy.screens) {
        updateRefIdProps(*screen.screen, copiedIds);
        for (const auto& scene : screen.ownScenes)
            updateRefIdProps(*scene, copiedIds);
    }
}

// A layout without this scene counts as success, as there is nothing to copy. False means only
// that cloning failed.
bool copyScene(const Scene& scene, Layout& layout, CopyIds& ids) {
    const Scene* twin = layout.getSceneById(scene.id());
    if (!twin)
        return true;
    std::unique_ptr<Scene> copy = twin->cloneScene(ids);
    if (!copy)
        return false;
    copy->setLockState(LockState::None);
    updateRefIdProps(*copy, ids.copiedIdMap);
    layout.addScene(std::move(copy));
    return true;
}

bool copyScreen(const Screen& screen, const DetachedScreen& copy, Layout& layout, CopyIds& ids) {
    if (const Screen* twin = layout.getScreenById(screen.id())) {
        // A map of its own is needed because the shared one has no entry for the screen: the first
        // copying removed it to keep scripts on the original. If screen 12 was copied as 40, this
        // map holds 12 to 40, and the counterpart of 12 is copied as 40 here too.
        CopyIds ownId{.reuseIds = true, .copiedIdMap = {{screen.id(), copy.screen->id()}}};
        twin->createCopy(layout, ownId);
    }
    // Walks the scenes that the screen has in the current layout; copyScene finds each one's
    // counterpart by id. The first failure ends the walk.
    return std::ranges::all_of(screen.getScenes(),
                               [&](const Scene* scene) { return scene->isShared() || copyScene(*scene, layout, ids); });
}

bool copyObject(const SceneObject& object, const PropertyOwner& parent, Layout& layout, CopyIds& ids) {
    // Nothing is copied unless this layout has both the new parent and the object. The two may lie
    // in different scenes, so each is looked up through its own.
    SceneObject* newParent = object.isSync() ? twinOf(parent, layout) : nullptr;
    Scene* scene = newParent ? layout.getSceneById(object.holdingScene()->id()) : nullptr;
    const SceneObject* twin = scene ? scene->findTwin(object) : nullptr;
    if (!twin)
        return true;
    std::unique_ptr<SceneObject> copy = twin->cloneTree(ids);
    if (!copy)
        return false;
    updateRefIdProps(*copy, ids.copiedIdMap);
    // Measured against this layout's own counterpart and parent, since positions may differ
    // between layouts.
    keepGlobalPosition(*copy, *twin, *newParent);
    layout.addBeforeEdit(*newParent, std::move(copy));
    return true;
}

/// Of the current layout: the item itself, or those in the folder.
QList<const Screen*> screensIn(const PropertyOwner& item) {
    if (const auto* screen = qobject_cast<const Screen*>(&item))
        return {screen};
    QList<const Screen*> screens;
    const auto* folder = qobject_cast<const ProjectFolder*>(&item);
    // The order of screenIds matters: copyFolder follows the same one, and copyInOtherLayouts
    // pairs originals and copies by index.
    for (const int id : folder ? folder->screenIds() : QList<int>())
        screens << item.context().document().currentLayout()->getScreenById(id);
    return screens;
}

void noteIds(const SceneObject& object, QSet<int>& ids) {
    ids << object.id();
    for (const auto& child : object.childObjects())
        noteIds(*child, ids);
}

} // namespace

DetachedItem copyItem(const PropertyOwner& item, Layout& layout, CopyIds& ids) {
    DetachedItem copy;
    if (const auto* folder = qobject_cast<const ProjectFolder*>(&item))
        copy = copyFolder(*folder, layout, ids);
    else if (const auto* screen = qobject_cast<const Screen*>(&item))
        copy = DetachedItem::of(copyScreen(*screen, layout, ids));
    else if (const auto* object = qobject_cast<const SceneObject*>(&item))
        copy = DetachedItem::of(object->cloneTree(ids));
    // Empty for a failed clone as well as for an item of a kind not handled above.
    if (!copy.item)
        return {};

    followCopies(copy, ids.copiedIdMap);
    return copy;
}

void reportLeftOut(Prompts& prompts, const QStringList& names) {
    if (!names.isEmpty())
        prompts.warn(
            message(Message::Warning),
            QObject::tr("A game has only one object of each of these types. What was added comes without them, "
                        "and its links lead to those that were here before:") +
                '\n' + names.join('\n'));
}

// Under the same parent the copied x and y are right already. Otherwise they are recalculated: an
// original drawn at global x 130, put under a parent whose content starts at 100, gets x 30.
void keepGlobalPosition(SceneObject& copy, const SceneObject& source, const SceneObject& parent) {
    if (source.parentObject() == &parent)
        return;
    // Has to be read before x and y are overwritten, as bringLooseChildren needs the old position.
    const TextPosition former{copy.value("x"), copy.value("y")};
    copy.setPropertyValueSilently("x", floatToText(source.getGlobalX() - parent.getContentX()));
    copy.setPropertyValueSilently("y", floatToText(source.getGlobalY() - parent.getContentY()));
    copy.bringLooseChildren(former);
}

bool copyInOtherLayouts(const PropertyOwner& item, const DetachedItem& copy, const PropertyOwner& parent,
                        IdMap& copiedIds) {
    const ProjectDocument& document = item.context().document();
    const QList<const Screen*> screens = screensIn(item);
    // One map goes through all the layouts, so an id first met in one of them is known in the
    // next.
    CopyIds ids{.reuseIds = true, .copiedIdMap = copiedIds};
    const bool whole = std::ranges::all_of(otherLayouts(document), [&](Layout* layout) {
        // A Scene is a SceneObject as well, so it must be asked for first, or it would be handled
        // as an object below a parent.
        if (const auto* scene = qobject_cast<const Scene*>(&item))
            return copyScene(*scene, *layout, ids);
        if (const auto* object = qobject_cast<const SceneObject*>(&item))
            return copyObject(*object, parent, *layout, ids);
        for (std::size_t index = 0; index < copy.screens.size(); ++index) {
            if (!copyScreen(*screens[static_cast<int>(index)], copy.screens[index], *layout, ids))
                return false;
        }
        // Only now all is copied to which a link in one of the scenes may lead.
        for (const DetachedScreen& screen : copy.screens) {
            if (Screen* twin = layout->getScreenById(screen.screen->id()))
                updateRefIdProps(*twin, ids.copiedIdMap);
            for (const auto& scene : screen.ownScenes) {
                if (Scene* twin = layout->getSceneById(scene->id()))
                    updateRefIdProps(*twin, ids.copiedIdMap);
            }
        }
        return true;
    });
    // A shared object may lead to what only another layout has.
    followCopies(copy, document.currentLayout()->followedIds(ids.copiedIdMap));
    copiedIds = ids.copiedIdMap;
    return whole;
}

void addInOtherLayouts(const DetachedItem& item, const PropertyOwner& parent) {
    const ProjectDocument& document = parent.context().document();
    // The first entry is null unless the item is a scene; the loop below skips it then.
    std::vector<const Scene*> scenes{qobject_cast<const Scene*>(item.item.data())};
    for (const DetachedScreen& screen : item.screens) {
        for (const auto& scene : screen.ownScenes)
            scenes.push_back(scene.get());
    }
    // The item is new everywhere, so the other layouts take it under the ids that it already has.
    CopyIds sameIds{.keepIds = true};
    for (Layout* layout : otherLayouts(document)) {
        for (const Scene* scene : scenes) {
            if (scene)
                layout->addScene(fitted(scene->cloneScene(sameIds), *document.currentLayout(), *layout));
        }
        // Null when the parent is no SceneObject; then only the scenes gathered above are added.
        SceneObject* newParent = twinOf(parent, *layout);
        if (const auto* object = qobject_cast<const SceneObject*>(item.item.data()); object && newParent)
            layout->addBeforeEdit(*newParent, object->cloneTree(sameIds));
    }
}

int countCopiedIds(const PropertyOwner& item) {
    // A set, because the same id in several layouts needs only one new id. An object with two
    // children, whose counterpart elsewhere has those two and a third, counts 4.
    QSet<int> ids{item.id()};
    QList<const SceneObject*> copied;
    if (const auto* object = qobject_cast<const SceneObject*>(&item))
        copied << object;
    for (const Screen* screen : screensIn(item)) {
        ids << screen->id();
        // Takes only the scenes that are not shared, because copyScreen adds the shared ones
        // without cloning them.
        std::ranges::remove_copy_if(screen->getScenes(), std::back_inserter(copied), &Scene::isShared);
    }
    const std::vector<Layout*> others = otherLayouts(item.context().document());
    for (const SceneObject* object : std::as_const(copied)) {
        noteIds(*object, ids);
        for (const Layout* layout : others) {
            if (const SceneObject* twin = twinOf(*object, *layout))
                noteIds(*twin, ids);
        }
    }
    return ids.size();
}

} // namespace tessarine::level
