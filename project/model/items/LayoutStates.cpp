/*
 * Logs child lists and values by birthmark under a time that settle() moves on, and notes which
 * time each project state belongs to. The keep methods must run before a change and settle() after
 * it, so an entry at a time holds what was true until then. restore() finds the wanted time,
 * rebuilds the families from present and former objects, and puts the values back last. It logs
 * what it replaces, so a redo takes the same path.
 */
#include "project/model/items/LayoutStates.h"

#include "project/model/items/Layout.h"

#include <algorithm>

namespace tessarine::level {
namespace {

void flagSceneOf(const SceneObject& object) {
    if (Scene* scene = object.holdingScene())
        scene->flagChanged();
}

} // namespace

void LayoutStates::restart(int projectState) {
    *this = {};
    // The reset has put the time back to 0, so states known before no longer count.
    m_timesByState = {{projectState, m_time}};
}

void LayoutStates::keepChildren(const SceneObject& parent) {
    keepChildren(parent.birthmark(), parent.childBirthmarks());
}

void LayoutStates::keepChildren(quint64 parent, std::vector<quint64> children) {
    // The first list kept at a time wins, since a later call in the same step would log one that
    // is already half changed.
    m_children[parent].try_emplace(m_time, std::move(children));
    m_hasChanged = true;
}

void LayoutStates::keepValues(const SceneObject& object) {
    m_hasChanged = true;
    std::shared_ptr<const SceneObject>& values = m_values[object.birthmark()][m_time];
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
    // The list must be logged while the children are still there, or nothing would tell where they
    // belong.
    if (object->childCount() > 0)
        keepChildren(*object);
    for (auto& child : object->exchangeChildren({}))
        keepApart(std::move(child));
    m_formerObjects[object->birthmark()] = std::move(object);
}

std::unique_ptr<SceneObject> LayoutStates::takeObject(quint64 birthmark) {
    auto found = m_formerObjects.extract(birthmark);
    return found ? std::move(found.mapped()) : nullptr;
}

void LayoutStates::settle(int projectState) {
    // Steps that logged nothing share a time. After a change at time 0, state B gets 1; undoing to
    // A replaces things at time 1 and gives A time 2, and a redo to B then finds the entry kept at
    // 1.
    m_time += std::exchange(m_hasChanged, false) ? 1 : 0;
    m_timesByState[projectState] = m_time;
}

int LayoutStates::timeOf(const EditStates& project) const {
    // A state that was never settled counts as its nearest known predecessor.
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

    std::unordered_map<quint64, SceneObject*> objects;
    // This comes before any change, so giving up on a duplicate leaves the layout untouched.
    for (SceneObject* object : layout.allObjects()) {
        // One that has moved lies in two scenes until all files tell of it.
        if (!objects.try_emplace(object->birthmark(), object).second)
            return;
    }
    // A colleague may have brought an object back.
    std::erase_if(m_formerObjects, [&](const auto& entry) { return objects.contains(entry.first); });
    for (const auto& [birthmark, object] : m_formerObjects)
        objects[birthmark] = object.get();

    std::vector<std::pair<SceneObject*, std::vector<quint64>>> families;
    for (const auto& [birthmark, log] : m_children) {
        const auto parent = objects.find(birthmark);
        // The first entry at or after the wanted time holds the value from then: with entries at 2
        // and 5, time 3 takes the one at 5. No such entry means nothing has changed since.
        const auto kept = log.lower_bound(time);
        if (parent != objects.end() && kept != log.end() && kept->second != parent->second->childBirthmarks())
            families.emplace_back(parent->second, kept->second);
    }
    for (const auto& [parent, birthmarks] : families) {
        flagSceneOf(*parent);
        keepChildren(*parent);
    }
    // All families are emptied before one is filled, because a child may go from one parent to
    // another. The pointers stay valid, as only ownership moves.
    for (const auto& [parent, birthmarks] : families) {
        for (auto& child : parent->exchangeChildren({})) {
            const quint64 birthmark = child->birthmark();
            m_formerObjects[birthmark] = std::move(child);
        }
    }
    for (const auto& [parent, birthmarks] : families) {
        SceneObject::Children children;
        for (const quint64 birthmark : birthmarks) {
            if (auto child = takeObject(birthmark))
                children.push_back(std::move(child));
        }
        parent->exchangeChildren(std::move(children));
    }
    // What has left a scene that is no longer there must be found.
    for (const auto& [parent, birthmarks] : families) {
        if (parent->kind() == ItemKind::Scene && m_formerObjects.contains(parent->birthmark()))
            layout.addScene(std::unique_ptr<Scene>(static_cast<Scene*>(takeObject(parent->birthmark()).release())));
    }

    // What came in one piece, as a copy does, goes so too. It would bring its children back twice.
    std::vector<quint64> whole;
    // Collected first, because keepApart() inserts into the map that is being walked.
    for (const auto& [birthmark, object] : m_formerObjects) {
        if (object->childCount() > 0)
            whole.push_back(birthmark);
    }
    for (const quint64 birthmark : whole)
        keepApart(takeObject(birthmark));

    for (const auto& [birthmark, log] : m_values) {
        const auto object = objects.find(birthmark);
        const auto kept = log.lower_bound(time);
        if (object == objects.end() || kept == log.end())
            continue;
        const std::shared_ptr<const SceneObject> values = kept->second;
        // Logs the present values for a redo before they are overwritten.
        keepValues(*object->second);
        if (object->second->copyContentFrom(*values))
            flagSceneOf(*object->second);
        object->second->copyFlagsFrom(*values);
        // Its picture may have been changed since.
        object->second->followImage();
    }
}

} // namespace tessarine::level
