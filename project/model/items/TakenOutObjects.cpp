#include "project/model/items/TakenOutObjects.h"

namespace tessarine::level {

void TakenOutObjects::takeOut(SceneObject& parent, const SceneObject& child) {
    add(parent.removeChild(&child, false), parent.getContentX(), parent.getContentY());
}

void TakenOutObjects::add(std::unique_ptr<SceneObject> object, float parentX, float parentY) {
    QVector<SceneObject*> objects;
    object->collectObjects(objects);
    for (SceneObject* each : std::as_const(objects))
        m_byId[each->id()] = each;
    const SceneObject* key = object.get();
    m_roots[key] = {std::move(object), parentX, parentY};
}

const SceneObject* TakenOutObjects::parentOf(int id) const {
    const auto found = m_byId.find(id);
    return found == m_byId.end() ? nullptr : found->second->parentObject();
}

SceneObject::Children TakenOutObjects::takeAll() {
    SceneObject::Children objects;
    for (auto& [object, root] : m_roots)
        objects.push_back(std::move(root.object));
    *this = {};
    return objects;
}

TakenOutObjects::Returned TakenOutObjects::take(int id) {
    const auto found = m_byId.find(id);
    if (found == m_byId.end() || found->second->kind() != ItemKind::Object)
        return {};
    SceneObject* object = found->second;
    const Root& root = m_roots.at(object->getTopParent());
    Returned returned{nullptr, root.parentX + object->getGlobalX(), root.parentY + object->getGlobalY()};
    if (SceneObject* parent = object->parentObject())
        returned.object = parent->removeChild(object, false);
    else
        returned.object = std::move(m_roots.extract(object).mapped().object);

    QVector<SceneObject*> objects;
    object->collectObjects(objects);
    for (const SceneObject* each : std::as_const(objects)) {
        if (const auto entry = m_byId.find(each->id()); entry != m_byId.end() && entry->second == each)
            m_byId.erase(entry);
    }
    return returned;
}

} // namespace tessarine::level
