/*
 * Keeps a folder's children, which it owns, together with a second list of plain pointers to those
 * that are folders. Items enter through `appendChild` and leave through `takeChild`, which update
 * both lists and the parent pointer. Removal and sorting leave the remembered rows of the items
 * stale, and `TTreeItem::row` puts them right when asked.
 */
#include "textcomposer/base/tree/TTextDirectory.h"

#include "common/files/qt/NumberedName.h"
#include "textcomposer/base/tree/TTextRecord.h"

#include <algorithm>

namespace tessarine::texts {

QString TTextDirectory::iconName() const {
    if (kind() == ItemKind::UntranslatableFolder)
        return "folder-untranslatable";
    if (kind() == ItemKind::SystemFolder)
        return "folder-system";
    return isTopFolder() ? "texts-base" : "folder";
}

TTreeItem* TTextDirectory::child(int row) const {
    return row >= 0 && row < childCount() ? m_children[row].get() : nullptr;
}

TTextDirectory* TTextDirectory::folder(const QString& name) const {
    const auto found = std::ranges::find(m_folders, name, &TTreeItem::name);
    return found == m_folders.end() ? nullptr : *found;
}

// A folder of the same kind does not count as taken, so the name then comes back unchanged. Each
// numbered name is tested again, since that one may be in use too.
QString TTextDirectory::distinctFolderName(const QString& name, ItemKind kind) const {
    const auto isTaken = [&](const QString& wanted) {
        return std::ranges::any_of(
            m_folders, [&](const TTextDirectory* other) { return other->kind() != kind && other->name() == wanted; });
    };
    QString free = name;
    while (isTaken(free))
        free = nextNumberedName(free);
    return free;
}

std::vector<TRecord*> TTextDirectory::records() const {
    std::vector<TRecord*> records;
    collectRecords(records);
    return records;
}

void TTextDirectory::collectRecords(std::vector<TRecord*>& records) const {
    for (const auto& item : m_children) {
        if (item->isFolder())
            static_cast<const TTextDirectory&>(*item).collectRecords(records);
        else
            records.push_back(static_cast<TRecord*>(item.get()));
    }
}

void TTextDirectory::appendChild(std::unique_ptr<TTreeItem> item) {
    item->m_parent = this;
    // Must be read before the item is added: with three children the new one gets row 3.
    item->m_row = childCount();
    if (item->isFolder())
        m_folders.push_back(static_cast<TTextDirectory*>(item.get()));
    m_children.push_back(std::move(item));
}

// Ownership passes to the caller. A row outside the children makes `at` throw, before anything has
// changed.
std::unique_ptr<TTreeItem> TTextDirectory::takeChild(int row) {
    std::unique_ptr<TTreeItem> item = std::move(m_children.at(row));
    m_children.erase(m_children.begin() + row);
    if (item->isFolder())
        std::erase(m_folders, item.get());
    item->m_parent = nullptr;
    return item;
}

void TTextDirectory::sortChildren() {
    // Stable, so names that differ only in case keep their order. `m_folders` is not sorted and
    // stays in order of arrival.
    std::ranges::stable_sort(m_children, [](const auto& left, const auto& right) {
        if (left->isFolder() != right->isFolder())
            return left->isFolder();
        return left->name().compare(right->name(), Qt::CaseInsensitive) < 0;
    });
}

bool TTextDirectory::canRemoveChild(int row) const {
    const TTreeItem* item = child(row);
    const auto* text = dynamic_cast<const TTextRecord*>(item);
    // In a system folder only such records may go, url records among them; system texts and
    // subfolders stay.
    const bool isWritersOwn = item && !item->isFolder() && !(text && text->isSystemText());
    if (!item || (kind() == ItemKind::SystemFolder && !isWritersOwn))
        return false;
    const bool special = item->isFolder() && item->kind() != ItemKind::Folder;
    // The question is whether the parent of this folder is the top one. For top/A/special the call
    // on A sees the top folder and allows it; for top/special the call on the top folder sees the
    // base itself and refuses.
    return !special || parentItem()->isTopFolder();
}

} // namespace tessarine::texts
