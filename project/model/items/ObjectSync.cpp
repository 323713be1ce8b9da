/*
 * Brings the scenes of one layout into line with those of another, in three passes that share one
 * table of which object is the copy of which. The first pass takes out copies whose original is
 * gone or lies elsewhere. The second works from the top down, matching values and children, and
 * gets missing objects from what was taken out, from a remembered state or from a fresh clone. The
 * third finds a place for objects that are still out. The order matters, since an object can reach
 * its new parent only after it has left the old one.
 */
#include "project/model/items/ObjectSync.h"

#include "project/model/ModelEdit.h"
#include "project/model/ValueCodec.h"
#include "project/model/items/Scene.h"

#include <algorithm>

namespace tessarine::level {
namespace {

using Children = SceneObject::Children;

/// A child of the target, with the position of its original among the source's children that take part.
struct Slot {
    std::unique_ptr<SceneObject> object;
    int sourcePosition = -1;
};

/// Unsynchronised children keep their places. A synchronised one pulls in those that precede it in the source.
Children inSourceOrder(std::vector<Slot> places) {
    // The positions run from 0 without gaps, and each belongs to one place, so a list as long as
    // the places has room for them all. Take places A(2), L(-1), B(0), C(1): A pulls in B, C and
    // itself, L follows, and the result is B, C, A, L.
    Children bySource(places.size());
    for (Slot& place : places) {
        if (place.sourcePosition >= 0)
            bySource[place.sourcePosition] = std::move(place.object);
    }
    Children ordered;
    int next = 0;
    for (Slot& place : places) {
        // What still has its object here is unsynchronised, as the first loop has moved the others
        // to bySource.
        if (place.object)
            ordered.push_back(std::move(place.object));
        while (next <= place.sourcePosition)
            ordered.push_back(std::move(bySource[next++]));
    }
    return ordered;
}

// For a full match: present children stay in the target's order, and those that were added follow
// at the end.
Children inOwnOrder(std::vector<Slot> places) {
    Children ordered;
    for (Slot& place : places)
        ordered.push_back(std::move(place.object));
    return ordered;
}

QVector<SceneObject*> objectsOf(const QList<Scene*>& scenes) {
    QVector<SceneObject*> objects;
    for (Scene* scene : scenes)
        scene->collectObjects(objects);
    return objects;
}

} // namespace

ObjectSync::ObjectSync(const QList<Scene*>& source, const QList<Scene*>& target, const Layout& layout, bool full,
                       TakenOutObjects& takenOut, LayoutStates& states)
    : m_source(source), m_layout(layout), m_full(full), m_takenOut(takenOut), m_states(states),
      m_originals(objectsOf(source), objectsOf(target)) {}

// An original outside the scenes being synchronised does not count, even if the target has its
// copy.
bool ObjectSync::takesPart(const SceneObject& original) const {
    return m_source.contains(original.holdingScene()) && (m_full || !original.isLocal());
}

bool ObjectSync::takeOutMoved(Scene& target, const Scene& source) {
    // As a rule nothing has moved.
    return !hasSameTree(target, source) && takeOutMovedBelow(target, true);
}

// Compares order, pairing and the "sync" switch at each level. A mere reordering or a child that
// the source lacks also gives false, which costs a closer look but takes nothing out by itself.
bool ObjectSync::hasSameTree(const SceneObject& target, const SceneObject& source) const {
    return std::ranges::equal(target.childObjects(), source.childObjects(),
                              [this](const auto& copy, const auto& child) {
                                  return m_originals.originalOf(*copy) == child.get() &&
                                         copy->isSync() == child->isSync() && hasSameTree(*copy, *child);
                              });
}

bool ObjectSync::takeOutMovedBelow(SceneObject& target, bool targetTakesPart) {
    bool changed = false;
    // Runs backwards, so that taking out a child does not shift those still to be visited.
    for (int index = target.childCount() - 1; index >= 0; --index) {
        SceneObject& child = *target.child(index);
        const bool isSynchronised = targetTakesPart && (m_full || child.isSync());
        const SceneObject* original = m_originals.originalOf(child);
        // The parents have to be a pair too. A copy under any other parent has been moved on one
        // side.
        const bool stays = original && m_originals.copyOf(*original->parentObject()) == &target;
        // With a known original, the original decides: the copy goes if that takes part, and
        // otherwise remains where it is. Without one, the source has deleted the object, and the
        // copy goes only if it was synchronised itself.
        if (!stays && (original ? takesPart(*original) : isSynchronised)) {
            // Both calls come before the removal, while the list and the values are still what
            // they were.
            m_states.keepChildren(target);
            m_states.keepAllValues(child);
            m_takenOut.takeOut(target, child);
            changed = true;
            continue;
        }
        // The switching off of "sync" may have missed this copy, and with it what the object was like then.
        if (original && isSynchronised && !original->isSync()) {
            m_states.keepAllValues(child);
            child.copyContentFrom(*original);
            changed = true;
        }
        // The recursion stands on the right of |= so that it runs even when something has changed
        // already. Below a child that does not stay or take part, objects without an original are
        // kept.
        changed |= takeOutMovedBelow(child, stays && takesPart(*original));
    }
    return changed;
}

// Gives whether anything changed here or below. For a scene it pairs the two and leaves the values
// alone.
bool ObjectSync::syncWith(SceneObject& target, const SceneObject& source) {
    if (target.kind() == ItemKind::Scene)
        m_originals.add(source, target);
    const bool takesContent = target.kind() != ItemKind::Scene;
    // An undo may lead behind the moment at which the layout was added, and a redo back.
    if (takesContent && !m_full && !target.isSync())
        m_states.keepValues(target);
    // Done before the return and kept in a variable, so that neither the content nor the children
    // are skipped when the other has changed.
    const bool contentChanged = takesContent && target.copyContentFrom(source);
    const bool hasChildren = target.childCount() > 0 || source.childCount() > 0;
    return (hasChildren && syncChildren(target, source)) || contentChanged;
}

bool ObjectSync::isLocalElsewhere(const SceneObject& source) {
    if (m_full)
        return false;
    // The list is made once, at the first question, and serves for the rest of the use. What has
    // been taken out is checked at each call instead, since that changes on the way.
    if (!m_locals) {
        m_locals = m_layout.allObjects();
        m_locals->erase(std::remove_if(m_locals->begin(), m_locals->end(),
                                       [this](const SceneObject* object) {
                                           return !object->isLocal() || m_originals.originalOf(*object);
                                       }),
                        m_locals->end());
    }
    return std::ranges::any_of(
        *m_locals, [&](const SceneObject* local) { return local->isTwinOf(source) && !m_takenOut.contains(*local); });
}

// Empties the target, sorts its children and the source's into places, and puts them back in one
// go. Only then does it descend, so the target is whole again while its children are matched.
bool ObjectSync::syncChildren(SceneObject& target, const SceneObject& source) {
    std::vector<quint64> childrenBefore = target.childBirthmarks();
    std::vector<Slot> places;
    // Holds indexes rather than references, because places grows in the loop below and may move
    // its elements.
    std::unordered_map<const SceneObject*, std::size_t> present;
    for (auto& child : target.exchangeChildren({})) {
        present.emplace(child.get(), places.size());
        places.push_back({std::move(child)});
    }

    std::vector<std::pair<SceneObject*, const SceneObject*>> twins;
    for (const auto& sourceChild : source.childObjects()) {
        if (!m_full && !sourceChild->isSync())
            continue;
        const auto here = present.find(m_originals.copyOf(*sourceChild));
        if (here == present.end() && isLocalElsewhere(*sourceChild))
            continue;
        Slot& place =
            here == present.end() ? places.emplace_back(Slot{takeBackOrCopy(*sourceChild)}) : places[here->second];
        // Counted by twins and not by the source's index, so that skipped children leave no gap in
        // the positions.
        place.sourcePosition = static_cast<int>(twins.size());
        twins.emplace_back(place.object.get(), sourceChild.get());
    }

    target.exchangeChildren(m_full ? inOwnOrder(std::move(places)) : inSourceOrder(std::move(places)));
    // Comparing the birthmarks in order notices a changed order as well as arrivals and
    // departures.
    bool changed = target.childBirthmarks() != childrenBefore;
    if (changed)
        m_states.keepChildren(target.birthmark(), std::move(childrenBefore));
    for (const auto& [child, sourceChild] : twins)
        changed |= syncWith(*child, *sourceChild);
    return changed;
}

void ObjectSync::adoptSwitches(SceneObject& returned) {
    QVector<SceneObject*> objects;
    returned.collectObjects(objects);
    for (SceneObject* object : std::as_const(objects)) {
        if (const SceneObject* original = m_originals.originalOf(*object))
            switchSync(*object, original->value(kSyncProperty));
    }
}

// Does nothing if the value is the same, so that no state is kept without need.
void ObjectSync::switchSync(SceneObject& object, const QString& value) {
    if (object.value(kSyncProperty) == value)
        return;
    m_states.keepAllValues(object);
    object.setPropertyValueSilently(kSyncProperty, value);
}

TakenOutObjects::Returned ObjectSync::takeBack(const SceneObject& object) {
    // If the object still lies in a parent out there, that parent is about to lose it, so its
    // children are kept first.
    if (const SceneObject* parent = m_takenOut.contains(object) ? object.parentObject() : nullptr)
        m_states.keepChildren(*parent);
    TakenOutObjects::Returned returned = m_takenOut.take(object);
    if (returned.object)
        m_states.keepAllValues(*returned.object);
    return returned;
}

// Tries three sources in turn: the copy that was taken out, an object that the states remember by
// its birthmark, and a clone of the source. The caller owns the result and still has to match what
// is below it.
std::unique_ptr<SceneObject> ObjectSync::takeBackOrCopy(const SceneObject& source) {
    const SceneObject* copy = m_originals.copyOf(source);
    if (std::unique_ptr<SceneObject> object = copy ? takeBack(*copy).object : nullptr) {
        adoptSwitches(*object);
        // While it was out, some of what it holds may have moved or gone in the source, and that
        // must not come back with it.
        takeOutMovedBelow(*object, true);
        return object;
    }
    std::unique_ptr<SceneObject> object = m_states.takeObject(source.birthmark());
    if (object) {
        m_states.keepValues(*object);
        object->copyContentFrom(source);
        object->copyFlagsFrom(source);
    } else {
        CopyIds sameIds{.keepIds = true};
        object = source.clone(sameIds);
    }
    // Later steps look for the copy by its original, and a new object is not in the table yet.
    m_originals.add(source, *object);
    return object;
}

QList<Scene*> ObjectSync::returnDisplaced(const QList<Scene*>& target, const QList<Scene*>& source) {
    QList<Scene*> changed;
    if (m_takenOut.isEmpty())
        return changed;
    const QVector<SceneObject*> originals = objectsOf(source);
    // The table was built from the target's scenes, so what is out has to be matched before its
    // copies can be found.
    m_originals.match(originals, m_takenOut.objects());
    const auto placedCopyOf = [this](const SceneObject& original) {
        SceneObject* copy = m_originals.copyOf(original);
        return copy && !m_takenOut.contains(*copy) ? copy : nullptr;
    };
    // Each comes before its children.
    for (const SceneObject* original : originals) {
        const SceneObject* copy = m_originals.copyOf(*original);
        const SceneObject* nearest = original->parentObject();
        if (!nearest || !copy || !m_takenOut.contains(*copy))
            continue;
        SceneObject* parent = placedCopyOf(*nearest);
        const bool hasParent = parent != nullptr;
        // Without the direct parent, only an object of the source's own is worth placing, and only
        // if the layout does not have it elsewhere.
        if (!hasParent && (m_full || !original->isLocal() || isLocalElsewhere(*original)))
            continue;
        // Climbs to the closest ancestor that has a copy in place. If there is none, the first
        // scene takes the object.
        while (!parent && (nearest = nearest->parentObject()))
            parent = placedCopyOf(*nearest);
        if (!parent)
            parent = target.first();
        auto [object, globalX, globalY] = takeBack(*copy);
        adoptSwitches(*object);
        // Under a substitute parent the object is switched to "0", as its place no longer agrees
        // with the source.
        switchSync(*object, hasParent ? original->value(kSyncProperty) : "0");
        // Read before x and y are overwritten, since bringLooseChildren needs the former position.
        // With a global x of 300 and a parent whose content starts at 120, the new x is 180.
        const TextPosition former{object->value("x"), object->value("y")};
        object->setPropertyValueSilently("x", floatToText(globalX - parent->getContentX()));
        object->setPropertyValueSilently("y", floatToText(globalY - parent->getContentY()));
        object->bringLooseChildren(former);
        takeOutMovedBelow(*object, false);
        m_states.keepChildren(*parent);
        // A scene is listed once for each object it receives, so it can occur repeatedly.
        changed << parent->addChild(std::move(object), false).holdingScene();
    }
    return changed;
}

} // namespace tessarine::level
