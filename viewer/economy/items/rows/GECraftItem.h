#pragma once

#include "viewer/economy/items/rows/ItemRow.h"

namespace tessarine::viewer {

/// A row of the list of items that can be crafted.
class GECraftItem : public ItemRow {
public:
    static constexpr ClassInfo kClass{"GECraftItem", "ecraftitem", TypeCode{86}};
    enum class State { Idle, Craft };

    using ItemRow::ItemRow;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

protected:
    std::vector<std::string_view> rowButtons() const override { return {"btnMake"}; }
    void fillDetails(GEItems& window, const economy::ItemInfo& item) override;
    void act(GEItems& window, int row) override;
};

} // namespace tessarine::viewer
