#pragma once

#include "viewer/widgets/table/lists/RowTemplate.h"

namespace tessarine::viewer {

namespace economy {
class Economy;
struct Collection;
} // namespace economy

/// A row of the economy's list of collections: the items, the chargers and the reward of one, and its trade-in button.
class GECollection : public RowTemplate {
public:
    static constexpr ClassInfo kClass{"GECollection", "ecollection", TypeCode{53}};
    enum class State { Idle, Collection, Chargers, Gift, Wish };

    using RowTemplate::RowTemplate;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void start() override;
    void getResources(ResourceLists& lists) override;
    /// While chargers are missing, the trade-in button wears the looks of the second one.
    void draw(IGRender& render) override;

protected:
    void enterState(int code) override;
    void fill(int row) override;
    std::vector<std::string_view> rowButtons() const override { return {"btnSell1"}; }
    std::string_view disabledButton(int row) override;

private:
    /// Both are null when there is none.
    [[nodiscard]] economy::Economy* core() const;
    [[nodiscard]] const economy::Collection* collectionAt(int row) const;
    void showReward(const economy::Collection& collection);
    void showChargers(const economy::Collection& collection);
    void showGiftButtons(const economy::Collection& collection);
    void offerItem(const economy::Collection& collection);
};

} // namespace tessarine::viewer
