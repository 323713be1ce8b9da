#include "project/model/items/LayoutStates.h"

#include "project/model/items/Layout.h"

#include <algorithm>

namespace tessarine::level {
namespace {

std::vector<int> childIds(const SceneObject& parent) {
    std::vector<int> ids;
    for (const auto& child : parent.childObjects())
        ids.push_back(child->id());
    return ids;
}

void flagSceneOf(const SceneObject& object) {
    if (Scene* scene = object.holdingScene())
        scene->flagChanged();
}

} // namespace

void LayoutStates::restart(int projectState) {
    *this = {};
    m_timesByState = {{projectState, m_time}};
}

void LayoutStates::keepChildren(const SceneObject& parent) {
    keepChildren(parent.id(), childIds(parent));
}

void LayoutStates::keepChildren(int parentId, std::vector<int> childIds) {
    m_children[parentId].try_emplace(m_time, std::move(childIds));
    m_hasChanged = true;
}

void LayoutStates::keepValues(const SceneObject& object) {
    m_hasChanged = true;
    std::shared_ptr<const SceneObject>& values = m_values[object.id()][m_time];
    CopyIds sameId{.keepIds = true};
    if (!values)
        values = object.clone(sameId);
}

void LayoutStates::keepAllValues(const SceneObject& object) {
    keepValues(object);
    for (const auto& child : object.childObjects())
        keepAllValues(*child);
}

void LayoutStates::keepObjects(TakenOutObjects objects) {
    for (auto& object : objects.takeAll())
        keepApart(std::move(object));
}

void LayoutStates::keepApart(std::unique_ptr<SceneObject> object) {
    if (object->childCount() > 0)
        keepChildren(*object);
    for (auto& child : object->exchangeChildren({}))
        keepApart(std::move(child));
    m_formerObjects[object->id()] = std::move(object);
}

std::unique_ptr<SceneObject> LayoutStates::takeObject(int id) {
    auto found = m_formerObjects.extract(id);
    return found ? std::move(found.mapped()) : nullptr;
}

void LayoutStates::settle(int projectState) {
    m_time += std::exchange(m_hasChanged, false) ? 1 : 0;
    m_timesByState[projectState] = m_time;
}

int LayoutStates::timeOf(const EditStates& project) const {
    for (int state = project.current(); state != EditStates::kNone; state = project.before(state)) {
        if (const auto known = m_timesByState.find(state); known != m_timesByState.end())
            return known->second;
    }
    return -1;
}

void LayoutStates::restore(const EditStates& project, Layout& layout) {
    const int time = timeOf(project);
    if (time < 0 || time == m_time)
        return;

    std::unordered_map<int, SceneObject*> objects;
    for (SceneObject* object : layout.allObjects()) {
        // Only a damaged project has an id twice.
        if (!objects.try_emplace(object->id(), object).second)
            return;
    }
    // A colleague may have brought an object back.
    std::erase_if(m_formerObjects, [&](const auto& entry) { return objects.contains(entry.first); });
    for (const auto& [id, object] : m_formerObjects)
        objects[id] = object.get();

    std::vector<std::pair<SceneObject*, std::vector<int>>> families;
    for (const auto& [id, log] : m_children) {
        const auto parent = objects.find(id);
        const auto kept = log.lower_bound(time);
        if (parent != objects.end() && kept != log.end() && kept->second != childIds(*parent->second))
            families.emplace_back(parent->second, kept->second);
    }
    for (const auto& [parent, ids] : families) {
        flagSceneOf(*parent);
        keepChildren(*parent);
    }
    for (const auto& [parent, ids] : families) {
        for (auto& child : parent->exchangeChildren({})) {
            const int id = child->id();
            m_formerObjects[id] = std::move(child);
        }
    }
    for (const auto& [parent, ids] : families) {
        SceneObject::Children children;
        for (const int id : ids) {
            if (auto child = takeObject(id))
                children.push_back(std::move(child));
        }
        parent->exchangeChildren(std::move(children));
    }
    // What has left a scene that is no longer there must be found.
    for (const auto& [parent, ids] : families) {
        if (parent->kind() == ItemKind::Scene && m_formerObjects.contains(parent->id()))
            layout.addScene(std::unique_ptr<Scene>(static_cast<Scene*>(takeObject(parent->id()).release())));
    }

    // What came in one piece, as a copy does, goes so too. It would bring its children back twice.
    std::vector<int> whole;
    for (const auto& [id, object] : m_formerObjects) {
        if (object->childCount() > 0)
            whole.push_back(id);
    }
    for (const int id : whole)
        keepApart(takeObject(id));

    for (const auto& [id, log] : m_values) {
        const auto object = objects.find(id);
        const auto kept = log.lower_bound(time);
        if (object == objects.end() || kept == log.end())
            continue;
        const std::shared_ptr<const SceneObject> values = kept->second;
        keepValues(*object->second);
        if (object->second->copyContentFrom(*values))
            flagSceneOf(*object->second);
        object->second->copyFlagsFrom(*values);
        // Its picture may have been changed since.
        object->second->followImage();
    }
}

} // namespace tessarine::level
