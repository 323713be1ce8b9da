/*
 * Sets up, copies and resizes the root of an object tree, keeping its pivot in the middle of its
 * size and passing its changed flag on to the screens that show it.
 */
#include "project/model/items/Scene.h"

#include "project/model/ValueCodec.h"
#include "project/model/items/Screen.h"

#include <algorithm>

namespace tessarine::level {
namespace {

constexpr float kFirstSize = 100;

int middleOf(float size) {
    return truncateToInt(size / 2);
}

} // namespace

Scene::Scene(ModelContext& context, int id, const QString& name)
    : SceneObject(context, ItemKind::Scene, id, kSceneType, name) {
    for (const char* size : {"w", "h"})
        setPropertyValueSilently(size, floatToText(kFirstSize));
    for (const char* position : {"x", "y"})
        setPropertyValueSilently(position, floatToText(kFirstSize / 2));
    // The silent setters above do not go through `setW` and `setH`, so the pivot has to follow
    // here. With position and pivot both at 50, the top left corner lies at 0.
    centrePivot();
}

std::unique_ptr<SceneObject> Scene::createAlike(int id) const {
    return std::make_unique<Scene>(context(), id, getName());
}

std::unique_ptr<Scene> Scene::cloneScene(CopyIds& ids, bool withObjects) const {
    // The cast holds because `createAlike` makes a `Scene` here; a null copy passes through as
    // null.
    return std::unique_ptr<Scene>(static_cast<Scene*>((withObjects ? cloneTree(ids) : clone(ids)).release()));
}

bool Scene::isLockedForEditing() const {
    return isLocked() || std::ranges::any_of(m_screens, &Screen::isLocked);
}

QString Scene::iconName() const {
    return QStringLiteral("scene") + (isShared() ? "-shared" : "") + (isLocked() ? "-locked" : "");
}

void Scene::flagChanged() {
    setChanged(true);
    for (Screen* screen : std::as_const(m_screens))
        screen->setChanged(true);
}

void Scene::setW(float w) {
    // Half the size is cut to a whole number: a width of 101 gives 50.
    setPivotX(middleOf(w));
    SceneObject::setW(w);
}

void Scene::setH(float h) {
    setPivotY(middleOf(h));
    SceneObject::setH(h);
}

void Scene::centrePivot() {
    setPivotX(middleOf(getW()));
    setPivotY(middleOf(getH()));
}

void Scene::editProperty(int index, const QString& value) {
    // What an object derives from its values, a scene does not have.
    PropertyOwner::editProperty(index, value);
}

} // namespace tessarine::level
