/*
 * Holds subtrees that were cut from a layout, each under the pointer of its topmost object and
 * with the content position of its former parent. Any object inside is found through its top
 * parent, so `take` can lift out a nested one and leave the rest here.
 */
#include "project/model/items/TakenOutObjects.h"

namespace tessarine::level {

void TakenOutObjects::takeOut(SceneObject& parent, const SceneObject& child) {
    add(parent.removeChild(&child, false), parent.getContentX(), parent.getContentY());
}

void TakenOutObjects::add(std::unique_ptr<SceneObject> object, float parentX, float parentY) {
    // Read before the next line moves the pointer away.
    const SceneObject* key = object.get();
    m_roots[key] = {std::move(object), parentX, parentY};
}

QVector<SceneObject*> TakenOutObjects::objects() const {
    QVector<SceneObject*> objects;
    for (const auto& [object, root] : m_roots)
        root.object->collectObjects(objects);
    return objects;
}

SceneObject::Children TakenOutObjects::takeAll() {
    SceneObject::Children objects;
    for (auto& [object, root] : m_roots)
        objects.push_back(std::move(root.object));
    *this = {};
    return objects;
}

TakenOutObjects::Returned TakenOutObjects::take(const SceneObject& object) {
    const auto root = m_roots.find(object.getTopParent());
    if (root == m_roots.end() || object.kind() != ItemKind::Object)
        return {};
    // The position is read first, because `extract` below ends the entry that `root` points to and
    // `removeChild` cuts the object from its parent.
    Returned returned{nullptr, root->second.parentX + object.getGlobalX(), root->second.parentY + object.getGlobalY()};
    if (SceneObject* parent = object.parentObject())
        returned.object = parent->removeChild(&object, false);
    else
        returned.object = std::move(m_roots.extract(root).mapped().object);
    return returned;
}

} // namespace tessarine::level
