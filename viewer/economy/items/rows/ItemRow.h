#pragma once

#include "viewer/economy/items/GEItems.h"
#include "viewer/widgets/table/lists/RowTemplate.h"

namespace tessarine::viewer {

/// What the rows of the items window's three lists share. Each of their states acts on the touched row and then
/// returns to "idle".
class ItemRow : public RowTemplate {
public:
    using RowTemplate::RowTemplate;

protected:
    void fill(int row) final;
    void enterState(int code) final;

    /// Shows what this kind of row has beside the name and the description.
    virtual void fillDetails(GEItems& window, const economy::ItemInfo& item) = 0;
    virtual void act(GEItems& window, int row) = 0;

    [[nodiscard]] GEItems* window() const { return getParamObject<GEItems>("eitems"); }
    [[nodiscard]] economy::Widgets ui() { return economy::Widgets(*this); }
};

} // namespace tessarine::viewer
