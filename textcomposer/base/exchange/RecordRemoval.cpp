/*
 * Deletes text records by id, or those in system folders that nobody uses, and then the folders
 * left empty. Each removal walks the records from last to first and climbs from the emptied folder
 * towards the top.
 */
#include "textcomposer/base/exchange/RecordRemoval.h"

#include <algorithm>

namespace tessarine::texts {

namespace {

/// Last first, so that a removal leaves the rows of those to come as they are.
std::vector<TRecord*> textRecordsBackwards(const TTextsFile& base) {
    // This list is a copy, so removals do not disturb the loop over it. Emptied folders hold no
    // records, so the pointers still to come stay valid.
    std::vector<TRecord*> records = base.records();
    std::erase_if(records, [](const TRecord* record) { return record->kind() != ItemKind::TextRecord; });
    std::ranges::reverse(records);
    return records;
}

bool isUnused(const TRecord& record, const QSet<int>& usedIds) {
    // Only the direct parent counts, not a system folder further up.
    return record.parentItem()->kind() == ItemKind::SystemFolder && !usedIds.contains(record.id);
}

void removeEmptyFolder(TTreeModel& model, const TTextDirectory& folder) {
    // Read before the removal, after which the folder can no longer be asked.
    const TTextDirectory* parent = folder.parentItem();
    if (folder.childCount() == 0 && folder.kind() != ItemKind::UntranslatableFolder && model.removeItem(folder))
        removeEmptyFolder(model, *parent);
}

} // namespace

void deleteTexts(TTextsFile& base, const QSet<int>& ids) {
    for (const TRecord* record : textRecordsBackwards(base)) {
        // Taken while the record still exists, because the folder is needed after it is gone.
        const TTextDirectory& folder = *record->parentItem();
        if (ids.contains(record->id) && base.model().removeItem(*record))
            removeEmptyFolder(base.model(), folder);
    }
}

QStringList unusedSystemTexts(const TTextsFile& base, const QSet<int>& usedIds) {
    QStringList paths;
    for (const TRecord* record : textRecordsBackwards(base)) {
        // Prepending turns the backward walk round, so the paths come in the order of the base.
        if (isUnused(*record, usedIds))
            paths.prepend(record->path() + record->name());
    }
    return paths;
}

bool deleteUnusedSystemTexts(TTextsFile& base, const QSet<int>& usedIds) {
    bool removed = false;
    for (const TRecord* record : textRecordsBackwards(base)) {
        const TTextDirectory& folder = *record->parentItem();
        if (!isUnused(*record, usedIds))
            continue;
        // Unlike deleteTexts, this does not go through removeItem, which may refuse a record.
        base.model().removeEvenIfProtected(*record);
        removeEmptyFolder(base.model(), folder);
        removed = true;
    }
    return removed;
}

} // namespace tessarine::texts
