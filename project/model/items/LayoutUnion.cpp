/*
 * Brings layouts in line in two passes over their order. The backward pass hands what is missing
 * from the last towards the first, so the first gathers what all share; the forward pass fills
 * each later layout from its predecessor and then syncs it. MissingItems does the filling, walking
 * screens, scenes and objects of the source and inserting what the target lacks. Changed flags are
 * cleared before the passes and read after them, which is how the union knows what was out of
 * line.
 */
#include "project/model/items/LayoutUnion.h"

#include "project/model/items/FittedScene.h"

#include <algorithm>

namespace tessarine::level {
namespace {

/// What no screen shows stays where it is: a sync would delete it, and no other layout is to have it.
std::vector<std::unique_ptr<Scene>> takeLostScenes(Layout& layout, const Layout& other) {
    std::vector<std::unique_ptr<Scene>> lost;
    for (Scene* scene : layout.getScenes()) {
        if (scene->getParentScreens().isEmpty() && !other.getSceneById(scene->id()))
            lost.push_back(layout.removeScene(*scene));
    }
    return lost;
}

// The lost scenes must be out before the sync and return after it. Adding one sets its changed
// flag, which is cleared again so that it isn't reported as out of line.
void follow(Layout& layout, const Layout& first) {
    std::vector<std::unique_ptr<Scene>> lost = takeLostScenes(layout, first);
    layout.syncWithLayout(first);
    // No undo leads back behind this.
    layout.forgetStates();
    for (std::unique_ptr<Scene>& scene : lost)
        layout.addScene(std::move(scene)).setChanged(false);
}

/// Where two clones have given an id before there were birthmarks, what one layout has for itself may be another object
/// than the one that all share. It gets a birthmark then, so that nobody has to ask again.
void markApart(const std::vector<std::unique_ptr<Layout>>& layouts) {
    QHash<int, const SceneObject*> firsts;
    for (const auto& layout : layouts) {
        for (SceneObject* object : layout->allObjects()) {
            // A birthmark that differs from the id already tells the object apart.
            if (object->kind() == ItemKind::Scene || object->birthmark() != static_cast<quint32>(object->id()))
                continue;
            const SceneObject*& first = firsts[object->id()];
            if (!first)
                first = object;
            else if (object->getName() != first->getName() && object->isLocal() != first->isLocal())
                object->setBirthmark(layout->context().birthmarkFor(object->id()));
        }
    }
}

template <typename Item>
void clearFlags(const QList<Item*>& items) {
    for (Item* item : items)
        item->setChanged(false);
}

template <typename Item>
void collectChanged(const QList<Item*>& items, QSet<int>& ids) {
    for (const Item* item : items) {
        if (item->isChanged())
            ids << item->id();
    }
}

} // namespace

void MissingItems::add() {
    for (const Screen* screen : m_source.getScreens()) {
        if (Screen* twin = m_target.getScreenById(screen->id()))
            addScenes(*twin, *screen, false);
        else
            addScreen(*screen);
    }
}

void MissingItems::addScreen(const Screen& source) {
    CopyIds sameId{.keepIds = true};
    Screen& screen = *source.createCopy(m_target, sameId);
    screen.takeLayoutSize();
    // Entries made below are cut off again, so the screen is listed once, without its contents.
    const std::size_t count = m_added.size();
    addScenes(screen, source, true);
    m_added.resize(count);
    m_added.push_back({screen.getName(), screen.id()});
}

void MissingItems::addScenes(Screen& target, const Screen& source, bool isNew) {
    QList<Scene*> scenes = target.getScenes();
    // The place follows the last scene both have: with A, B, C in the source and A, C in the
    // target, B goes in at 1.
    int place = 0;
    for (const Scene* original : source.getScenes()) {
        Scene* scene = m_target.getSceneById(original->id());
        // Read before the list changes. A scene that no screen shows is taken up here, instead of
        // being added twice.
        const bool isShown = scene && !scene->getParentScreens().isEmpty();
        if (!scene)
            scene = &addScene(*original);
        else
            addObjects(*scene, *original, false);
        // One that another screen shows has moved there, as far as this layout knows.
        if ((isNew || !isShown) && !scenes.contains(scene)) {
            scenes.insert(place, scene);
            m_added.push_back({scene->getName(), target.id()});
        }
        if (const int index = scenes.indexOf(scene); index >= 0)
            place = index + 1;
    }
    target.setScenes(scenes);
}

Scene& MissingItems::addScene(const Scene& source) {
    CopyIds sameId{.keepIds = true};
    Scene& scene = m_target.addScene(fitted(source.cloneScene(sameId, false), m_source, m_target));
    const std::size_t count = m_added.size();
    addObjects(scene, source, true);
    m_added.resize(count);
    return scene;
}

void MissingItems::addObjects(SceneObject& target, const SceneObject& source, bool isNew) {
    int place = 0;
    for (const auto& original : source.childObjects()) {
        // In a scene that both have, a local object stays with its own layout; a new scene takes
        // everything.
        if (!isNew && !original->isSync())
            continue;
        SceneObject* object = m_originals.copyOf(*original);
        // Inserting it here would give the target the same object twice.
        if (!object && m_targetLeads && m_target.findTwin(*original))
            continue;
        if (object) {
            // The copy may lie under another parent; its children are filled in there.
            addObjects(*object, *original, false);
        } else {
            CopyIds sameId{.keepIds = true};
            object = &target.insertChild(place, original->clone(sameId), false);
            // Registered at once, so that later lookups find this copy.
            m_originals.add(*original, *object);
            target.holdingScene()->flagChanged();
            const std::size_t count = m_added.size();
            addObjects(*object, *original, isNew);
            m_added.resize(count);
            m_added.push_back({object->getName(), target.holdingScene()->id()});
        }
        // A copy that lies elsewhere has no index here and leaves the place as it is.
        if (const int index = target.indexOfChild(object); index >= 0)
            place = index + 1;
    }
}

LayoutUnion::LayoutUnion(const std::vector<std::unique_ptr<Layout>>& layouts) {
    if (layouts.size() < 2)
        return;
    markApart(layouts);
    for (const auto& layout : layouts) {
        clearFlags(layout->getScreens());
        clearFlags(layout->getScenes());
    }
    // With layouts A, B, C, C fills B and then B fills A. Then A fills B and B fills C, each
    // syncing right after.
    for (std::size_t next = layouts.size() - 1; next > 0; --next)
        add(*layouts[next - 1], *layouts[next], true);
    for (std::size_t next = 1; next < layouts.size(); ++next) {
        add(*layouts[next], *layouts[next - 1], false);
        follow(*layouts[next], *layouts[next - 1]);
    }
    for (const auto& layout : layouts) {
        collectChanged(layout->getScreens(), m_screens);
        collectChanged(layout->getScenes(), m_scenes);
    }
}

void LayoutUnion::add(Layout& target, const Layout& source, bool targetLeads) {
    MissingItems missing(target, source, targetLeads);
    missing.add();
    if (!missing.added().empty()) {
        // Appended, because a middle layout is a target in both passes.
        std::vector<AddedItem>& added = m_added[target.getName()];
        added.insert(added.end(), missing.added().begin(), missing.added().end());
    }
}

} // namespace tessarine::level
