/*
 * Keeps definitions in order and finds them by id, also inside groups. append records for each id
 * a route of indexes from the top level down, and the look-ups follow that route. Indexes stay
 * right when the vector grows or the list is copied, but pointers handed out last only until the
 * next append.
 */
#include "project/model/types/PropertyDef.h"

namespace tessarine::level {

void PropertyDefList::append(PropertyDef def) {
    // Must precede the move, which empties def; size() is still the position that def is about to
    // take.
    index(def, {.route = {size(), -1, -1}}, 1);
    m_defs.push_back(std::move(def));
}

void PropertyDefList::index(const PropertyDef& def, Place place, std::size_t depth) {
    if (def.code != PropertyTypeCode::Group) {
        // The first definition of an id keeps its place; later ones are not found by id.
        if (m_placeOfId.contains(def.id))
            return;
        m_placeOfId.insert(def.id, static_cast<int>(m_places.size()));
        place.id = def.id;
        m_places.push_back(std::move(place));
    } else if (depth < place.route.size()) {
        for (const PropertyDef& member : def.children) {
            // Starts from -1, so the first member gets 0. The first member of a group at top
            // position 2 has the route 2, 0, -1. Three levels fit, so members deeper than a group
            // within a group are not indexed.
            ++place.route[depth];
            index(member, place, depth + 1);
        }
    }
}

const PropertyDef* PropertyDefList::begin() const {
    return m_defs.data();
}

const PropertyDef* PropertyDefList::end() const {
    return m_defs.data() + m_defs.size();
}

int PropertyDefList::size() const {
    return static_cast<int>(m_defs.size());
}

// Looks at this level only and, unlike find, also finds groups.
const PropertyDef* PropertyDefList::findDirect(const QString& id) const {
    for (const PropertyDef& def : m_defs) {
        if (def.id == id)
            return &def;
    }
    return nullptr;
}

const PropertyDef* PropertyDefList::find(const QString& id) const {
    // A position past the end rules out the guess in findNext, which then goes straight to the
    // hash.
    int position = static_cast<int>(m_places.size());
    return findNext(id, position);
}

// Takes position as a guess and leaves it one past the place found, so ids asked for in catalogue
// order need no hash look-up. It must not be negative, and it stays as it was when the id is
// unknown.
const PropertyDef* PropertyDefList::findNext(const QString& id, int& position) const {
    // An item shares its ids with the catalogue.
    const auto isAt = [&](const Place& place) { return place.id.isSharedWith(id) || place.id == id; };
    if (position >= std::ssize(m_places) || !isAt(m_places[position])) {
        const auto place = m_placeOfId.constFind(id);
        if (place == m_placeOfId.constEnd())
            return nullptr;
        position = *place;
    }
    const auto& route = m_places[position++].route;
    const PropertyDef* def = &m_defs[route[0]];
    // Stops at the first -1, which marks the end of a shorter route.
    for (std::size_t depth = 1; depth < route.size() && route[depth] >= 0; ++depth)
        def = &def->children.m_defs[route[depth]];
    return def;
}

// Each call returns the same object, so the reference stays valid through any load of a catalogue.
const PropertyDef& undefinedDef() {
    static const PropertyDef def{.code = PropertyTypeCode::Undefined,
                                 .name = "undefined",
                                 .hint = "undefined property",
                                 .label = "undefined property",
                                 .dis = true,
                                 .regexp = "*",
                                 .colname = "undefined"};
    return def;
}

} // namespace tessarine::level
