#include "project/model/items/ObjectSync.h"

#include "project/model/ModelEdit.h"
#include "project/model/ValueCodec.h"
#include "project/model/items/Scene.h"

#include <algorithm>
#include <map>

namespace tessarine::level {
namespace {

using Children = SceneObject::Children;

/// A child of the target, with the position of its counterpart among the source's children that take part.
struct Slot {
    std::unique_ptr<SceneObject> object;
    int sourcePosition = -1;
};

/// Unsynchronised children keep their places. A synchronised one pulls in those that precede it in the source.
Children inSourceOrder(std::vector<Slot> places) {
    Children bySource(places.size());
    for (Slot& place : places) {
        if (place.sourcePosition >= 0)
            bySource[place.sourcePosition] = std::move(place.object);
    }
    Children ordered;
    int next = 0;
    for (Slot& place : places) {
        if (place.object)
            ordered.push_back(std::move(place.object));
        while (next <= place.sourcePosition)
            ordered.push_back(std::move(bySource[next++]));
    }
    return ordered;
}

Children inOwnOrder(std::vector<Slot> places) {
    Children ordered;
    for (Slot& place : places)
        ordered.push_back(std::move(place.object));
    return ordered;
}

std::vector<int> childIds(const SceneObject& object) {
    std::vector<int> ids;
    for (const auto& child : object.childObjects())
        ids.push_back(child->id());
    return ids;
}

/// The one of those with the object's id that stands for it. What was made in two clones of a project may share an id.
template <typename Iterator, typename RankOf>
Iterator likest(Iterator first, Iterator end, const RankOf& rankOf) {
    if (first == end || std::next(first) == end)
        return first;
    return std::max_element(first, end,
                            [&](const auto& one, const auto& other) { return rankOf(one) < rankOf(other); });
}

bool hasSameTree(const SceneObject& left, const SceneObject& right) {
    return std::ranges::equal(left.childObjects(), right.childObjects(), [](const auto& one, const auto& other) {
        return one->id() == other->id() && one->isSync() == other->isSync() && hasSameTree(*one, *other);
    });
}

} // namespace

void ObjectSync::addPlaces(const SceneObject& parent, bool takesPart) {
    for (const auto& child : parent.childObjects()) {
        const Place place{child.get(), takesPart && (m_full || child->isSync())};
        m_places.emplace(child->id(), place);
        addPlaces(*child, place.takesPart);
    }
}

std::pair<ObjectSync::PlaceOf, ObjectSync::PlaceOf> ObjectSync::placesOf(int id) {
    if (m_places.empty()) {
        for (const Scene* scene : std::as_const(m_source))
            addPlaces(*scene, true);
    }
    return m_places.equal_range(id);
}

const ObjectSync::Place* ObjectSync::placeOf(const SceneObject& object, int parentId) {
    const auto [first, end] = placesOf(object.id());
    const auto found = likest(first, end, [&](const auto& entry) {
        const SceneObject& original = *entry.second.object;
        return std::pair(original.parentObject()->id() == parentId, original.likenessTo(object));
    });
    return found == end ? nullptr : &found->second;
}

bool ObjectSync::takeOutMoved(Scene& target, const Scene& source) {
    // As a rule nothing has moved.
    return !hasSameTree(target, source) && takeOutMovedBelow(target, true);
}

/// Of children that share an id, those that the source has deleted.
QSet<const SceneObject*> ObjectSync::deletedNamesakes(const SceneObject& target) {
    std::vector<int> ids = childIds(target);
    std::ranges::sort(ids);
    QSet<const SceneObject*> deleted;
    for (auto id = std::ranges::adjacent_find(ids); id != ids.end(); id = std::adjacent_find(id, ids.end())) {
        std::vector<const SceneObject*> children;
        for (const auto& child : target.childObjects()) {
            if (child->id() == *id)
                children.push_back(child.get());
        }
        id = std::upper_bound(id, ids.end(), *id);
        bool hasAny = false;
        const auto [first, end] = placesOf(children.front()->id());
        for (auto place = first; place != end; ++place) {
            const SceneObject& original = *place->second.object;
            if (original.parentObject()->id() != target.id() || children.empty())
                continue;
            hasAny = true;
            children.erase(likest(children.begin(), children.end(),
                                  [&](const SceneObject* child) { return child->likenessTo(original); }));
        }
        for (const SceneObject* child : children) {
            if (hasAny)
                deleted << child;
        }
    }
    return deleted;
}

bool ObjectSync::takeOutMovedBelow(SceneObject& target, bool takesPart) {
    bool changed = false;
    const QSet<const SceneObject*> deleted = deletedNamesakes(target);
    for (int index = target.childCount() - 1; index >= 0; --index) {
        SceneObject& child = *target.child(index);
        const bool isSynchronised = takesPart && (m_full || child.isSync());
        const Place* place = placeOf(child, target.id());
        const bool stays = place && place->object->parentObject()->id() == target.id();
        const bool isDeleted = isSynchronised && deleted.contains(&child);
        if (isDeleted || (!stays && (place ? place->takesPart : isSynchronised))) {
            m_states.keepChildren(target);
            m_states.keepAllValues(child);
            m_takenOut.takeOut(target, child);
            changed = true;
            continue;
        }
        // The switching off of "sync" may have missed this copy.
        if (place && isSynchronised && !place->object->isSync()) {
            switchSync(child, place->object->value(kSyncProperty));
            changed = true;
        }
        changed |= takeOutMovedBelow(child, stays && place->takesPart);
    }
    return changed;
}

bool ObjectSync::syncWith(SceneObject& target, const SceneObject& source) {
    const bool takesContent = target.kind() != ItemKind::Scene && (m_full || target.isSync());
    const bool contentChanged = takesContent && target.copyContentFrom(source);
    const bool hasChildren = target.childCount() > 0 || source.childCount() > 0;
    return (hasChildren && syncChildren(target, source)) || contentChanged;
}

bool ObjectSync::isLocalElsewhere(int id) {
    if (m_full || m_takenOut.contains(id))
        return false;
    if (!m_localIds) {
        m_localIds.emplace();
        for (const SceneObject* object : m_target.allObjects()) {
            if (object->isLocal())
                m_localIds->insert(object->id());
        }
    }
    return m_localIds->contains(id);
}

bool ObjectSync::syncChildren(SceneObject& target, const SceneObject& source) {
    std::vector<int> idsBefore = childIds(target);
    std::vector<Slot> places;
    // Children that share an id and look alike are matched in their order, so that none changes places.
    std::multimap<int, std::size_t> unmatched;
    for (auto& child : target.exchangeChildren({})) {
        unmatched.emplace(child->id(), places.size());
        places.push_back({std::move(child)});
    }

    std::vector<std::pair<SceneObject*, const SceneObject*>> twins;
    for (const auto& sourceChild : source.childObjects()) {
        if (!m_full && !sourceChild->isSync())
            continue;
        const auto [first, end] = unmatched.equal_range(sourceChild->id());
        const auto likestTwin = likest(
            first, end, [&](const auto& entry) { return places[entry.second].object->likenessTo(*sourceChild); });
        const auto match = likestTwin == end ? decltype(unmatched)::node_type() : unmatched.extract(likestTwin);
        if (!match && isLocalElsewhere(sourceChild->id()))
            continue;
        Slot& place = match ? places[match.mapped()] : places.emplace_back(Slot{takeBackOrCopy(*sourceChild)});
        place.sourcePosition = static_cast<int>(twins.size());
        twins.emplace_back(place.object.get(), sourceChild.get());
    }

    target.exchangeChildren(m_full ? inOwnOrder(std::move(places)) : inSourceOrder(std::move(places)));
    bool changed = childIds(target) != idsBefore;
    if (changed)
        m_states.keepChildren(target.id(), std::move(idsBefore));
    for (const auto& [child, sourceChild] : twins)
        changed |= syncWith(*child, *sourceChild);
    return changed;
}

void ObjectSync::adoptSwitches(SceneObject& returned) {
    QVector<SceneObject*> objects;
    returned.collectObjects(objects);
    for (SceneObject* object : std::as_const(objects)) {
        const SceneObject* parent = object->parentObject();
        if (const Place* place = placeOf(*object, parent ? parent->id() : kNoId))
            switchSync(*object, place->object->value(kSyncProperty));
    }
}

void ObjectSync::switchSync(SceneObject& object, const QString& value) {
    if (object.value(kSyncProperty) == value)
        return;
    m_states.keepAllValues(object);
    object.setPropertyValueSilently(kSyncProperty, value);
}

TakenOutObjects::Returned ObjectSync::takeBack(int id) {
    if (const SceneObject* parent = m_takenOut.parentOf(id))
        m_states.keepChildren(*parent);
    TakenOutObjects::Returned returned = m_takenOut.take(id);
    if (returned.object)
        m_states.keepAllValues(*returned.object);
    return returned;
}

std::unique_ptr<SceneObject> ObjectSync::takeBackOrCopy(const SceneObject& source) {
    if (std::unique_ptr<SceneObject> object = takeBack(source.id()).object) {
        adoptSwitches(*object);
        takeOutMovedBelow(*object, true);
        return object;
    }
    if (std::unique_ptr<SceneObject> former = m_states.takeObject(source.id())) {
        m_states.keepValues(*former);
        former->copyContentFrom(source);
        former->copyFlagsFrom(source);
        return former;
    }
    CopyIds sameIds{.keepIds = true};
    return source.clone(sameIds);
}

QList<Scene*> ObjectSync::returnDisplaced(const QList<Scene*>& target, const QList<Scene*>& source) {
    QList<Scene*> changed;
    QVector<SceneObject*> displaced;
    if (!m_takenOut.isEmpty()) {
        for (Scene* scene : source)
            scene->collectObjects(displaced);
        displaced.erase(std::remove_if(displaced.begin(), displaced.end(),
                                       [&](const SceneObject* object) { return !m_takenOut.contains(object->id()); }),
                        displaced.end());
    }
    if (displaced.isEmpty())
        return changed;

    std::unordered_map<int, SceneObject*> parents;
    const auto addParents = [&](SceneObject& root) {
        QVector<SceneObject*> objects;
        root.collectObjects(objects);
        for (SceneObject* object : std::as_const(objects))
            parents[object->id()] = object;
    };
    for (Scene* scene : target)
        addParents(*scene);

    // Each comes before its children.
    for (const SceneObject* original : std::as_const(displaced)) {
        const SceneObject* nearest = original->parentObject();
        if (!nearest || parents.contains(original->id()))
            continue;
        const bool hasParent = parents.contains(nearest->id());
        if (!hasParent && (m_full || !original->isLocal()))
            continue;
        while (nearest && !parents.contains(nearest->id()))
            nearest = nearest->parentObject();
        SceneObject& parent = nearest ? *parents[nearest->id()] : *target.first();
        auto [object, globalX, globalY] = takeBack(original->id());
        if (!object)
            continue;
        adoptSwitches(*object);
        switchSync(*object, hasParent ? original->value(kSyncProperty) : "0");
        const TextPosition former{object->value("x"), object->value("y")};
        object->setPropertyValueSilently("x", floatToText(globalX - parent.getContentX()));
        object->setPropertyValueSilently("y", floatToText(globalY - parent.getContentY()));
        object->bringLooseChildren(former);
        takeOutMovedBelow(*object, false);
        m_states.keepChildren(parent);
        SceneObject& returned = parent.addChild(std::move(object), false);
        addParents(returned);
        changed << returned.holdingScene();
    }
    return changed;
}

} // namespace tessarine::level
