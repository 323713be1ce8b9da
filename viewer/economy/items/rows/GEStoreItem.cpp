/*
 * Shows an item for sale with its price, units per purchase and owned count, and opens the buy or
 * sell window for the touched row. Whether the window has the item on sale decides both the
 * picture and whether the buy button is disabled.
 */
#include "viewer/economy/items/rows/GEStoreItem.h"

namespace tessarine::viewer {

using namespace economy;

StateNames GEStoreItem::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Buy, "buy", "Offers to buy the touched item"},
        {State::Sell, "sell", "Offers to sell the touched item"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GEStoreItem::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    // Both pictures of an item are preloaded, since fillDetails() picks between them by whether it
    // is on sale at that moment. Without a window the loop runs over an empty span.
    for (const Item& item : window() ? window()->inventory().all() : std::span<const Item>()) {
        preload(lists, iconOf(*item.info, true));
        preload(lists, iconOf(*item.info, false));
    }
}

int GEStoreItem::iconOf(const ItemInfo& item, bool onSale) const {
    // An item on sale and a missing "iconinddis" both give -1, which skips the locked picture.
    // With "iconinddis" 3, an item that isn't on sale shows its picture of kind 3, or the one of
    // kind "iconind" if it has none of kind 3.
    const int lockedKind = onSale ? -1 : getParamInt("iconinddis", -1);
    const int locked = lockedKind >= 0 ? pictureOf(engine(), item.id, Picture{lockedKind}) : kNoId;
    return locked >= 0 ? locked : pictureOf(engine(), item.id, Picture{getParamInt("iconind", 1)});
}

std::string_view GEStoreItem::disabledButton(int row) {
    const ItemInfoPtr item = window() ? window()->getFilteredItem(row) : nullptr;
    return item && !window()->isOnSale(*item) ? "btnSell" : "";
}

void GEStoreItem::fillDetails(GEItems& window, const ItemInfo& item) {
    const int count = window.getItemCount(item.id);
    ui()["ico"].showImage(iconOf(item, window.isOnSale(item)));
    ui()["icoPrice"].showImage(window.windows().currencyIcon(item.price));
    ui()["price"].showAmount(item.price.shown());
    ui()["cnt"].showValue(item.unitsPerPurchase());
    ui()["btnSell1"].setVisible(item.sellable && count > 0);
    ui()["cntHave"].showAmount(count);
    ui()["discount"].setVisible(window.economics() && window.economics()->getPurchaseMultiplier() > 1);
}

void GEStoreItem::act(GEItems& window, int row) {
    if (is(State::Buy))
        window.showBuyWindow(window.getFilteredItem(row), false);
    else if (is(State::Sell))
        window.showSellWindow(window.getFilteredItem(row));
}

} // namespace tessarine::viewer
