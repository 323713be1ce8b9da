/*
 * Finds the next record that fits a request by laying the whole tree out as one list, turning it
 * round for a backward search and testing what follows the starting item. Nothing is remembered
 * between calls, so to go on, the caller passes the last find as the new start. The search does
 * not wrap round at the end.
 */
#include "textcomposer/base/tree/ItemFinder.h"

#include "textcomposer/base/tree/TTextRecord.h"
#include "textcomposer/base/tree/TUrlRecord.h"

#include <algorithm>

namespace tessarine::texts {

namespace {

void collectItems(const TTextDirectory& folder, std::vector<TTreeItem*>& items) {
    for (int row = 0; row < folder.childCount(); ++row) {
        // A folder goes in before its contents. It can never match, but it must be listed so that
        // a search can start from it.
        items.push_back(folder.child(row));
        if (items.back()->isFolder())
            collectItems(static_cast<const TTextDirectory&>(*items.back()), items);
    }
}

} // namespace

bool ItemFinder::matches(const QString& value) const {
    const Qt::CaseSensitivity sensitivity = m_request.caseSensitive ? Qt::CaseSensitive : Qt::CaseInsensitive;
    // Without this an empty value would match an empty search text.
    if (value.isEmpty())
        return false;
    return m_request.wholeText ? value.compare(m_request.text, sensitivity) == 0
                               : value.contains(m_request.text, sensitivity);
}

// The casts rely on the caller having ruled out folders. Arabic is searched as it was typed,
// because `StoredText::text` prefers that to the shaped form.
bool ItemFinder::matchesContent(const TTreeItem& record) const {
    const auto matchesText = [this](const QString& value) { return matches(value); };
    if (record.kind() == ItemKind::UrlRecord)
        return std::ranges::any_of(static_cast<const TUrlRecord&>(record).urls, matchesText);
    return std::ranges::any_of(static_cast<const TTextRecord&>(record).languages, [&](const auto& language) {
        return std::ranges::any_of(language.second.fields, matchesText, &StoredText::text);
    });
}

bool ItemFinder::matches(const TTreeItem& item) const {
    if (item.isFolder())
        return false;
    // The whole number must be equal, whatever `wholeText` says: 12 does not find 123.
    if (m_request.mode == FindMode::Id)
        return static_cast<const TRecord&>(item).id == m_request.text.toLongLong();
    return m_request.mode == FindMode::Name ? matches(item.name()) : matchesContent(item);
}

TTreeItem* ItemFinder::findNext(const TTextDirectory& root) const {
    std::vector<TTreeItem*> items;
    collectItems(root, items);
    if (!m_request.forward)
        std::ranges::reverse(items);
    // A null start, or one that is not in the tree, is not found, and the search takes in the
    // whole list. With A, B, C and start B, a forward search tests C and a backward one tests A.
    const auto start = std::ranges::find(items, m_request.start);
    const auto found = std::find_if(start == items.end() ? items.begin() : start + 1, items.end(),
                                    [this](const TTreeItem* item) { return matches(*item); });
    return found == items.end() ? nullptr : *found;
}

} // namespace tessarine::texts
