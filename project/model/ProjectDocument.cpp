#include "project/model/ProjectDocument.h"

#include "project/model/OwnedLists.h"
#include "project/model/items/RepeatedIds.h"

namespace tessarine::level {
namespace {

QVector<SceneObject*> withId(int id, QVector<SceneObject*> objects) {
    objects.erase(std::remove_if(objects.begin(), objects.end(), [id](auto* each) { return each->id() != id; }),
                  objects.end());
    return objects;
}

QVector<SceneObject*> withId(int id, const Scene* scene) {
    QVector<SceneObject*> objects;
    if (scene)
        scene->collectChildren(objects, false);
    return withId(id, objects);
}

/// Gives the same object in another scene the children that only this one has.
void passOnChildren(SceneObject& object, SceneObject& copy) {
    for (int index = 0; index < object.childCount();) {
        SceneObject& child = *object.child(index);
        if (SceneObject* childCopy = copy.holdingScene()->findTwin(child)) {
            passOnChildren(child, *childCopy);
            ++index;
        } else {
            copy.addChild(object.removeChild(&child, false), false);
        }
    }
}

} // namespace

ProjectDocument::ProjectDocument(const ObjectTypeSets& sets, Prompts& prompts) : m_context(*this, sets, prompts) {}

ProjectDocument::~ProjectDocument() = default;

Layout* ProjectDocument::layoutAt(int index) const {
    return ownedAt(m_layouts, index);
}

Layout* ProjectDocument::layoutByName(const QString& name) const {
    const auto found = std::ranges::find(m_layouts, name, &Layout::getName);
    return found == m_layouts.end() ? nullptr : found->get();
}

int ProjectDocument::layoutIndex(const Layout* layout) const {
    return indexOfOwned(m_layouts, layout);
}

Layout& ProjectDocument::addLayout(std::unique_ptr<Layout> layout) {
    m_deletedLayoutNames.removeAll(layout->getName());
    Layout& added = *m_layouts.emplace_back(std::move(layout));
    emit layoutsChanged();
    if (!m_currentLayout)
        setCurrentLayout(&added);
    return added;
}

std::unique_ptr<Layout> ProjectDocument::deleteLayout(const Layout* layout) {
    const int index = layoutIndex(layout);
    if (index < 0)
        return nullptr;
    if (layout == m_currentLayout) {
        if (Layout* next = layoutAt(index == 0 ? 1 : 0))
            changeLayout(*next);
        else
            setCurrentLayout(nullptr);
    }
    m_deletedLayoutNames.append(layout->getName());
    std::unique_ptr<Layout> taken = takeOwned(m_layouts, index);
    setModified();
    emit layoutsChanged();
    return taken;
}

QList<Screen*> ProjectDocument::screensInTreeOrder(const Layout& layout) const {
    QList<Screen*> screens;
    QSet<int> listed;
    for (int id : m_folderTree.getScreenIDs() + layout.getScreenIds()) {
        if (Screen* screen = layout.getScreenById(id); screen && !listed.contains(id)) {
            listed.insert(id);
            screens.append(screen);
        }
    }
    return screens;
}

void ProjectDocument::setCurrentLayout(Layout* layout) {
    if (layout == m_currentLayout)
        return;
    setCurrentScreen(nullptr);
    for (const auto& each : m_layouts)
        each->dropTakenOut();
    m_currentLayout = layout;
    m_aligned = false;
    emit currentLayoutChanged();
}

void ProjectDocument::changeLayout(Layout& layout) {
    // All of them, since what an undo has given back here would otherwise be lost to the rest.
    syncLayouts();
    setCurrentLayout(&layout);
}

void ProjectDocument::syncLayouts() {
    if (!m_currentLayout)
        return;
    for (const auto& layout : m_layouts)
        layout->syncWithLayout(*m_currentLayout);
}

QList<Scene*> ProjectDocument::followImages() {
    QList<Scene*> changed;
    for (const auto& layout : m_layouts) {
        for (SceneObject* object : layout->allObjects()) {
            if (object->followImage() && (changed.isEmpty() || changed.last() != object->holdingScene()))
                changed << object->holdingScene();
        }
    }
    if (!changed.isEmpty())
        emit m_context.repaintNeeded();
    return changed;
}

ProjectDocument::SyncEnd::SyncEnd(const SceneObject& object) : m_document(object.context().document()) {
    const Scene* home = object.holdingScene();
    if (++m_document.m_syncEnds == 1 && home && !m_document.m_aligned)
        m_document.alignLayouts(*home);
}

ProjectDocument::SyncEnd::~SyncEnd() {
    m_document.m_aligned = --m_document.m_syncEnds == 0;
}

void ProjectDocument::alignLayouts(const Scene& home) {
    if (!m_currentLayout || m_currentLayout->getSceneById(home.id()) != &home)
        return;
    if (!home.fileVersion().exists())
        return syncLayouts();
    // In a shared project another scene may be another user's.
    for (const auto& layout : m_layouts)
        layout->followScene(home, *m_currentLayout);
}

void ProjectDocument::propagateSync(const SceneObject& object, const QString& value) {
    const Scene* home = object.holdingScene();
    if (!home)
        return;
    for (const auto& layout : m_layouts) {
        Scene* scene = layout->getSceneById(home->id());
        if (scene == home || layout->returnsWithUndo())
            continue;
        layout->restoreState();
        SceneObject* copy = scene ? scene->findTwin(object) : nullptr;
        // The object may have moved since the layouts were last synchronised. In a shared project, where each scene has
        // a file of its own, that is done at once, and another scene may be another user's.
        if (!copy && !home->fileVersion().exists())
            copy = layout->findTwin(object);
        if (copy)
            layout->switchSync(*copy, value);
    }
}

void ProjectDocument::moveTwins(const SceneObject& object, const Scene& formerScene) {
    const SceneObject& parent = *object.parentObject();
    for (const auto& layout : m_layouts) {
        layout->restoreState();
        Scene* from = layout->getSceneById(formerScene.id());
        Scene* to = layout->getSceneById(parent.holdingScene()->id());
        SceneObject* twin = to && from && from != &formerScene ? from->findTwin(object) : nullptr;
        SceneObject* twinParent = twin && twin->isSync() ? to->findTwin(parent) : nullptr;
        if (!twinParent)
            continue;
        twinParent->addChild(twin->parentObject()->removeChild(twin, false), false);
        // No undo leads back behind this.
        layout->forgetStates();
    }
}

bool ProjectDocument::finishMove(int objectId, int formerSceneId, int newSceneId) {
    const SceneObject* arrived = nullptr;
    const Scene* left = nullptr;
    for (const auto& layout : m_layouts) {
        layout->restoreState();
        Scene* from = layout->getSceneById(formerSceneId);
        const bool isLeft = !withId(objectId, from).isEmpty();
        for (SceneObject* object : withId(objectId, layout->getSceneById(newSceneId))) {
            SceneObject* remainder = from ? from->findTwin(*object) : nullptr;
            if (!from || (isLeft && !remainder))
                continue;
            if (remainder) {
                passOnChildren(*remainder, *object);
                remainder->parentObject()->removeChild(remainder, false);
                layout->forgetStates();
            }
            if (!arrived) {
                arrived = object;
                left = from;
            }
        }
    }
    if (arrived)
        moveTwins(*arrived, *left);
    return arrived != nullptr;
}

void ProjectDocument::restartEditStates() {
    for (const auto& layout : m_layouts)
        layout->restoreState();
    m_editStates = {};
    for (const auto& layout : m_layouts)
        layout->forgetStates();
}

void ProjectDocument::setCurrentScreen(Screen* screen) {
    setCurrentScene(nullptr);
    if (screen == m_currentScreen)
        return;
    m_currentScreen = screen;
    emit currentScreenChanged();
}

void ProjectDocument::setCurrentScene(Scene* scene) {
    m_currentScene = scene;
}

void ProjectDocument::setModified() {
    m_aligned = false;
    setModifiedFlag(true);
}

void ProjectDocument::resetModified() {
    for (const auto& layout : m_layouts)
        layout->clearModified();
    for (ProjectFolder* folder : m_folderTree.folders())
        folder->setChanged(false);
    setModifiedFlag(false);
}

void ProjectDocument::setModifiedFlag(bool modified) {
    if (modified == m_modified)
        return;
    m_modified = modified;
    emit modifiedChanged(modified);
}

void ProjectDocument::replaceContent(Layouts layouts, FolderTree folderTree, int currentLayoutIndex, int nextId) {
    emit aboutToUnload();
    setCurrentLayout(nullptr);
    // The old items live until the listeners have let go of them.
    m_layouts.swap(layouts);
    std::swap(m_folderTree, folderTree);
    m_deletedLayoutNames.clear();
    m_nextId = nextId;
    m_context.startRun();
    resetModified();
    emit layoutsChanged();
    Layout* current = layoutAt(currentLayoutIndex);
    setCurrentLayout(current ? current : layoutAt(0));
}

void ProjectDocument::unloadProject() {
    replaceContent({}, {}, -1, 0);
}

} // namespace tessarine::level
