/*
 * Owns the nodes of the resource tree and keeps their order, while parent pointers lead from a
 * node up to its base and project. Changes to a visible tree are framed by observer calls, one
 * before and one after, so that a view can follow. Order is restored lazily: renames and drops
 * only clear `m_sorted`, and the next sorted insertion pays for the sort. Row numbers are likewise
 * cached and checked on use.
 */
#include "assetcomposer/base/TTreeItem.h"

#include "assetcomposer/base/FilesInUse.h"
#include "assetcomposer/base/TProject.h"
#include "assetcomposer/base/TRootBase.h"
#include "assetcomposer/base/TreeObserver.h"

#include <algorithm>

namespace tessarine::assets {

namespace {

/// Stands in while nobody watches the tree.
class NoObserver : public TreeObserver {
public:
    void aboutToInsert(TTreeItem&, int) override {}
    void inserted() override {}
    void aboutToRemove(TTreeItem&, int) override {}
    void removed() override {}
    void aboutToRearrange() override {}
    void rearranged() override {}
    void changed(TTreeItem&) override {}
};

bool comesBefore(const std::unique_ptr<TTreeItem>& left, const std::unique_ptr<TTreeItem>& right) {
    const bool leftIsFolder = left->isFolder();
    // Names compare by character code, so among folders Zebra comes before apple, and both come
    // before a resource named Alpha.
    return leftIsFolder != right->isFolder() ? leftIsFolder : left->name() < right->name();
}

} // namespace

bool TTreeItem::setName(const QString& name) {
    storeName(name);
    return true;
}

void TTreeItem::storeName(const QString& name) {
    if (name == m_name)
        return;
    m_name = name;
    // The item stays at its old row for now; `insertSorted` sorts the siblings before it next
    // searches them.
    if (m_parent)
        m_parent->m_sorted = false;
    notifyChanged();
}

void TTreeItem::mark() {
    m_marked = true;
    notifyChanged();
}

void TTreeItem::notifyChanged() {
    observer().changed(*this);
}

TTreeItem* TTreeItem::child(int row) const {
    return row >= 0 && row < childCount() ? m_children[row].get() : nullptr;
}

int TTreeItem::row() const {
    if (!m_parent)
        return 0;
    // Insertions and removals leave the hints of later siblings stale. One miss renumbers all
    // siblings, so asking each of them in turn costs a single pass. The -1 remains if the parent
    // does not list this item yet.
    if (m_parent->child(m_rowHint) != this) {
        m_rowHint = -1;
        for (int row = 0; row < m_parent->childCount(); ++row)
            m_parent->m_children[row]->m_rowHint = row;
    }
    return m_rowHint;
}

int TTreeItem::level() const {
    return m_parent ? m_parent->level() + 1 : 0;
}

bool TTreeItem::isWithin(const TTreeItem& ancestor) const {
    return this == &ancestor || (m_parent && m_parent->isWithin(ancestor));
}

TProject& TTreeItem::project() const {
    return m_parent ? m_parent->project() : static_cast<TProject&>(const_cast<TTreeItem&>(*this));
}

TRootBase& TTreeItem::rootBase() const {
    // The base is the item whose parent has no parent. The project itself must not ask, as it has
    // no parent to follow.
    return m_parent->m_parent ? m_parent->rootBase() : static_cast<TRootBase&>(const_cast<TTreeItem&>(*this));
}

TResourcesDir* TTreeItem::enclosingFolder() const {
    return static_cast<TResourcesDir*>(isFolder() ? const_cast<TTreeItem*>(this) : m_parent);
}

BaseContext& TTreeItem::context() const {
    return project().m_context;
}

TreeObserver& TTreeItem::observer() const {
    static NoObserver nobody;
    TreeObserver* observer = project().m_observer;
    return observer ? *observer : nobody;
}

QString TTreeItem::path() const {
    return m_parent->path();
}

QString TTreeItem::dir() const {
    const QString whole = path();
    // The search skips the leading slash: in "/main/menu/ui" it finds position 5 and the result is
    // "menu/ui/". For "/main" it finds none and the result is empty.
    const int endOfBase = whole.indexOf('/', 1);
    return endOfBase < 0 ? QString() : QString(whole.mid(endOfBase + 1) + '/');
}

QString TTreeItem::directory() const {
    return project().folder() + path();
}

bool TTreeItem::canMoveTo(const QString& directory) const {
    const QString current = m_parent->directory() + '/';
    return std::ranges::all_of(
        ownedFiles(), [&](const QString& file) { return isFreeForMove(current + file, directory + '/' + file); });
}

void TTreeItem::updateXml() {
    for (const auto& item : m_children)
        item->updateXml();
}

void TTreeItem::insertSorted(std::unique_ptr<TTreeItem> item) {
    if (!m_sorted) {
        observer().aboutToRearrange();
        sortChildren();
        observer().rearranged();
    }
    const auto place = std::ranges::upper_bound(m_children, item, comesBefore);
    item->m_parent = this;
    // Taken before the insertion, which invalidates `place` and empties `item`. An item equal to
    // others goes behind them.
    item->m_rowHint = static_cast<int>(place - m_children.begin());
    observer().aboutToInsert(*this, item->m_rowHint);
    m_children.insert(place, std::move(item));
    observer().inserted();
}

// Does not set the parent: the item must have been constructed with this one. No observer is told.
void TTreeItem::appendUnsorted(std::unique_ptr<TTreeItem> item) {
    m_children.push_back(std::move(item));
    m_sorted = false;
}

void TTreeItem::sortChildren() {
    std::ranges::stable_sort(m_children, comesBefore);
    m_sorted = true;
}

void TTreeItem::sortTree() {
    sortChildren();
    for (const auto& item : m_children)
        item->sortTree();
}

std::unique_ptr<TTreeItem> TTreeItem::release(int row) {
    // The item keeps its parent pointer, so `OnDelete` can still reach its base and project from
    // it.
    std::unique_ptr<TTreeItem> item = std::move(m_children[row]);
    m_children.erase(m_children.begin() + row);
    return item;
}

std::unique_ptr<TTreeItem> TTreeItem::takeChild(TTreeItem& item) {
    const int row = item.row();
    observer().aboutToRemove(*this, row);
    std::unique_ptr<TTreeItem> taken = release(row);
    observer().removed();
    return taken;
}

void TTreeItem::removeChild(TTreeItem& item, Files files) {
    takeChild(item)->OnDelete(files);
}

void TTreeItem::OnDelete(Files files) {
    // Going from the last child avoids shifting the others. The observer hears nothing of these,
    // as the whole branch has already left the tree.
    while (!m_children.empty())
        release(childCount() - 1)->OnDelete(files);
}

void TTreeItem::adoptChild(TTreeItem& item, int row) {
    observer().aboutToRearrange();
    std::unique_ptr<TTreeItem> moved = item.m_parent->release(item.row());
    moved->m_parent = this;
    // The row is limited after the item has left its old place, which matters within one parent:
    // moving A in A, B, C to row 3 is cut to 2 and gives B, C, A.
    m_children.insert(m_children.begin() + std::clamp(row, 0, childCount()), std::move(moved));
    m_sorted = false;
    observer().rearranged();
}

void TTreeItem::adoptChildrenOf(TTreeItem& other) {
    // Leaves `other` without children, so its own `OnDelete` cannot reach them. Deeper items need
    // no change, because their parents keep their addresses.
    m_children = std::exchange(other.m_children, {});
    m_sorted = other.m_sorted;
    for (const auto& item : m_children)
        item->m_parent = this;
}

} // namespace tessarine::assets
