/*
 * Finds the definition that each pair of a property list follows, and what its value refers to.
 * `DefinitionCursor` steps through the list with a stack of the open groups and blocks. A plain
 * value's reference type comes from the code of its own definition. For a value that is given to
 * an object's parameter, `receiverOf` looks further up for the parameter and the object, and the
 * object types' definitions of that parameter decide instead. `namesFile`, `mayBeReference` and
 * the `referenceTypeOf` for walked values all start from that search.
 */
#include "project/model/scans/PropertyWalk.h"

#include "project/model/ValueCodec.h"
#include "project/model/items/Layout.h"
#include "project/model/items/Screen.h"
#include "project/model/scans/StateReferences.h"

#include <algorithm>

namespace tessarine::level {

namespace {

/// The definitions of all parameters of that name, each from another type of objects.
QList<const PropertyDef*> parametersNamed(const QString& name, const ObjectTypeSets& sets) {
    QList<const PropertyDef*> found;
    for (const ObjectTypeEntry& entry : sets.objectTypes()) {
        const ObjectTypeDef* type = sets.getObjectTypeInfo(entry.tag);
        if (const PropertyDef* def = type ? type->properties.find(name) : nullptr)
            found << def;
    }
    return found;
}

/// What the parameters of that name take, if all types of objects agree on it.
ReferenceType agreedReference(const QList<const PropertyDef*>& parameters) {
    // One type with a different code is enough to make the answer no reference, and so is a name
    // that no type has.
    const bool agree = !parameters.isEmpty() && std::ranges::count(parameters, parameters.front()->code,
                                                                   &PropertyDef::code) == parameters.size();
    return agree ? referenceTypeOf(parameters.front()->code) : ReferenceType();
}

/// What an object's parameter takes. Most scripts only count, which spares the search for the object.
ReferenceType referenceTypeOf(int objectId, const QString& parameter, const PropertyOwner& script) {
    const QList<const PropertyDef*> known = parametersNamed(parameter, script.context().sets());
    const auto isReference = [](const PropertyDef* def) {
        return referenceTypeOf(def->code).kind != ReferenceKind::None;
    };
    // When no type takes a reference under this name, the object cannot matter, and `findTarget`
    // is not needed.
    if (std::ranges::none_of(known, isReference))
        return {};
    const PropertyOwner* target = findTarget(script, objectId);
    // A guest may be of any type, and so may those whom a group stands for.
    if (objectId == kGuestObject || (target && target->type() == QLatin1String("group")))
        return agreedReference(known);
    const PropertyDef* def = target ? target->definitions().find(parameter) : nullptr;
    return def ? referenceTypeOf(def->code) : ReferenceType();
}

bool holdsIds(const QString& value) {
    // Looks at the first id alone: zero, a negative one or an empty list counts as holding none.
    return idListFromText(value).value(0) > 0;
}

/// The parameter that a value is given to, and its object.
struct Receiver {
    int objectId = kNoId;
    QString parameter;
};

/// Nothing for a value that is not given. The names of both stand above it in the same block.
std::optional<Receiver> receiverOf(const PropertyList& pairs, int index, const PropertyDef& given,
                                   const PropertyDef* block, const PropertyDefList& definitions) {
    if (!isGiven(given, block))
        return std::nullopt;
    QString parameter;
    // Walks upwards to the pair that opens the block, or to the start of the list without one. The
    // parameter has to turn up before the object, so the order in the list is object, parameter,
    // value. With object 12, parameter "pic" and then the value, the result is 12 and "pic". An
    // object id met before any parameter is passed over.
    while (--index >= 0 && !(block && pairs[index].id == block->id)) {
        const PropertyDef* def = (block ? block->children : definitions).find(pairs[index].id);
        if (def && def->code == PropertyTypeCode::ObjParam)
            parameter = pairs[index].value;
        else if (def && def->code == PropertyTypeCode::ObjId && !parameter.isEmpty())
            return Receiver{pairs[index].value.toInt(), parameter};
    }
    return std::nullopt;
}

bool closes(const PropertyDef& block, const PropertyList& pairs, int index) {
    if (pairs[index] != Property{block.id, kBlockEnd})
        return false;
    // A child that shares the block's id may have a value that looks like the end mark, and then
    // `findBlockEnd` decides. A child that is itself a block has opened its own scope by then, so
    // the mark belongs to the innermost one.
    const PropertyDef* namesake = block.children.find(block.id);
    return !namesake || namesake->code == PropertyTypeCode::Add || pairs.findBlockEnd(index) == index;
}

} // namespace

const PropertyDef* DefinitionCursor::next(const PropertyList& pairs, int index) {
    const Property& pair = pairs[index];
    Scope& scope = m_open.last();
    const bool isGroup = isGroupId(pair.id);
    if (isGroup && pair.value == kBlockBegin) {
        const PropertyDef* group = scope.definitions->findDirect(pair.id);
        // An unknown group still gets a scope, with the definitions around it, so that its end
        // closes that scope and not an outer one.
        m_open.append(Scope{group ? &group->children : scope.definitions, scope.block});
        return nullptr;
    }
    if (isGroup || (scope.block && closes(*scope.block, pairs, index))) {
        // The outermost scope stays even when the list has a surplus end, since the next call
        // reads `m_open.last()`.
        if (m_open.size() > 1)
            m_open.removeLast();
        return nullptr;
    }

    // `scope.position` goes along from call to call, so the pairs must be passed in list order.
    // Any pair that opens or closes a scope gives null, as does one without a definition.
    const PropertyDef* def = scope.definitions->findNext(pair.id, scope.position);
    if (!def || def->code != PropertyTypeCode::Add)
        return def;
    if (pair.value == kBlockBegin)
        m_open.append(Scope{&def->children, def});
    return nullptr;
}

const PropertyOwner* findTarget(const PropertyOwner& item, int id) {
    // Special data stands for the object that owns it, while an item without an owner is taken as
    // the object itself.
    const PropertyOwner* object = item.ownerObject() ? item.ownerObject() : &item;
    if (id == kThisObject)
        return object;
    // `kThisObject` has been dealt with above. Other negative ids name no particular object, and
    // nothing is looked up for an item that is neither object nor scene.
    if (id < 0 || (object->kind() != ItemKind::Object && object->kind() != ItemKind::Scene))
        return nullptr;
    const Scene* scene = object->holdingScene();
    // What is being imported has no place yet, and may lead to what has none either.
    return scene && !scene->getParentScreens().isEmpty() ? scene->getParentScreens().first()->layout().findObject(id)
                                                         : item.context().objectsWithId(id).value(0);
}

bool isGiven(const PropertyDef& value, const PropertyDef* block) {
    // A global timer and a task's action have their own names for it.
    return value.code == PropertyTypeCode::String &&
           (block ? value.id == "val" || value.id == "valEx" : value.id == "paramValue");
}

bool namesFile(const WalkedValue& found) {
    if (found.def.code == PropertyTypeCode::File)
        return true;
    const PropertyOwner& owner = found.owner;
    const PropertyList& pairs = found.list == PropertyListKind::Main ? owner.properties() : owner.addedProperties();
    const auto receiver = receiverOf(pairs, found.index, found.def, found.block, owner.definitions());
    // The receiving object is not looked up here: one type whose parameter of that name takes a
    // file is enough.
    return receiver && std::ranges::any_of(parametersNamed(receiver->parameter, owner.context().sets()),
                                           [](const PropertyDef* def) { return def->code == PropertyTypeCode::File; });
}

ReferenceType referenceTypeOf(PropertyTypeCode code) {
    using enum PropertyTypeCode;
    switch (code) {
    case ResId:
        return {ReferenceKind::Image};
    case ResIds:
    case HidRIds:
        return {ReferenceKind::Image, true};
    case SndId:
        return {ReferenceKind::Sound};
    case VideoId:
        return {ReferenceKind::Video};
    case StrId:
        return {ReferenceKind::Text};
    case StrIds:
    case HidTIds:
    case StrDuplicateIds:
        return {ReferenceKind::Text, true};
    case ScrId:
        return {ReferenceKind::Screen};
    case ObjId:
        return {ReferenceKind::Object};
    case ObjIds:
        return {ReferenceKind::Object, true};
    case FontId:
        return {ReferenceKind::Font};
    case MagicPId:
        return {ReferenceKind::Particles};
    case Config:
        return {ReferenceKind::Config};
    default:
        return {};
    }
}

ReferenceType referenceTypeOf(const WalkedValue& found) {
    const PropertyOwner& owner = found.owner;
    const PropertyList& pairs = found.list == PropertyListKind::Main ? owner.properties() : owner.addedProperties();
    const auto receiver = receiverOf(pairs, found.index, found.def, found.block, owner.definitions());
    // A given value has the code `String`, so without ids in it the answer is no reference.
    if (!receiver || !holdsIds(found.value))
        return referenceTypeOf(found.def.code);
    const ReferenceType type = referenceTypeOf(receiver->objectId, receiver->parameter, owner);
    // Objects and screens named in this way are not reported, while images, sounds, texts and the
    // like are.
    return type.kind == ReferenceKind::Object || type.kind == ReferenceKind::Screen ? ReferenceType() : type;
}

bool mayBeReference(const PropertyList& pairs, int index, const PropertyDef& def, const PropertyDef* block,
                    const ObjectTypeSets& sets, const IsKnownId& isKnown) {
    // The type of the receiving object is left open, so the parameters of that name in all types
    // are tried. A value that is not given, or holds no ids, is judged by its own definition.
    const auto receiver = receiverOf(pairs, index, def, block, {});
    const QList<int> ids = idListFromText(pairs[index].value);
    return std::ranges::any_of(
        receiver && holdsIds(pairs[index].value) ? parametersNamed(receiver->parameter, sets) : QList{&def},
        [&](const PropertyDef* taker) {
            // The same id is asked about once for each kind that a taker stands for. With the ids
            // -2 and 5 only 5 is checked, and the answer is true as soon as one kind does not know
            // it.
            const ReferenceKind kind = referenceTypeOf(taker->code).kind;
            // Negative ones, such as "this", mean the same everywhere.
            return kind != ReferenceKind::None &&
                   std::ranges::any_of(ids, [&](int id) { return id >= 0 && !isKnown(kind, id); });
        });
}

} // namespace tessarine::level
