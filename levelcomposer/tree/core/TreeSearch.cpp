/*
 * Walks the rows of the project tree in the order of the fully expanded view and returns the first
 * that meets a condition. nextItem makes one step, findRow repeats it from the start row or an end
 * of the tree, and the finders supply the condition. In some modes that condition also writes to
 * the object or collects its values, and it reports no match when the walk should go on. A
 * separate recursion realigns the pivots of hidden objects.
 */
#include "levelcomposer/tree/core/TreeSearch.h"

#include "project/model/scans/ReferenceScans.h"

namespace tessarine::level {
namespace {

constexpr ScanOptions kOwnValues{.withChildren = false};

TreeItem* lastDescendant(TreeItem* item) {
    while (item && item->childCount() > 0)
        item = item->child(item->childCount() - 1);
    return item;
}

// Does the work of the value modes on one object. A true result ends the walk, so the return value
// also decides how many objects are handled.
bool matchesProperty(SceneObject& object, ItemSearchCriteria& criteria) {
    const auto indexWhere = [&](const auto& fits) {
        const PropertyList& pairs = object.properties();
        // Tests id and value together, so when an id occurs twice, the second pair can still be
        // found.
        const auto found = std::ranges::find_if(
            pairs, [&](const Property& pair) { return pair.id == criteria.propertyId && fits(pair.value); });
        return found == pairs.end() ? -1 : static_cast<int>(found - pairs.begin());
    };
    const auto write = [&](int index, const QString& value) {
        object.changeProperty(index, value);
        // Under replaceAll a successful write counts as no match, which carries the walk on to the
        // remaining objects.
        return index >= 0 && !criteria.replaceAll;
    };
    switch (criteria.mode) {
    case SearchMode::SetValue:
        return write(object.propertyIndex(criteria.propertyId), criteria.value);
    case SearchMode::ReplaceValue:
        return write(indexWhere([&](const QString& value) { return value == criteria.value; }), criteria.newValue);
    case SearchMode::CollectValues:
        // Values gather in the criteria across the walk: "a" and then "b" give "a;b". The caller
        // has to pass an empty value to get just the collected ones.
        if (object.containsProperty(criteria.propertyId))
            criteria.value += (criteria.value.isEmpty() ? "" : ";") + object.value(criteria.propertyId);
        return false;
    default:
        // An empty search value is contained in any string, so it finds each object that has the
        // property.
        return indexWhere([&](const QString& value) { return value.contains(criteria.value); }) >= 0;
    }
}

bool matchesItem(const TreeItem& item, ItemSearchCriteria& criteria) {
    const PropertyOwner& owner = *item.getPropertyOwner();
    switch (criteria.mode) {
    case SearchMode::NamePrefix:
        return owner.getName().startsWith(criteria.text,
                                          criteria.caseSensitive ? Qt::CaseSensitive : Qt::CaseInsensitive);
    case SearchMode::Id:
        // Rows that are neither screen, scene nor object count as having no id, so their own ids
        // can't be mistaken for a hit. Text that is no number reads as 0.
        return criteria.text.toInt() == (item.screen() || item.sceneOrObject() ? owner.id() : kNoId);
    case SearchMode::Unchecked:
        return item.sceneOrObject() && !item.isChecked();
    default:
        // The order matters: matchesProperty may write, so it comes last, after the type and the
        // filter have let the object through.
        return item.sceneObject() && (criteria.text == kAllTypes || criteria.text == owner.type()) &&
               (!criteria.accepts || criteria.accepts(*item.sceneObject())) &&
               matchesProperty(*item.sceneObject(), criteria);
    }
}

QModelIndex findUser(const TreeRows& rows, const ItemSearchCriteria& criteria, const QModelIndex& from,
                     const std::function<bool(const SceneObject&, const ResIds&, int)>& uses) {
    // The resource finders answer in the default mode alone, where the text is read as a resource
    // id; other modes find nothing.
    if (criteria.mode != SearchMode::NamePrefix)
        return {};
    return findRow(rows, criteria, from, [&, id = criteria.text.toInt()](const TreeItem& item) {
        if (!item.sceneObject())
            return false;
        ResIds ids;
        getResIds(*item.sceneObject(), ids, kOwnValues);
        return uses(*item.sceneObject(), ids, id);
    });
}

int lastIdOf(const SceneObject& object, const QString& propertyId) {
    int id = kNoId;
    for (const Property& pair : object.properties()) {
        // There is no early exit, so the last pair with this id counts: 5 then 7 gives 7, and 5
        // then an empty value gives no id.
        if (pair.id == propertyId)
            id = pair.value.isEmpty() ? kNoId : pair.value.toInt();
    }
    return id;
}

} // namespace

// Backwards, the row above is the deepest last row below the previous sibling, or the parent when
// there is none. Forwards, it is the first child, or else the next sibling of the nearest ancestor
// that has one.
TreeItem* nextItem(const TreeItem& item, bool forward) {
    if (!forward) {
        TreeItem* parent = item.parentItem();
        return parent && item.row() > 0 ? lastDescendant(parent->child(item.row() - 1)) : parent;
    }
    if (item.childCount() > 0)
        return item.child(0);
    for (const TreeItem* inner = &item; inner->parentItem(); inner = inner->parentItem()) {
        // For a layout with A (a1, a2) and B, a2 has no next sibling, so the loop climbs to A and
        // finds B. It counts on child giving null past the last row.
        if (TreeItem* sibling = inner->parentItem()->child(inner->row() + 1))
            return sibling;
    }
    return nullptr;
}

QModelIndex findRow(const TreeRows& rows, const ItemSearchCriteria& criteria, const QModelIndex& from,
                    const std::function<bool(const TreeItem&)>& matches) {
    TreeItem* const end = criteria.forward ? rows.layoutItem() : lastDescendant(rows.layoutItem());
    const TreeItem* item = criteria.start.isValid() ? TreeRows::itemOf(criteria.start) : end;
    // A valid start is always stepped over, so repeating a search with the last hit moves on.
    // Without one, the end row itself is tested unless it is `from`.
    if (item && (criteria.start.isValid() || item == TreeRows::itemOf(from)))
        item = nextItem(*item, criteria.forward);
    while (item && !matches(*item))
        item = nextItem(*item, criteria.forward);
    return rows.indexOfItem(item);
}

QModelIndex findItem(const TreeRows& rows, ItemSearchCriteria& criteria, const QModelIndex& from) {
    return findRow(rows, criteria, from, [&](const TreeItem& item) { return matchesItem(item, criteria); });
}

QModelIndex findResource(const TreeRows& rows, const ItemSearchCriteria& criteria, const IdMap& fontIdMap,
                         const QModelIndex& from) {
    // Settled once before the walk, so that objects are scanned for fonts only when the id is
    // among the mapped ones.
    const bool isFont = fontIdMap.values().contains(criteria.text.toInt());
    return findUser(rows, criteria, from, [&](const SceneObject& object, const ResIds& ids, int id) {
        IdList fonts;
        if (isFont)
            getFontIdsMapped(object, fonts, fontIdMap, kOwnValues);
        return ids.images.contains(id) || ids.sounds.contains(id) || ids.videos.contains(id) || fonts.contains(id);
    });
}

QModelIndex findTextResource(const TreeRows& rows, const ItemSearchCriteria& criteria, const QModelIndex& from) {
    return findUser(rows, criteria, from,
                    [](const SceneObject&, const ResIds& ids, int id) { return ids.texts.contains(id); });
}

void recalculateHiddenObjectPivotsBelow(const TreeItem& item, ResourceBase& base) {
    if (const SceneObject* object = item.sceneObject(); object && object->type() == "hidobj")
        base.alignImagePivot(lastIdOf(*object, "res"), lastIdOf(*object, "bg"));
    // Goes on below a hidden object too, so nested ones are reached.
    for (int row = 0; row < item.childCount(); ++row)
        recalculateHiddenObjectPivotsBelow(*item.child(row), base);
}

} // namespace tessarine::level
