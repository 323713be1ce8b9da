#include "project/model/items/Layout.h"

#include "project/model/ProjectDocument.h"
#include "project/model/items/FittedScene.h"
#include "project/model/items/ObjectSync.h"
#include "project/model/scans/ReferenceRemap.h"

#include <QDebug>

namespace tessarine::level {
namespace {

const QString kCurrentProfileName = QStringLiteral("Current");

template <typename Item>
using ItemMap = std::map<int, std::unique_ptr<Item>>;

template <typename Item>
Item& addItem(ItemMap<Item>& items, QSet<int>& removed, std::unique_ptr<Item> item) {
    const int id = item->id();
    // A file of its own may have been deleted while the item was out of the layout.
    item->setChanged(true);
    removed.remove(id);
    return *items.try_emplace(id, std::move(item)).first->second;
}

template <typename Item>
Item* itemById(const ItemMap<Item>& items, int id) {
    const auto found = items.find(id);
    return found == items.end() ? nullptr : found->second.get();
}

template <typename Item>
QList<Item*> itemsOf(const ItemMap<Item>& items) {
    QList<Item*> list;
    for (const auto& [id, item] : items)
        list.append(item.get());
    return list;
}

template <typename Item>
QList<int> idsOf(const ItemMap<Item>& items) {
    QList<int> ids;
    for (const auto& [id, item] : items)
        ids.append(id);
    return ids;
}

template <typename Profile>
QStringList namesOf(const QList<Profile>& profiles) {
    QStringList names;
    for (const Profile& profile : profiles)
        names.append(profile.name);
    return names;
}

} // namespace

Layout::Layout(ModelContext& context, const QString& name, const LayoutVariant& variant)
    : PropertyOwner(context, ItemKind::Layout, variant.layoutTypeId, QStringLiteral("layout"), name),
      m_variant(variant) {}

Layout::~Layout() {
    // A screen takes itself off its scenes, so the screens go first.
    m_screens.clear();
}

Screen& Layout::addScreen(std::unique_ptr<Screen> screen) {
    return addItem(m_screens, m_removedScreens, std::move(screen));
}

Scene& Layout::addScene(std::unique_ptr<Scene> scene) {
    return addItem(m_scenes, m_removedScenes, std::move(scene));
}

DetachedScreen Layout::removeScreen(Screen& screen) {
    if (getScreenById(screen.id()) != &screen)
        return {};
    if (context().document().currentScreen() == &screen)
        context().document().setCurrentScreen(nullptr);

    DetachedScreen detached{.sceneIds = screen.getSceneIds()};
    const QList<Scene*> scenes = screen.getScenes();
    screen.setScenes({});
    for (Scene* scene : scenes) {
        if (std::unique_ptr<Scene> own = removeScene(*scene))
            detached.ownScenes.push_back(std::move(own));
    }
    m_removedScreens.insert(screen.id());
    detached.screen = std::move(m_screens.extract(screen.id()).mapped());
    return detached;
}

Screen& Layout::restoreScreen(DetachedScreen detached) {
    for (std::unique_ptr<Scene>& scene : detached.ownScenes)
        addScene(std::move(scene));
    Screen& screen = addScreen(std::move(detached.screen));
    QList<Scene*> scenes;
    for (int id : std::as_const(detached.sceneIds))
        scenes.append(getSceneById(id));
    screen.setScenes(scenes);
    return screen;
}

std::unique_ptr<Scene> Layout::removeScene(Scene& scene) {
    if (!scene.getParentScreens().isEmpty() || getSceneById(scene.id()) != &scene)
        return nullptr;
    if (context().document().currentScene() == &scene)
        context().document().setCurrentScene(nullptr);
    m_removedScenes.insert(scene.id());
    return std::move(m_scenes.extract(scene.id()).mapped());
}

QList<Screen*> Layout::getScreens() const {
    return itemsOf(m_screens);
}

QList<Scene*> Layout::getScenes() const {
    return itemsOf(m_scenes);
}

QList<int> Layout::getScreenIds() const {
    return idsOf(m_screens);
}

QList<int> Layout::getSceneIds() const {
    return idsOf(m_scenes);
}

Screen* Layout::getScreenById(int id) const {
    return itemById(m_screens, id);
}

Scene* Layout::getSceneById(int id) const {
    return itemById(m_scenes, id);
}

QList<const PropertyOwner*> Layout::scenesAndScreens() const {
    QList<const PropertyOwner*> items;
    for (const auto& [id, scene] : m_scenes)
        items.append(scene.get());
    for (const auto& [id, screen] : m_screens)
        items.append(screen.get());
    return items;
}

SceneObject* Layout::findObject(int id) const {
    SceneObject* found = nullptr;
    for (SceneObject* object : context().objectsWithId(id)) {
        const Scene* scene = object->holdingScene();
        if (scene && getSceneById(scene->id()) == scene)
            found = object;
    }
    return found;
}

SceneObject* Layout::findTwin(const SceneObject& object) const {
    for (const auto& [sceneId, scene] : m_scenes) {
        if (SceneObject* found = scene->findTwin(object))
            return found;
    }
    return nullptr;
}

QVector<SceneObject*> Layout::allObjects() const {
    QVector<SceneObject*> objects;
    for (const auto& [id, scene] : m_scenes)
        scene->collectObjects(objects);
    return objects;
}

QVector<SceneObject*> Layout::objectsOfType(const QString& type) const {
    QVector<SceneObject*> objects;
    for (SceneObject* object : allObjects()) {
        if (object->type() == type)
            objects.append(object);
    }
    return objects;
}

void Layout::forEachGlobalScreen(const Screen* screen, QVector<SceneObject*>& objects) const {
    for (const auto& [id, candidate] : m_screens) {
        if ((screen && screen->id() == id) || candidate->getGlobalType() > 0)
            candidate->collectObjects(objects);
    }
}

void Layout::clearRemoved() {
    m_removedScreens.clear();
    m_removedScenes.clear();
}

void Layout::clearModified() {
    setChanged(false);
    for (const auto& [id, screen] : m_screens)
        screen->setChanged(false);
    for (const auto& [id, scene] : m_scenes)
        scene->clearChangedRecursively();
}

QStringList Layout::getPackProfileNames() const {
    return namesOf(m_packProfiles);
}

QStringList Layout::getPreloadProfileNames() const {
    return namesOf(m_preloadProfiles);
}

PackProfile Layout::currentPackProfile() const {
    PackProfile profile{kCurrentProfileName};
    for (const auto& [id, screen] : m_screens)
        profile.packIds[id] = screen->getPackId();
    return profile;
}

PreloadProfile Layout::currentPreloadProfile() {
    PreloadProfile profile{kCurrentProfileName};
    for (const auto& [id, screen] : m_screens)
        profile.preloadIds[id] = screen->updatePreloadIds();
    return profile;
}

QList<PackProfile> Layout::getPackProfilesWithCurrent() const {
    return QList<PackProfile>{currentPackProfile()} + m_packProfiles;
}

QList<PreloadProfile> Layout::getPreloadProfilesWithCurrent() {
    return QList<PreloadProfile>{currentPreloadProfile()} + m_preloadProfiles;
}

void Layout::applyPackProfile(const PackProfile& profile) {
    for (auto entry = profile.packIds.begin(); entry != profile.packIds.end(); ++entry) {
        if (Screen* screen = getScreenById(entry.key()))
            screen->setPackId(entry.value());
        else
            qDebug() << "Screen none exist" << entry.key();
    }
}

bool Layout::selectPackProfile(int index) {
    m_savedPackState = currentPackProfile();
    if (index < 0 || index >= m_packProfiles.size())
        return false;
    applyPackProfile(m_packProfiles.at(index));
    return true;
}

bool Layout::selectPreloadProfile(int index) {
    m_savedPreloads.clear();
    if (index < 0 || index >= m_preloadProfiles.size())
        return false;
    const QMap<int, QList<int>>& preloadIds = m_preloadProfiles.at(index).preloadIds;
    for (auto entry = preloadIds.begin(); entry != preloadIds.end(); ++entry) {
        Screen* screen = getScreenById(entry.key());
        if (!screen)
            continue;
        const QList<int> formerIds = screen->updatePreloadIds();
        m_savedPreloads[entry.key()] = {formerIds, screen->preloadIdsOff()};
        QList<int> ids, idsOff;
        for (const int id : formerIds + screen->preloadIdsOff())
            (entry.value().contains(id) ? ids : idsOff) << id;
        screen->setPreloadIds(ids);
        screen->setPreloadIdsOff(idsOff);
    }
    return true;
}

void Layout::restorePreloadIds() {
    for (const auto& [screenId, lists] : std::exchange(m_savedPreloads, {})) {
        if (Screen* screen = getScreenById(screenId)) {
            screen->setPreloadIds(lists.first);
            screen->setPreloadIdsOff(lists.second);
        }
    }
}

void Layout::syncWithLayout(const Layout& other) {
    if (&other == this)
        return;
    restoreState();
    TakenOutObjects takenOut;
    ObjectSync objects(other.getScenes(), getScenes(), *this, m_newLayout, takenOut, m_states);
    for (Scene* scene : getScenes()) {
        const Scene* source = other.getSceneById(scene->id());
        if (!source)
            takeOutScene(*scene, takenOut);
        else if (objects.takeOutMoved(*scene, *source))
            scene->flagChanged();
    }
    // The scenes get their new screens first: one that has moved off a deleted screen keeps this layout's values.
    for (const Screen* source : other.getScreens())
        showScenesOf(*source);
    for (Screen* screen : getScreens()) {
        if (!other.getScreenById(screen->id())) {
            screen->setScenes({});
            m_formerScreens[screen->id()] = removeScreen(*screen).screen;
        }
    }
    for (Scene* scene : getScenes()) {
        if (objects.syncWith(*scene, *other.getSceneById(scene->id())))
            scene->flagChanged();
    }
    for (Scene* scene : objects.returnDisplaced(getScenes(), other.getScenes()))
        scene->flagChanged();
    m_states.keepObjects(std::move(takenOut));
    m_states.settle(context().document().editStates().current());
    if (std::exchange(m_newLayout, false))
        forgetStates();
}

bool Layout::followScene(const Scene& source, const Layout& other) {
    Scene* scene = getSceneById(source.id());
    if (!scene || scene == &source)
        return false;
    restoreState();
    TakenOutObjects takenOut;
    ObjectSync objects({other.getSceneById(source.id())}, {scene}, *this, false, takenOut, m_states);
    const bool tookOut = objects.takeOutMoved(*scene, source);
    const bool synchronised = objects.syncWith(*scene, source);
    const bool returned = !objects.returnDisplaced({scene}, other.getScenes()).isEmpty();
    m_states.keepObjects(std::move(takenOut));
    m_states.settle(context().document().editStates().current());
    return returned || synchronised || tookOut;
}

void Layout::addBeforeEdit(SceneObject& parent, std::unique_ptr<SceneObject> object) {
    m_states.keepChildren(parent);
    object->setLockState(parent.getLockState());
    parent.addChild(std::move(object), false);
    parent.holdingScene()->flagChanged();
}

IdMap Layout::followedIds(const IdMap& copiedIds) const {
    IdMap followed;
    for (auto entry = copiedIds.begin(); entry != copiedIds.end(); ++entry) {
        if (!findObject(entry.key()) || findObject(entry.value()))
            followed.insert(entry.key(), entry.value());
    }
    return followed;
}

bool Layout::repointBeforeEdit(Scene& scene, const IdMap& copiedIds) {
    m_states.keepAllValues(scene);
    if (!updateNearLinks(scene, followedIds(copiedIds)))
        return false;
    scene.flagChanged();
    return true;
}

void Layout::changeWithEdit(SceneObject& object, const std::function<void()>& change) {
    m_states.keepValues(object);
    change();
    object.holdingScene()->flagChanged();
    m_states.settle(context().document().editStates().current());
}

void Layout::switchSync(SceneObject& object, const QString& value) {
    m_states.keepAllValues(object);
    object.setPropertyValueSilently(kSyncProperty, value);
    object.holdingScene()->flagChanged();
    m_states.settle(context().document().editStates().current());
}

void Layout::restoreState() {
    const ProjectDocument& document = context().document();
    // The current one is what the edits change.
    if (document.currentLayout() == this)
        return;
    m_states.restore(document.editStates(), *this);
    m_states.settle(document.editStates().current());
}

bool Layout::returnsWithUndo() const {
    return context().isReplaying() && m_states.knows(context().document().editStates());
}

void Layout::takeOutScene(Scene& scene, TakenOutObjects& takenOut) {
    std::unique_ptr<Scene> taken = removeScene(scene);
    for (Screen* screen : QList<Screen*>(scene.getParentScreens()))
        taken = screen->removeScene(scene);
    takenOut.add(std::move(taken));
}

void Layout::syncScreen(const Screen& source) {
    for (Scene* scene : showScenesOf(source)) {
        TakenOutObjects takenOut;
        Scene& original = *source.layout().getSceneById(scene->id());
        ObjectSync({&original}, {scene}, *this, m_newLayout, takenOut, m_states).syncWith(*scene, original);
    }
    m_states.settle(context().document().editStates().current());
}

QList<Scene*> Layout::showScenesOf(const Screen& source) {
    CopyIds sameIds{.keepIds = true};
    Screen* screen = getScreenById(source.id());
    if (const auto former = m_formerScreens.extract(source.id()); former && !screen) {
        screen = &addScreen(std::move(former.mapped()));
    } else if (!screen) {
        screen = source.createCopy(*this, sameIds);
        screen->takeLayoutSize();
    }
    QList<Scene*> scenes;
    QList<Scene*> added;
    for (Scene* sourceScene : source.getScenes()) {
        Scene* scene = getSceneById(sourceScene->id());
        if (!scene) {
            std::unique_ptr<SceneObject> former = m_states.takeObject(sourceScene->birthmark());
            scene = &addScene(former ? std::unique_ptr<Scene>(static_cast<Scene*>(former.release()))
                                     : fitted(sourceScene->cloneScene(sameIds, false), source.layout(), *this));
            added.append(scene);
        }
        scenes.append(scene);
    }
    screen->setScenes(scenes);
    return added;
}

void Layout::renumber(SceneObject& object, int id) {
    if (auto* scene = qobject_cast<Scene*>(&object)) {
        auto entry = m_scenes.extract(scene->id());
        m_removedScenes.insert(scene->id());
        entry.key() = id;
        m_scenes.insert(std::move(entry));
        scene->setFileVersion({});
    }
    object.renumber(id);
    object.holdingScene()->flagChanged();
    forgetStates();
}

void Layout::forgetStates() {
    m_states.restart(context().document().editStates().current());
}

void Layout::dropTakenOut() {
    restoreState();
    forgetStates();
    m_formerScreens.clear();
}

} // namespace tessarine::level
