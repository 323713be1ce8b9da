#pragma once

// The one walk over an item's values that every scan and every renumbering is made of.

#include "project/model/items/ObjectState.h"
#include "project/model/items/SceneObject.h"
#include "project/model/special/SpecialData.h"

#include <QVarLengthArray>

#include <functional>

namespace tessarine::level {

/// A value that the walk has come to.
struct WalkedValue {
    const PropertyOwner& owner;
    PropertyListKind list;
    int index;
    const PropertyDef& def;
    const QString& value;
    /// The innermost added block around the value, or null.
    const PropertyDef* block;
};

/// Follows the markers of a list, and so knows which definitions hold at each pair.
class DefinitionCursor {
public:
    explicit DefinitionCursor(const PropertyDefList& definitions) : m_open{{&definitions, nullptr}} {}

    /// Takes the next pair of the list. Null for a marker and for an id that has no definition.
    const PropertyDef* next(const PropertyList& pairs, int index);
    [[nodiscard]] const PropertyDef* block() const { return m_open.last().block; }

private:
    struct Scope {
        const PropertyDefList* definitions;
        const PropertyDef* block;
        int position = 0;
    };

    /// The item's own definitions, then those of each open group or block.
    QVarLengthArray<Scope> m_open;
};

/// Visits every defined, non-empty value of the item's main and added list.
template <typename Visit>
void walkOwnValues(const PropertyOwner& item, Visit&& visit) {
    const PropertyDefList& definitions = item.definitions();
    for (PropertyListKind kind : {PropertyListKind::Main, PropertyListKind::Added}) {
        const PropertyList& pairs = kind == PropertyListKind::Main ? item.properties() : item.addedProperties();
        DefinitionCursor cursor(definitions);
        for (int index = 0; index < pairs.size(); ++index) {
            if (pairs[index].value.isEmpty())
                continue;
            if (const PropertyDef* def = cursor.next(pairs, index))
                visit(WalkedValue{item, kind, index, *def, pairs[index].value, cursor.block()});
        }
    }
}

/// Visits the item, its states, its special data and then, if asked, the same of each child of an object.
template <typename Item, typename Visit>
void walkOwners(Item& item, bool withChildren, Visit&& visit) {
    visit(item);
    for (const auto& state : item.states())
        visit(*state);
    if (item.specialData())
        visit(*item.specialData());
    if (withChildren && (item.kind() == ItemKind::Object || item.kind() == ItemKind::Scene)) {
        for (const auto& child : static_cast<const SceneObject&>(item).childObjects())
            walkOwners<Item>(*child, true, visit);
    }
}

template <typename Visit>
void walkValues(const PropertyOwner& item, bool withChildren, Visit&& visit) {
    walkOwners(item, withChildren, [&](const PropertyOwner& owner) { walkOwnValues(owner, visit); });
}

/// The object that an id among an item's values means; null for a guest, or without one.
[[nodiscard]] const PropertyOwner* findTarget(const PropertyOwner& item, int id);
/// Whether a value is what a script or a button gives to the parameter that stands above it.
[[nodiscard]] bool isGiven(const PropertyDef& value, const PropertyDef* block);

/// Whether a value names a file of the project, also one that a script or a button gives to an object.
[[nodiscard]] bool namesFile(const WalkedValue& found);

enum class ReferenceKind { None, Image, Sound, Video, Text, Screen, Object, Font, Particles, Config };

/// What the values of a property type refer to.
struct ReferenceType {
    ReferenceKind kind = ReferenceKind::None;
    /// Ids between commas, not one id.
    bool isList = false;
};

[[nodiscard]] ReferenceType referenceTypeOf(PropertyTypeCode code);
/// The same for one value. What a script or a button gives to a parameter, which is a text for the catalogue, refers to
/// the resource or text that the parameter takes.
[[nodiscard]] ReferenceType referenceTypeOf(const WalkedValue& found);
/// Whether an id from another project, of one kind, means the same here.
using IsKnownId = std::function<bool(ReferenceKind, int)>;
/// Whether a pair from another project, whose objects nobody knows here, may hold an id that is not known. What is
/// given to a parameter may, if any type of objects takes references under that name.
[[nodiscard]] bool mayBeReference(const PropertyList& pairs, int index, const PropertyDef& def,
                                  const PropertyDef* block, const ObjectTypeSets& sets, const IsKnownId& isKnown);

} // namespace tessarine::level
