#pragma once

#include "viewer/economy/items/rows/ItemRow.h"

namespace tessarine::viewer {

/// A row of the list of what the player owns. An item that has run out is faded.
class GEInventoryItem : public ItemRow {
public:
    static constexpr ClassInfo kClass{"GEInventoryItem", "einventoryitem", TypeCode{55}};
    enum class State { Idle, Use, Sell };

    using ItemRow::ItemRow;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

protected:
    std::vector<std::string_view> rowButtons() const override { return {"btnUse", "btnSell1"}; }
    std::string_view disabledButton(int row) override;
    void fillDetails(GEItems& window, const economy::ItemInfo& item) override;
    void act(GEItems& window, int row) override;
};

} // namespace tessarine::viewer
