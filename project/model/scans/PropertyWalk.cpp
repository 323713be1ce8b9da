#include "project/model/scans/PropertyWalk.h"

#include "project/model/ValueCodec.h"
#include "project/model/items/Layout.h"
#include "project/model/items/Screen.h"

#include <algorithm>

namespace tessarine::level {

namespace {

/// What a script calls its own object, and the one that has set its state.
constexpr int kThisObject = -2;
constexpr int kGuestObject = -3;

/// Looks near `item` first, where most scripts find what they change.
const PropertyOwner* findTarget(const PropertyOwner& item, int id) {
    const PropertyOwner* object = item.ownerObject() ? item.ownerObject() : &item;
    if (id == kThisObject)
        return object;
    if (id < 0 || (object->kind() != ItemKind::Object && object->kind() != ItemKind::Scene))
        return nullptr;
    const auto* top = static_cast<const SceneObject*>(object);
    while (top->parentObject())
        top = top->parentObject();
    if (const SceneObject* near = const_cast<SceneObject*>(top)->findObject(id))
        return near;
    const Scene* scene = object->holdingScene();
    // Ids in what is being imported are those of another project until it has its place.
    return scene && !scene->getParentScreens().isEmpty() ? scene->getParentScreens().first()->layout().findObject(id)
                                                         : nullptr;
}

/// Spares the search for the object where a script only counts.
bool isReferenceOfAnyType(const ObjectTypeSets& sets, const QString& parameter) {
    return std::ranges::any_of(sets.objectTypes(), [&](const ObjectTypeEntry& entry) {
        const ObjectTypeDef* type = sets.getObjectTypeInfo(entry.tag);
        const PropertyDef* def = type ? type->properties.find(parameter) : nullptr;
        return def && referenceTypeOf(def->code).kind != ReferenceKind::None;
    });
}

/// A guest may be of any type, so its parameter counts when all types that have one of that name agree.
const PropertyDef* parameterOfGuest(const ObjectTypeSets& sets, const QString& parameter) {
    const PropertyDef* common = nullptr;
    for (const ObjectTypeEntry& entry : sets.objectTypes()) {
        const ObjectTypeDef* type = sets.getObjectTypeInfo(entry.tag);
        const PropertyDef* def = type ? type->properties.find(parameter) : nullptr;
        if (def && common && def->code != common->code)
            return nullptr;
        common = def ? def : common;
    }
    return common;
}

/// The definition of the parameter that a "val" is for: the names of both stand above it in the same block.
const PropertyDef* givenParameter(const WalkedValue& found) {
    const PropertyList& pairs =
        found.list == PropertyListKind::Main ? found.owner.properties() : found.owner.addedProperties();
    QString parameter;
    for (int index = found.index - 1; index >= 0 && pairs[index].id != found.block->id; --index) {
        const PropertyDef* def = found.block->children.find(pairs[index].id);
        if (def && def->code == PropertyTypeCode::ObjParam)
            parameter = pairs[index].value;
        if (!def || def->code != PropertyTypeCode::ObjId || parameter.isEmpty())
            continue;
        const ObjectTypeSets& sets = found.owner.context().sets();
        if (!isReferenceOfAnyType(sets, parameter))
            return nullptr;
        const int id = pairs[index].value.toInt();
        if (id == kGuestObject)
            return parameterOfGuest(sets, parameter);
        const PropertyOwner* target = findTarget(found.owner, id);
        return target ? target->definitions().find(parameter) : nullptr;
    }
    return nullptr;
}

bool closes(const PropertyDef& block, const PropertyList& pairs, int index) {
    if (pairs[index] != Property{block.id, kBlockEnd})
        return false;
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
        m_open.append(Scope{group ? &group->children : scope.definitions, scope.block});
        return nullptr;
    }
    if (isGroup || (scope.block && closes(*scope.block, pairs, index))) {
        if (m_open.size() > 1)
            m_open.removeLast();
        return nullptr;
    }

    const PropertyDef* def = scope.definitions->findNext(pair.id, scope.position);
    if (!def || def->code != PropertyTypeCode::Add)
        return def;
    if (pair.value == kBlockBegin)
        m_open.append(Scope{&def->children, def});
    return nullptr;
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
    if (found.def.code != PropertyTypeCode::String || !found.block || found.def.id != QLatin1String("val") ||
        idListFromText(found.value).value(0) <= 0)
        return referenceTypeOf(found.def.code);
    const PropertyDef* parameter = givenParameter(found);
    const ReferenceType type = parameter ? referenceTypeOf(parameter->code) : ReferenceType();
    return type.kind == ReferenceKind::Object || type.kind == ReferenceKind::Screen ? ReferenceType() : type;
}

} // namespace tessarine::level
