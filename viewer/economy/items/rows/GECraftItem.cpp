/*
 * Shows a craftable item's icon and how far its crafting has got in percent, and in its "craft"
 * state opens the craft window for the touched row's item.
 */
#include "viewer/economy/items/rows/GECraftItem.h"

namespace tessarine::viewer {

StateNames GECraftItem::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::Craft, "craft", "Shows how to make the touched item"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GECraftItem::fillDetails(GEItems& window, const economy::ItemInfo& item) {
    ui()["ico"].showImage(item.icon);
    ui()["cnt"].showValue(window.inventory().craftPercent(item));
}

void GECraftItem::act(GEItems& window, int row) {
    if (is(State::Craft))
        window.showCraftWindow(window.getFilteredItem(row), true);
}

} // namespace tessarine::viewer
