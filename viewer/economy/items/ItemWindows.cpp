/*
 * Writes an item's data into the named widgets of the buy, sell and craft windows, and adds the
 * player's paid items to a table. The widgets are reached through the window given at
 * construction. Held counts and craft progress come from the inventory, which is only read here,
 * so these methods can be called again whenever the display has to catch up.
 */
#include "viewer/economy/items/ItemWindows.h"

#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer::economy {

int ItemWindows::currencyIcon(Price price) const {
    return m_window.getParamInt(price.isInRes2() ? "res2priceico" : "res1priceico", kNoId);
}

void ItemWindows::fillBuy(const ItemInfo& item, bool forceUse) const {
    m_ui["buico"].keepImage(item.icon);
    m_ui["butxt"].showText(item.id);
    m_ui["budsc"].showText(item.id, Sense::Description);
    m_ui["buicoPrice"].showImage(currencyIcon(item.price));
    m_ui["buprice"].showAmount(item.price.shown());
    // The caller can have the use button shown for an item that isn't marked usable.
    m_ui["buuse"].setVisible(item.usable || forceUse);
    m_ui["buwillbuy"].showValue(item.unitsPerPurchase());
}

void ItemWindows::fillSell(const ItemInfo& item) const {
    m_ui["suico"].showImage(item.icon);
    m_ui["sutxt"].showText(item.id);
    m_ui["sudsc"].showText(item.id, Sense::Description);
    m_ui["suicoPrice"].showImage(currencyIcon(item.salePrice));
    m_ui["suprice"].showAmount(item.salePrice.shown());
    m_ui["suuse"].setVisible(item.usable);
}

void ItemWindows::fillCraft(const ItemInfo& item) const {
    const int percent = m_inventory.craftPercent(item);
    m_ui["cuico"].keepImage(item.icon);
    m_ui["cutxt"].showText(item.id);
    m_ui["cudsc"].showText(item.id, Sense::Closing);
    m_ui["cupercent"].showValue(percent);
    m_ui["cucraft"].enable(m_inventory.canCraft(item));
    GTable* table = m_ui["cutable"].emptiedTable();
    // Checked only here, so a window without this table still gets its texts, percentage and
    // button.
    if (!table)
        return;
    for (const ItemInfo::Ingredient& ingredient : item.ingredients) {
        table->addImageCell(pictureOf(m_window.engine(), ingredient.id));
        // With 2 held and 5 needed the cell reads "2/5".
        table->addTextCell(formatText("%d/%d", m_inventory.countOf(ingredient.id), ingredient.amount));
    }
}

// Unlike the craft table, this one isn't emptied first: rows that are already there stay, and a
// second call adds the items again.
void ItemWindows::appendVipItems() const {
    GTable* table = m_ui["vipTable"].table();
    // A copy, since a cell's template runs scripts.
    for (const Item& item : std::vector(m_inventory.all().begin(), m_inventory.all().end())) {
        if (table && item.info->giftKind == IItems::GiftKind::Paid && item.count > 0)
            addCountedCell(*table, item.info->icon, m_window.getParamInt("resdigits", kNoId), item.count);
    }
}

} // namespace tessarine::viewer::economy
