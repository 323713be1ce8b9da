#pragma once

#include "viewer/economy/common/Widget.h"
#include "viewer/economy/items/Inventory.h"

namespace tessarine::viewer::economy {

/// Fills the buy, sell and craft windows and the VIP table that an items window names.
class ItemWindows {
public:
    /// Each ingredient has an icon and a text.
    static constexpr int kCellsPerIngredient = 2;

    ItemWindows(GObject& window, const Inventory& inventory) : m_window(window), m_ui(window), m_inventory(inventory) {}

    // These two leave out what may change while the window is open.
    void fillBuy(const ItemInfo& item, bool forceUse) const;
    void fillSell(const ItemInfo& item) const;

    void fillCraft(const ItemInfo& item) const;
    void appendVipItems() const;
    /// The image of the currency in which a price is shown.
    [[nodiscard]] int currencyIcon(Price price) const;

private:
    GObject& m_window;
    Widgets m_ui;
    const Inventory& m_inventory;
};

} // namespace tessarine::viewer::economy
