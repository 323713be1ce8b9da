#include "project/model/scans/PropertyWalk.h"

namespace tessarine::level {

const PropertyDef* DefinitionCursor::next(const Property& pair) {
    Scope& scope = m_open.last();
    const bool isGroup = isGroupId(pair.id);
    if (isGroup && pair.value == kBlockBegin) {
        const PropertyDef* group = scope.definitions->findDirect(pair.id);
        m_open.append(Scope{group ? &group->children : scope.definitions, scope.block});
        return nullptr;
    }
    if (isGroup || (scope.block && pair.value == kBlockEnd && pair.id == scope.block->id)) {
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

} // namespace tessarine::level
