/*
 * Fills the list of collections and the windows of a single collection from the model, through
 * widgets that are looked up by parameter name. A click in the list is only noted in the session,
 * so that its window can open later. The charger window leaves its collection's index there too,
 * where the map's search for a charger picks it up. The session also keeps the ids of the parts
 * that were hidden for lack of a charger, so that a later call can bring back just those. Windows
 * enter their "open" state after their contents are set.
 */
#include "viewer/economy/economics/views/CollectionWindows.h"

#include "viewer/economy/economics/play/CollectionTrade.h"
#include "viewer/widgets/basic/text/GText.h"
#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::economy {
namespace {

/// A table of items with a second row has each item's name above its image.
int cellsPerItem(const GObject& table) {
    return table.getParamInt("rows") > 1 ? 2 : 1;
}

} // namespace

void CollectionWindows::fillCollectionsWindow(int itemId, int name) const {
    const Widget rowTemplate = m_ui["collTemplate"];
    GTable* table = rowTemplate ? m_ui["collTable"].emptiedTable() : nullptr;
    if (!table)
        return;
    Collections& collections = m_economy.model.collections;
    // Sorting comes first, since the rows below are translated to collections by indexOfRow.
    collections.sort(m_economy.object.getParamInt("colsort") != 0);
    const int count = countOf(collections.all());
    addTemplateCells(*table, *rowTemplate.object(), count);
    int selected = 0;
    for (int row = 0; row < count; ++row) {
        const Collection& collection = *collections.at(collections.indexOfRow(row));
        const bool isNamed = name >= 0 && collection.name == name;
        // A count of 0 matches too, so a collection is found by an item of which the player has
        // none yet. A later match overwrites an earlier one.
        if (isNamed || (itemId >= 0 && collection.countOfItem(itemId) >= 0))
            selected = row;
        // The first item of the named collection becomes the session's item, which a search
        // without tasks then looks for.
        if (isNamed && !collection.items.empty())
            m_economy.session.collectionItem = collection.items.front().id;
    }
    // An empty list has no cell for row 0, and the table then scrolls to its origin.
    const TableCell* cell = table->cellOfIndex(selected);
    scrollTo(*table, cell ? cell->column : 0, cell ? cell->row : 0);

    if (auto* heading = dynamic_cast<GText*>(m_ui["colHdr"].object())) {
        heading->setVariableInt("colTotal", count);
        heading->setVariableInt("colCompleted", collections.countCompletedCollections());
        heading->init();
    }
}

void CollectionWindows::noteClick(GObject* sender) const {
    // Read now: the table inside the row is filled anew for every row that is drawn.
    Session::CollectionClick click{m_economy.model.collections.indexOfRow(m_ui["collTable"].touchedCell())};
    // The position stays unset if the sender is no table, and openClicked takes that as a click on
    // the reward. In a table with two cells per item, cells 4 and 5 both give item 2. A table
    // without a touched cell gives -1.
    if (const auto* table = dynamic_cast<GTable*>(sender))
        click.position = table->touchedCellIndex() >= 0 ? table->touchedCellIndex() / cellsPerItem(*table) : -1;
    m_economy.session.delayedClick = click;
}

void CollectionWindows::fillFoundItemTable(const Collection& collection, const Widget& widget, int foundId,
                                           bool withCounts) const {
    // A copy, because the swap below must not change the order inside the collection itself.
    std::vector<Collection::Entry> items = collection.items;
    GTable* table = widget.emptiedTable();
    if (!table)
        return;
    // With five items the found one trades places with index 2, with four items also with index 2.
    // If the id is not among the items, the order stays as it is.
    if (Collection::Entry* found = elementAt(items, positionOf(items, foundId, &Collection::Entry::id)))
        std::swap(*found, items[items.size() / 2]);
    for (const Collection::Entry& item : items) {
        // The name has to be added directly before its image, as noteClick divides the cell index
        // by two.
        if (cellsPerItem(*table) > 1)
            table->addTextCell(m_economy.engine.getText(item.id));
        const int image = pictureOf(m_economy.engine, item.id);
        if (item.count > 0) {
            addCountedCell(*table, image, m_economy.object.getParamInt("resdigits", kNoId),
                           withCounts ? std::optional(item.count) : std::nullopt);
        } else if (TableCell* cell = table->addImageCell(image)) {
            cell->setMark(TableCell::kCrossed);
        }
    }
}

void CollectionWindows::showChargerWindow(int index, bool open) const {
    const Busy::Scope scope(m_economy.busy);
    const Collection* collection = m_economy.model.collections.at(index);
    if (!collection)
        return;
    // Set even when the window is only refreshed, because searchCharger reads the collection from
    // here.
    m_economy.session.chargedCollection = index;
    m_ui["wndchargerico"].showPicture(collection->rewardItem);
    m_ui["wndchargernm"].showText(collection->name);
    showChargers(*collection);
    const Price total = CollectionTrade(m_economy).priceOfMissing(*collection);
    m_ui["wndchargerres1"].showValue(total.res1);
    m_ui["wndchargerres2"].showValue(total.res2);
    // If nothing is left to pay for, the total equals an empty price and the button disappears.
    m_ui["wndchargerbutton"].setVisible(total != Price());
    // Without this flag the contents are renewed and the state of the window stays untouched.
    if (open)
        m_ui["wndcharger"].enter("open");
}

void CollectionWindows::showChargers(const Collection& collection) const {
    // Holds only the parts that this method has hidden itself. A part that was invisible for
    // another reason is not entered, and so is not shown by mistake later.
    std::set<int>& hidden = m_economy.session.hiddenParts;
    for (int number = 0; const GDataPtr& line : m_economy.object.params().findGroup("no_charger")) {
        // Lines and chargers are paired by position. With three lines and two chargers, the third
        // line gets kNoId and a count of 0.
        const Collection::Entry charger = valueAt(collection.chargers, number++, {kNoId, 0});
        const bool isUsed = m_economy.findItem(charger.id) != nullptr;
        // The attributes are read as widget ids whatever their names, so a new part in a line is
        // hidden and shown without a change here.
        for (const GData::Attribute& each : line->attrs()) {
            const int id = line->getInt(each.name, kNoId);
            const Widget part = m_ui[id];
            if (isUsed && hidden.erase(id) > 0) {
                part.setVisible(true);
            } else if (!isUsed && part && part.object()->visible) {
                part.setVisible(false);
                hidden.insert(id);
            }
        }
        // Has to follow the loop, which may just have made the buttons visible again; showCharger
        // then decides which of them really stay.
        if (isUsed)
            showCharger(*line, charger);
    }
}

void CollectionWindows::showCharger(const GData& line, Collection::Entry charger) const {
    // The item is used without a check, so the caller must have made sure that findItem knows the
    // charger.
    const ItemInfoPtr item = m_economy.findItem(charger.id);
    const auto part = [&](std::string_view key) { return m_ui[line.getInt(key, kNoId)]; };
    const int held = m_economy.itemCount(item->id);
    part("ico").showImage(item->icon);
    part("nm").showText(item->id);
    part("dsc").showText(item->id, Sense::Description);
    part("have").showValue(held);
    part("need").showValue(charger.count);
    part("res1").showValue(item->price.res1);
    part("res2").showValue(item->price.res2);
    // With 2 held of 5 needed, the search button shows, and the buy button too if the item is for
    // sale. With 5 of 5 both go and the "enough" part takes their place.
    part("buy").setVisible(held < charger.count && item->isForSale());
    part("search").setVisible(held < charger.count);
    part("enough").setVisible(held >= charger.count);
}

void CollectionWindows::showRewardWindow(const Collection& collection) const {
    m_ui["icocolrew"].showPicture(collection.rewardItem);
    m_ui["txtcolrew"].showText(collection.name);
    m_ui["cntres1colrew"].showValue(collection.reward.res1);
    m_ui["cntexpcolrew"].showValue(collection.rewardExp);
    m_ui["wndcolrew"].enter("open");
}

} // namespace tessarine::viewer::economy
