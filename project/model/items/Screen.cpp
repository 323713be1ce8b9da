/*
 * Keeps the ordered scenes of a screen and the ids of the screens it preloads. The layout owns the
 * scenes, so the screen holds plain pointers and each scene lists in turn the screens that hold
 * it; code that adds or drops a scene has to change both sides. Edits of the list end in
 * scenesEdited(), which marks the screen and tells the views. The preload lists are brought into
 * line with a scan of the references.
 */
#include "project/model/items/Screen.h"

#include "project/model/Messages.h"
#include "project/model/OwnedLists.h"
#include "project/model/ProjectDocument.h"
#include "project/model/scans/ReferenceScans.h"

namespace tessarine::level {
namespace {

/// The global type that has an icon of its own.
constexpr int kMarkedGlobalType = 3;

} // namespace

Screen::Screen(Layout& layout, int id, const QString& name)
    : PropertyOwner(layout.context(), ItemKind::Screen, id, kScreenType, name), m_layout(layout),
      m_birthmark(layout.context().birthmarkFor(id)) {
    takeLayoutSize();
    setPropertyValueSilently("gl", "0");
}

Screen::~Screen() {
    // The scenes can outlive the screen, and would otherwise keep a dangling pointer to it.
    for (Scene* scene : std::as_const(m_scenes))
        scene->m_screens.removeOne(this);
}

Screen* Screen::createCopy(Layout& layout, CopyIds& ids) const {
    const int copyId = context().createIDOrKeep(id(), ids);
    if (copyId < 0 && !ids.keepIds)
        return nullptr;
    auto copy = std::make_unique<Screen>(layout, copyId, getName());
    copy->copyDataFrom(*this);
    // With kept ids the copy counts as the same screen in another layout; otherwise it keeps the
    // birthmark its constructor obtained for the new id.
    if (ids.keepIds)
        copy->m_birthmark = m_birthmark;
    copy->m_preloadIds = m_preloadIds;
    copy->m_preloadIdsOff = m_preloadIdsOff;
    copy->m_locked = m_locked;
    return &layout.addScreen(std::move(copy));
}

QString Screen::iconName() const {
    QString name = QStringLiteral("screen");
    // A locked screen of global type 3 gives "screen-marked-locked", one of type 0
    // "screen-locked".
    if (getGlobalType() != 0)
        name += getGlobalType() == kMarkedGlobalType ? "-marked" : "-global";
    return m_locked ? name + "-locked" : name;
}

QList<int> Screen::getSceneIds() const {
    QList<int> ids;
    for (const Scene* scene : m_scenes)
        ids.append(scene->id());
    return ids;
}

void Screen::addScene(Scene& scene, int index) {
    if (m_scenes.contains(&scene))
        return;
    m_scenes.insert(insertionPoint(m_scenes, index), &scene);
    scene.m_screens.append(this);
    scenesEdited();
}

Scene& Screen::addScene(std::unique_ptr<Scene> scene, int index) {
    Scene& added = m_layout.addScene(std::move(scene));
    addScene(added, index);
    return added;
}

std::unique_ptr<Scene> Screen::removeScene(Scene& scene) {
    QList<Scene*> others = m_scenes;
    if (!others.removeOne(&scene))
        return nullptr;
    // Going through setScenes() unlinks the scene and resets the current scene if needed, before
    // the layout gives up ownership.
    setScenes(others);
    return m_layout.removeScene(scene);
}

void Screen::moveScene(int from, int to) {
    if (from == to || std::min(from, to) < 0 || std::max(from, to) >= m_scenes.size())
        return;
    m_scenes.move(from, to);
    scenesEdited();
}

void Screen::setScenes(const QList<Scene*>& scenes) {
    if (scenes == m_scenes)
        return;
    // The list is emptied first, so that the check below also drops duplicates: A, null, A, B
    // becomes A, B.
    for (Scene* scene : std::exchange(m_scenes, {}))
        scene->m_screens.removeOne(this);
    for (Scene* scene : scenes) {
        if (scene && !m_scenes.contains(scene)) {
            m_scenes.append(scene);
            scene->m_screens.append(this);
        }
    }
    ProjectDocument& document = context().document();
    // Done before the signals, so that no listener finds a current scene that the current screen
    // has lost.
    if (document.currentScreen() == this && !m_scenes.contains(document.currentScene()))
        document.setCurrentScene(nullptr);
    scenesEdited();
}

void Screen::scenesEdited() {
    setChanged(true);
    emit context().scenesChanged(this);
    emit context().repaintNeeded();
}

void Screen::collectObjects(QVector<SceneObject*>& objects) const {
    for (Scene* scene : m_scenes)
        scene->collectObjects(objects);
}

void Screen::takeLayoutSize() {
    setPropertyValueSilently("w", floatToText(m_layout.width()));
    setPropertyValueSilently("h", floatToText(m_layout.height()));
}

void Screen::setPackId(int packId) {
    setPropertyValueSilently("packId", QString::number(packId));
}

void Screen::setPreloadIdsOff(QList<int> ids) {
    ids.removeOne(id());
    m_preloadIdsOff = ids;
}

const QList<int>& Screen::updatePreloadIds() {
    return updatePreloadIds(resIdsOf(*this).screens.list());
}

const QList<int>& Screen::updatePreloadIds(const QList<int>& referencedScreens) {
    const auto isStale = [&](int screenId) { return screenId == id() || !referencedScreens.contains(screenId); };
    // Must run before the erasing below: it remembers which screens were preloaded, so that the
    // choice returns with the reference.
    std::ranges::copy_if(m_preloadIds, std::back_inserter(m_formerPreloadIds), isStale);
    for (QList<int>* list : {&m_preloadIds, &m_preloadIdsOff})
        list->erase(std::remove_if(list->begin(), list->end(), isStale), list->end());
    for (int screenId : referencedScreens) {
        // A new reference starts switched off unless it was preloaded before. With preloaded 2 and
        // 3 and references 3 and 5, 2 is remembered and 5 goes to the off list; once 2 is
        // referenced again, it is preloaded again.
        if (screenId != id() && !m_preloadIds.contains(screenId) && !m_preloadIdsOff.contains(screenId))
            (m_formerPreloadIds.removeAll(screenId) > 0 ? m_preloadIds : m_preloadIdsOff).append(screenId);
    }
    return m_preloadIds;
}

TextureArea Screen::getTextureArea() const {
    const ResIds ids = resIdsOf(*this, {.excludeChrImages = true});

    TextureArea area;
    QList<int> missing;
    for (int imageId : ids.images) {
        const std::optional<QList<QSize>> sizes = context().resources().textureSizes(imageId);
        if (!sizes && imageId != kNoId)
            missing << imageId;
        for (const QSize& size : sizes.value_or(QList<QSize>())) {
            // Widened before multiplying, as the product could overflow an int. A 100 x 60 texture
            // adds 6000 here and 128 x 64 = 8192 below.
            area.pixels += qint64{size.width()} * size.height();
            area.pow2Pixels += qint64{nextPowerOfTwo(size.width())} * nextPowerOfTwo(size.height());
        }
    }
    showMissingImages(context().prompts(), missing);
    return area;
}

} // namespace tessarine::level
