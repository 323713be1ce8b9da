#include "project/model/scans/ReferenceRemap.h"

#include "project/model/ValueCodec.h"
#include "project/model/scans/PropertyWalk.h"

#include <algorithm>

namespace tessarine::level {
namespace {

/// The value with the ids that `map` holds replaced; nothing when there are none.
std::optional<QString> remapped(const QString& value, bool isList, const IdMap& map) {
    QStringList parts = isList ? value.split(',', Qt::SkipEmptyParts) : QStringList{value};
    bool replaced = false;
    for (QString& part : parts) {
        if (const auto entry = map.find(part.toInt()); entry != map.end() && entry.key() >= 0) {
            part = QString::number(entry.value());
            replaced = true;
        }
    }
    return replaced ? std::optional(parts.join(',')) : std::nullopt;
}

/// `mapFor` gives the map for a kind of reference, or null to leave such values alone.
template <typename MapFor>
bool remapValues(PropertyOwner& item, MapFor&& mapFor, bool withChildren = true) {
    bool changed = false;
    walkOwners(item, withChildren, [&](PropertyOwner& owner) {
        PropertyList main = owner.properties();
        PropertyList added = owner.addedProperties();
        bool ownerChanged = false;
        walkOwnValues(owner, [&](const WalkedValue& found) {
            const ReferenceType type = referenceTypeOf(found.def.code);
            const IdMap* map = mapFor(type.kind);
            if (const auto value = map ? remapped(found.value, type.isList, *map) : std::nullopt) {
                (found.list == PropertyListKind::Main ? main : added)[found.index].value = *value;
                ownerChanged = true;
            }
        });
        if (ownerChanged) {
            owner.setProperties(main);
            owner.setAddedProperties(added);
            changed = true;
        }
    });
    return changed;
}

bool listsTextWithAttachmentIn(const PropertyOwner& item, const IdMap& resIdMap) {
    bool listed = false;
    walkValues(item, true, [&](const WalkedValue& found) {
        const ReferenceType type = referenceTypeOf(found.def.code);
        if (type.kind != ReferenceKind::Text || !type.isList)
            return;
        for (int textId : idListFromText(found.value)) {
            const TextAttachments attached = item.context().resources().textAttachments(textId);
            listed |=
                std::ranges::any_of(attached.images + attached.sounds, [&](int id) { return resIdMap.contains(id); });
        }
    });
    return listed;
}

} // namespace

bool updateRefIdProps(PropertyOwner& item, const IdMap& itemIds) {
    return remapValues(item, [&](ReferenceKind kind) {
        return kind == ReferenceKind::Screen || kind == ReferenceKind::Object ? &itemIds : nullptr;
    });
}

bool updateObjectIdProps(PropertyOwner& item, const IdMap& objectIds, bool withChildren) {
    return remapValues(
        item, [&](ReferenceKind kind) { return kind == ReferenceKind::Object ? &objectIds : nullptr; }, withChildren);
}

bool updateResIdProps(PropertyOwner& item, const IdMap& resIdMap, const IdMap& textIdMap, const IdMap* fontIdMap) {
    const bool attachmentMoved = listsTextWithAttachmentIn(item, resIdMap);
    const bool changed = remapValues(item, [&](ReferenceKind kind) -> const IdMap* {
        if (kind == ReferenceKind::None || kind == ReferenceKind::Screen || kind == ReferenceKind::Object)
            return nullptr;
        if (kind == ReferenceKind::Font && fontIdMap)
            return fontIdMap;
        return kind == ReferenceKind::Text ? &textIdMap : &resIdMap;
    });
    return changed || attachmentMoved;
}

} // namespace tessarine::level
