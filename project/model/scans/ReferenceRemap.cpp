/*
 * Rewrites the ids inside property values so that references follow renumbered screens, objects,
 * resources, texts and fonts, and clears ids that came from another project. The update functions
 * differ in the callback that they give to remapValues, which walks the owners, splits each value
 * by its reference type and stores an owner's lists once an id in them has changed. visitIds and
 * the two clearIds work on loose pairs and blocks instead, and need the definitions handed in,
 * since there is no item to ask.
 */
#include "project/model/scans/ReferenceRemap.h"

#include "project/model/ValueCodec.h"
#include "project/model/scans/PropertyWalk.h"

#include <algorithm>

namespace tessarine::level {
namespace {

// A negative id is kept even if the map has an entry for it, and an id without an entry stays as
// it is. With a map of 5 to 9, 5 gives 9, 6 gives 6 and -1 gives -1.
int newIdIn(const IdMap& map, int id) {
    return id >= 0 ? map.value(id, id) : id;
}

/// `newIdOf` gives what an id in a value becomes that refers to something of a kind.
template <typename NewIdOf>
bool remapValues(PropertyOwner& item, NewIdOf&& newIdOf, bool withChildren = true) {
    bool changed = false;
    walkOwners(item, withChildren, [&](PropertyOwner& owner) {
        // New values go into these copies, because the walk below still reads the owner's lists
        // and hands out references into them. The owner is written after its walk has ended.
        PropertyList main = owner.properties();
        PropertyList added = owner.addedProperties();
        bool ownerChanged = false;
        walkOwnValues(owner, [&](const WalkedValue& found) {
            const ReferenceType type = referenceTypeOf(found);
            if (type.kind == ReferenceKind::None)
                return;
            // Empty parts are dropped, but that shows only if an id changes: "4,,7" stays as it is
            // unless, say, 7 becomes 12, which gives "4,12".
            QStringList parts = type.isList ? found.value.split(',', Qt::SkipEmptyParts) : QStringList{found.value};
            bool valueChanged = false;
            for (QString& part : parts) {
                const int id = part.toInt();
                const int newId = newIdOf(found, type.kind, id);
                if (newId == id)
                    continue;
                part = QString::number(newId);
                valueChanged = true;
            }
            if (valueChanged)
                (found.list == PropertyListKind::Main ? main : added)[found.index].value = parts.join(',');
            ownerChanged |= valueChanged;
        });
        if (ownerChanged) {
            owner.setProperties(main);
            owner.setAddedProperties(added);
            changed = true;
        }
    });
    return changed;
}

// The ids of attached resources stand with the text and not in the item's values, so remapValues
// cannot notice that one of them was renumbered. Text references that hold a single id are passed
// over.
bool listsTextWithAttachmentIn(const PropertyOwner& item, const IdMap& resIdMap) {
    bool listed = false;
    walkValues(item, true, [&](const WalkedValue& found) {
        const ReferenceType type = referenceTypeOf(found);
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
    return remapValues(item, [&](const WalkedValue&, ReferenceKind kind, int id) {
        return kind == ReferenceKind::Screen || kind == ReferenceKind::Object ? newIdIn(itemIds, id) : id;
    });
}

bool updateNearLinks(PropertyOwner& item, const IdMap& objectIds) {
    return remapValues(item, [&](const WalkedValue& found, ReferenceKind kind, int id) {
        return kind == ReferenceKind::Object && !found.def.leadsToAnyScreen() ? newIdIn(objectIds, id) : id;
    });
}

// `newIdOf` gets negative and repeated ids too, so a caller can hand out new ids by position.
bool updateLinks(PropertyOwner& item, const std::function<int(int)>& newIdOf) {
    const auto newIdOfLink = [&](const WalkedValue&, ReferenceKind kind, int id) {
        return kind == ReferenceKind::Object ? newIdOf(id) : id;
    };
    return remapValues(item, newIdOfLink, false);
}

bool updateResIdProps(PropertyOwner& item, const IdMap& resIdMap, const IdMap& textIdMap, const IdMap* fontIdMap) {
    // Must run before the rewrite, since the attachments are looked up by the text ids that the
    // values still hold.
    const bool attachmentMoved = listsTextWithAttachmentIn(item, resIdMap);
    const bool changed = remapValues(item, [&](const WalkedValue&, ReferenceKind kind, int id) {
        // Screens and objects are not resources, so an equal number in `resIdMap` must not touch
        // them.
        if (kind == ReferenceKind::Screen || kind == ReferenceKind::Object)
            return id;
        if (kind == ReferenceKind::Font && fontIdMap)
            return newIdIn(*fontIdMap, id);
        return newIdIn(kind == ReferenceKind::Text ? textIdMap : resIdMap, id);
    });
    return changed || attachmentMoved;
}

void visitIds(PropertyList& pairs, const PropertyDefList& definitions, const ObjectTypeSets& sets,
              const IsKnownId& isKnown, const std::function<void(const PropertyDef&, QString&)>& visit) {
    // The visitor may overwrite values in `pairs`, while the cursor and the test go on reading
    // them as they came in. Otherwise an id that was just cleared could change how later pairs are
    // judged.
    const PropertyList foreign = pairs;
    DefinitionCursor cursor(definitions);
    for (int index = 0; index < pairs.size(); ++index) {
        // Markers must go through the cursor too, or it would lose track of the open blocks.
        const PropertyDef* def = cursor.next(foreign, index);
        if (def && mayBeReference(foreign, index, *def, cursor.block(), sets, isKnown))
            visit(*def, pairs[index].value);
    }
}

QStringList clearIds(PropertyList& pairs, const PropertyDefList& definitions, const ObjectTypeSets& sets,
                     const IsKnownId& isKnown) {
    QStringList lines;
    visitIds(pairs, definitions, sets, isKnown, [&](const PropertyDef& def, QString& value) {
        // The line is built first because it quotes the old value. A property named Picture with
        // the value 31 gives "Picture (id=31)"; a list of ids gives one line and is replaced as a
        // whole by a single kNoId.
        lines << QString("%1 (id=%2)").arg(def.name.isEmpty() ? def.id : def.name, value);
        value = QString::number(kNoId);
    });
    return lines;
}

// The kinds of child blocks are looked up among the children of this block's definition. A block
// of an unknown kind is therefore left as it is, with all that it holds, and gives no lines.
QStringList clearIds(SpecialBlock& block, const PropertyDefList& definitions, const ObjectTypeSets& sets,
                     const IsKnownId& isKnown) {
    const PropertyDef* def = definitions.find(block.kind);
    if (!def)
        return {};
    QStringList lines = clearIds(block.pairs, def->children, sets, isKnown);
    for (SpecialBlock& child : block.children)
        lines << clearIds(child, def->children, sets, isKnown);
    return lines;
}

} // namespace tessarine::level
