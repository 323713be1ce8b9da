#pragma once

#include "viewer/core/services/IEconomy.h"
#include "viewer/economy/items/ItemInfo.h"

namespace tessarine::viewer {

/// What the items window asks of the economy beyond what everybody does.
class IItemEconomy : public IEconomy {
public:
    using IEconomy::IEconomy;

    [[nodiscard]] economy::Price balance() { return {res1(), res2()}; }
    void pay(economy::Price price) {
        addRes1(economy::minus(0, price.res1), true);
        addRes2(economy::minus(0, price.res2), true);
    }
    /// How many units one purchase gives.
    [[nodiscard]] virtual int getPurchaseMultiplier() = 0;
    /// Reports a purchase, which was the player's `count`th.
    virtual void onItemBought(const economy::ItemInfo& item, int count) = 0;
    /// False when it would be used for nothing.
    [[nodiscard]] virtual bool hasUseFor(const economy::ItemInfo& item) = 0;
    virtual void onItemUsed(int id) = 0;
    virtual void activateItem(const economy::ItemInfoPtr& item) = 0;
    virtual void cancelItem(int id) = 0;
};

} // namespace tessarine::viewer
