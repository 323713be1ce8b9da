#include "levelcomposer/tree/core/commands/ItemCopies.h"

#include "project/model/scans/ReferenceRemap.h"

namespace tessarine::level {
namespace {

/// Leaves the references as they are, and the copy outside the layout.
DetachedScreen copyScreen(const Screen& source, Layout& layout, CopyIds& ids) {
    Screen* copy = source.createCopy(layout, ids);
    if (!copy)
        return {};
    // A script that names the screen goes on naming the original.
    ids.copiedIdMap.remove(source.id());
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
    DetachedScreen detached = layout.removeScreen(*copy);
    return whole ? std::move(detached) : DetachedScreen();
}

DetachedItem copyFolder(const ProjectFolder& source, Layout& layout, CopyIds& ids) {
    std::unique_ptr<ProjectFolder> folder = source.createCopy();
    if (!folder)
        return {};
    FolderTree aside;
    ProjectFolder& placed = aside.insertFolder(std::move(folder));
    std::vector<DetachedScreen> screens;
    for (int id : source.screenIds()) {
        if (!screens.emplace_back(copyScreen(*layout.getScreenById(id), layout, ids)).screen)
            return {};
        aside.insertScreen(screens.back().screen->id(), &placed);
    }
    DetachedItem copy = DetachedItem::of(aside.takeFolder(&placed));
    copy.screens = std::move(screens);
    return copy;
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
    if (!copy.item)
        return {};

    if (copy.owned)
        updateRefIdProps(*copy.owned, ids.copiedIdMap);
    for (const DetachedScreen& screen : copy.screens) {
        updateRefIdProps(*screen.screen, ids.copiedIdMap);
        for (const auto& scene : screen.ownScenes)
            updateRefIdProps(*scene, ids.copiedIdMap);
    }
    return copy;
}

bool copyInOtherLayouts(const Scene& scene, const IdMap& copiedIds) {
    CopyIds ids{.reuseIds = true, .copiedIdMap = copiedIds};
    for (const auto& layout : scene.context().document().layouts()) {
        const Scene* twin = layout->getSceneById(scene.id());
        if (!twin || twin == &scene)
            continue;
        std::unique_ptr<Scene> copy = twin->cloneScene(ids);
        if (!copy)
            return false;
        copy->setLockState(LockState::None);
        updateRefIdProps(*copy, ids.copiedIdMap);
        layout->addScene(std::move(copy));
    }
    return true;
}

int countCopiedIds(const PropertyOwner& item, const Layout& layout) {
    int count = 1;
    if (const auto* folder = qobject_cast<const ProjectFolder*>(&item)) {
        for (int id : folder->screenIds())
            count += countCopiedIds(*layout.getScreenById(id), layout);
    } else if (const auto* screen = qobject_cast<const Screen*>(&item)) {
        for (const Scene* scene : screen->getScenes())
            count += scene->isShared() ? 0 : countCopiedIds(*scene, layout);
    } else if (const auto* object = qobject_cast<const SceneObject*>(&item)) {
        for (const auto& child : object->childObjects())
            count += countCopiedIds(*child, layout);
    }
    return count;
}

} // namespace tessarine::level
