/*
 * Shows an owned item with its count, its sale price and the buttons that suit it, and acts on the
 * touched row. Selling goes through the sell window, while using either happens at once or, for an
 * item that has run out, switches the whole window to the store.
 */
#include "viewer/economy/items/rows/GEInventoryItem.h"

namespace tessarine::viewer {

StateNames GEInventoryItem::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Use, "use", "Uses the touched item"},
        {State::Sell, "sell", "Offers to sell the touched item"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

std::string_view GEInventoryItem::disabledButton(int row) {
    const economy::ItemInfoPtr item = window() ? window()->getFilteredItem(row) : nullptr;
    // With none left it leads to the store.
    return item && window()->hasItem(item->id) && !window()->canUse(*item) ? "btnUse" : "";
}

void GEInventoryItem::fillDetails(GEItems& window, const economy::ItemInfo& item) {
    const int count = window.getItemCount(item.id);
    ui()["ico"].showImage(item.icon);
    ui()["btnUse"].setVisible(item.usable);
    ui()["cnt"].showValue(count);
    // The row stays in place at a count of 0; only its opacity changes, to the window's "al_mis".
    setAlpha(count > 0 ? 1 : window.getParamFloat("al_mis"));
    ui()["icoPrice"].showImage(window.windows().currencyIcon(item.salePrice)).setVisible(item.sellable);
    ui()["price"].showAmount(item.salePrice.shown()).setVisible(item.sellable);
    ui()["btnSell1"].setVisible(item.sellable);
}

void GEInventoryItem::act(GEItems& window, int row) {
    const economy::ItemInfoPtr item = window.getFilteredItem(row);
    if (is(State::Sell)) {
        window.showSellWindow(item);
    } else if (is(State::Use) && item && !window.hasItem(item->id)) {
        // Runs before the window changes state, while the list is still the one that was touched.
        setStateObjects("nst_store");
        window.state(GEItems::State::Store);
    } else if (is(State::Use)) {
        window.useItem(row);
    }
}

} // namespace tessarine::viewer
