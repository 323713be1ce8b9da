#include "project/model/scans/PropertyWalk.h"

#include "project/model/ValueCodec.h"
#include "project/model/items/Layout.h"
#include "project/model/items/Screen.h"
#include "project/model/scans/StateReferences.h"

#include <algorithm>

namespace tessarine::level {

namespace {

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

/// The definition of an object's parameter, if it may refer to something: most scripts only count, which spares the
/// search for the object.
const PropertyDef* parameterOf(int objectId, const QString& name, const PropertyOwner& script) {
    const QList<const PropertyDef*> known = parametersNamed(name, script.context().sets());
    const auto isReference = [](const PropertyDef* def) {
        return referenceTypeOf(def->code).kind != ReferenceKind::None;
    };
    if (std::ranges::none_of(known, isReference))
        return nullptr;
    // A guest may be of any type, so all must agree.
    if (objectId == kGuestObject)
        return std::ranges::count(known, known.front()->code, &PropertyDef::code) == known.size() ? known.front()
                                                                                                  : nullptr;
    const PropertyOwner* target = findTarget(script, objectId);
    return target ? target->definitions().find(name) : nullptr;
}

/// The definition of the parameter that a "val" is for: the names of both stand above it in the same block.
const PropertyDef* givenParameter(const WalkedValue& found) {
    const PropertyList& pairs =
        found.list == PropertyListKind::Main ? found.owner.properties() : found.owner.addedProperties();
    const PropertyDefList& siblings = found.block ? found.block->children : found.owner.definitions();
    QString parameter;
    for (int index = found.index - 1; index >= 0 && !(found.block && pairs[index].id == found.block->id); --index) {
        const PropertyDef* def = siblings.find(pairs[index].id);
        if (def && def->code == PropertyTypeCode::ObjParam)
            parameter = pairs[index].value;
        else if (def && def->code == PropertyTypeCode::ObjId && !parameter.isEmpty())
            return parameterOf(pairs[index].value.toInt(), parameter, found.owner);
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
    // A global timer has its own name for it.
    const bool isGiven = found.def.id == (found.block ? QLatin1String("val") : QLatin1String("paramValue"));
    if (found.def.code != PropertyTypeCode::String || !isGiven || idListFromText(found.value).value(0) <= 0)
        return referenceTypeOf(found.def.code);
    const PropertyDef* parameter = givenParameter(found);
    const ReferenceType type = parameter ? referenceTypeOf(parameter->code) : ReferenceType();
    return type.kind == ReferenceKind::Object || type.kind == ReferenceKind::Screen ? ReferenceType() : type;
}

} // namespace tessarine::level
