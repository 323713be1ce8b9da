/*
 * Turns lists of item ids into cells, fills tables with them and opens the window that belongs to
 * a cell. A cell carries a flag that tells collection items from inventory items, and this flag
 * decides which of two kinds of window opens. Because a click is resolved by position, open needs
 * the same list, in the same order, that fill was given.
 */
#include "viewer/economy/economics/views/ItemCells.h"

#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::economy {

ItemCells::Cells ItemCells::ofFinds(const std::vector<int>& collectionItems, const std::vector<int>& inventoryItems,
                                    const std::vector<Drop>& drops) const {
    Cells cells;
    for (const int id : collectionItems)
        cells.push_back({id, true});
    for (const int id : inventoryItems)
        cells.push_back({id});
    for (const Drop& drop : drops)
        cells.push_back({drop.id});
    // Collection items stay even if findItem does not know them; inventory items and drops are
    // dropped from the list in that case.
    std::erase_if(cells, [this](const ShownItem& cell) { return !cell.ofCollection && !m_economy.findItem(cell.id); });
    return cells;
}

ItemCells::Cells ItemCells::ofOutcome(bool merged) const {
    const Outcome& outcome = m_economy.session.outcome;
    Cells cells;
    const auto append = [&](const std::vector<int>& ids, bool ofCollection, bool merges) {
        // Merging the ids 7, 7 and 9 gives one cell for 7 with a count of 2 and one for 9 with a
        // count of 1. Unmerged, they give three cells with a count of 1.
        for (const int id : merges ? distinct(ids) : ids)
            cells.push_back({id, ofCollection, merges ? static_cast<int>(std::ranges::count(ids, id)) : 1});
    };
    append(outcome.collectionItems, true, merged);
    append(outcome.inventoryItems, false, merged);
    // Drops keep one cell per piece, even in a merged list.
    append(outcome.drops, false, false);
    return cells;
}

void ItemCells::fill(const Widget& widget, const Cells& cells) const {
    GTable* table = widget.emptiedTable();
    if (!table)
        return;
    // The loop runs over a copy, so a change to the caller's list while the cells are added, for
    // instance to the session's preview cells, cannot break it.
    for (const ShownItem& cell : Cells(cells)) {
        // A single piece is passed without a count, so only cells for two or more carry one.
        addCountedCell(*table, pictureOf(m_economy.engine, cell.id), m_economy.object.getParamInt("resdigits", kNoId),
                       cell.count > 1 ? std::optional(cell.count) : std::nullopt);
    }
}

void ItemCells::open(const Cells& cells, int position) const {
    const ShownItem* cell = elementAt(cells, position);
    if (cell && cell->ofCollection)
        openCollectionItem({cell->id, m_economy.model.collections.findCollectionOfItem(cell->id)});
    else if (cell)
        openInventoryItem(cell->id);
}

void ItemCells::showCollectionItem(CollectionItem item, const std::string& ending) const {
    const Widgets& ui = m_economy.ui;
    // Noted so that a search without tasks looks for the item that was opened last.
    m_economy.session.collectionItem = item.id;
    ui["icocolitem" + ending].showPicture(item.id);
    ui["txtcolitem" + ending].showText(item.id);
    ui["dsccolitem" + ending].showText(item.id, Sense::Description);
    // An item without a known collection leaves the name text as it was.
    if (const Collection* collection = m_economy.model.collections.at(item.collection))
        ui["txtcolname" + ending].showText(collection->name);
    ui["wndcolitem" + ending].enter("open");
}

void ItemCells::openCollectionItem(CollectionItem item) const {
    showCollectionItem(item, "");
}

void ItemCells::openInventoryItem(int id) const {
    if (!m_economy.findItem(id))
        return;
    m_economy.ui["icoinvitem"].showPicture(id);
    m_economy.ui["txtinvitem"].showText(id);
    m_economy.ui["dscinvitem"].showText(id, Sense::Description);
    m_economy.ui["wndinvitem"].enter("open");
}

void ItemCells::openClicked(const Session::CollectionClick& click) const {
    const Collection* collection = m_economy.model.collections.at(click.collection);
    if (!collection)
        return;
    // No position means that the click missed the inner table, so the reward is meant. It counts
    // as a collection item exactly when findItem does not know it.
    if (!click.position) {
        if (collection->rewardItem >= 0)
            open({{collection->rewardItem, !m_economy.findItem(collection->rewardItem)}}, 0);
    } else if (const Collection::Entry* item = elementAt(collection->items, *click.position)) {
        const bool findable = m_economy.model.findableItems().contains(item->id);
        m_economy.ui["wndcolitemcb1"].setVisible(findable);
        m_economy.ui["wndcolitemcb2"].setVisible(!findable);
        // The collection comes from the click itself, so no lookup by item is needed here.
        showCollectionItem({item->id, click.collection}, "c");
    }
}

void ItemCells::openEffect(int position) const {
    // A position out of range gives an empty entry, whose item is null.
    const ItemInfoPtr item = valueAt(m_economy.model.effects.running(), position, {}).item;
    if (!item)
        return;
    // An effect may name an object that reacts to the inspection. If that widget exists it enters
    // the given state, otherwise the plain inventory window opens.
    if (const Widget listener = m_economy.ui[item->effect.onInspect.objectId])
        listener.enter(item->effect.onInspect.state);
    else
        openInventoryItem(item->id);
}

} // namespace tessarine::viewer::economy
