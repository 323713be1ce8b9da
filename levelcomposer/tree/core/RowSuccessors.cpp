/*
 * Pairs the rows of a re-read parent with the items it has now. The constructor indexes the items
 * that need a row by kind and id, and notes objects with new ids. Each call of take then gives out
 * one item and removes it, so calls build on each other.
 */
#include "levelcomposer/tree/core/RowSuccessors.h"

#include "project/model/ValueCodec.h"

namespace tessarine::level {
namespace {

const SceneObject* objectOf(const PropertyOwner* item) {
    return item && item->kind() == ItemKind::Object ? static_cast<const SceneObject*>(item) : nullptr;
}

std::pair<int, int> keyOf(ItemKind kind, int id) {
    return {static_cast<int>(kind), id};
}

} // namespace

// The list is kept by reference and places index into it, so it must outlive this object
// unchanged.
RowSuccessors::RowSuccessors(const QList<PropertyOwner*>& items, const QSet<PropertyOwner*>& rowless,
                             const QSet<int>& formerIds)
    : m_items(items) {
    // Of those that share an id, the first is then found first.
    for (int place = items.size() - 1; place >= 0; --place) {
        PropertyOwner* item = items[place];
        if (!rowless.contains(item))
            continue;
        m_byId.insert(keyOf(item->kind(), item->id()), item);
        if (objectOf(item) && !formerIds.contains(item->id()))
            m_newcomers << place;
    }
}

PropertyOwner* RowSuccessors::take(ItemKind kind, int id, const PropertyOwner* former, int previousId) {
    const SceneObject* object = objectOf(former);
    PropertyOwner* successor = likestOf(kind, id, object);
    const SceneObject* namesake = objectOf(successor);
    // A namesake with other content may be the wrong one. Say former A had id 7 below id 5, and
    // the items are now 5, 12 with A's content, 3, 7: then 12 is taken.
    if (object && namesake && !object->hasContentOf(*namesake)) {
        if (PropertyOwner* other = renumbered(*object, previousId, *namesake))
            successor = other;
    }
    // Uses the successor's own id, which differs from the requested one after renumbering.
    if (successor)
        m_byId.remove(keyOf(kind, successor->id()), successor);
    return successor;
}

PropertyOwner* RowSuccessors::likestOf(ItemKind kind, int id, const SceneObject* former) const {
    const QList<PropertyOwner*> sameId = m_byId.values(keyOf(kind, id));
    if (!former || sameId.size() < 2)
        return sameId.value(0);
    // Equal likeness gives the earliest item, as max_element keeps the first maximum.
    return *std::ranges::max_element(
        sameId, {}, [former](const PropertyOwner* item) { return former->likenessTo(*objectOf(item)); });
}

/// It looks as it did, and has the same item before it. A new object can be like one that somebody has just changed,
/// but then lies beside that.
PropertyOwner* RowSuccessors::renumbered(const SceneObject& former, int previousId,
                                         const PropertyOwner& namesake) const {
    for (const int place : m_newcomers) {
        PropertyOwner* item = m_items[place];
        const PropertyOwner* previous = m_items.value(place - 1);
        // m_newcomers keeps places already taken, so the index is asked too. The first place has
        // no predecessor and matches kNoId.
        if (m_byId.contains(keyOf(item->kind(), item->id()), item) && former.hasContentOf(*objectOf(item)) &&
            (previous ? previous->id() : kNoId) == previousId && m_items.value(place + 1) != &namesake)
            return item;
    }
    return nullptr;
}

} // namespace tessarine::level
