#pragma once

#include "viewer/economy/items/rows/ItemRow.h"

namespace tessarine::viewer {

/// A row of the list of items for sale. Its buy button is disabled in the rows that are above the player's level.
class GEStoreItem : public ItemRow {
public:
    static constexpr ClassInfo kClass{"GEStoreItem", "estoreitem", TypeCode{54}};
    enum class State { Idle, Buy, Sell };

    using ItemRow::ItemRow;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void getResources(ResourceLists& lists) override;

protected:
    std::vector<std::string_view> rowButtons() const override { return {"btnSell", "btnSell1"}; }
    std::string_view disabledButton(int row) override;
    float rowAlpha() const override { return 1; }
    void fillDetails(GEItems& window, const economy::ItemInfo& item) override;
    void act(GEItems& window, int row) override;

private:
    [[nodiscard]] int iconOf(const economy::ItemInfo& item, bool onSale) const;
};

} // namespace tessarine::viewer
