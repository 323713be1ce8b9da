#pragma once

#include "viewer/core/scene/Keeper.h"
#include "viewer/economy/items/ItemTrade.h"
#include "viewer/economy/items/ItemWindows.h"

namespace tessarine::viewer {

/// The shop and the inventory: lists the economy's items in a table and drives the windows that trade them.
/// A position is that of a row in the list that is shown.
class GEItems : public IItems, public Keeper {
public:
    static constexpr ClassInfo kClass{"GEItems", "eitems", kType};
    enum class State {
        Idle,
        Filter,
        Inventory,
        Store,
        Craft,
        Buy,
        Use,
        BuyParam,
        AddParam,
        UseParam,
        Sell,
        HideParam,
        WindowParam,
        CancelParam,
        CraftItem,
        ShowCraftParam,
        IngredientClick,
        CraftRefresh,
        CustomFilter,
        FillVip
    };

    using IItems::IItems;
    const ClassInfo& classInfo() const override { return kClass; }
    StateNames stateNames() const override;

    void onLoaded() override;
    void start() override;
    void timer(float dt) override;
    void getResources(ResourceLists& lists) override;
    void setParam(std::string_view path, std::string_view value) override;

    int getItemCount(int id) override { return inventory().countOf(id); }
    std::vector<Stock> stock() override;
    bool addItem(int id, int amount) override;
    /// One that the player has paid for elsewhere.
    bool handOutItem(int id);
    bool takeItem(int id, bool asGift = false) override;
    bool useItemById(int id) override;
    void selectItemById(bool forceUse, int id) override;
    /// Sets "param" to an item. That button still buys it once a script has named another for its own command.
    void offerAt(GObject* button, int itemId);

    [[nodiscard]] IItemEconomy* economics() const { return getParamObject<IItemEconomy>("economics"); }
    [[nodiscard]] economy::ItemWindows windows() { return {*this, inventory()}; }
    [[nodiscard]] const economy::Inventory& inventory();
    /// Both are null when there is no such item.
    [[nodiscard]] economy::ItemInfoPtr findItem(int id);
    [[nodiscard]] economy::ItemInfoPtr getFilteredItem(int position);
    [[nodiscard]] bool isUsedUp(int id);
    /// Whether the store would not sell another to who has or had one.
    [[nodiscard]] bool isEnough(const economy::ItemInfo& item);
    /// Whether the player's level lets the item be bought.
    [[nodiscard]] bool isOnSale(const economy::ItemInfo& item) const;

    /// Whether a button of the window or of a row would do it.
    [[nodiscard]] bool canUse(const economy::ItemInfo& item);
    [[nodiscard]] bool canSell(const economy::ItemInfo& item);
    /// All of the purchases or none. For whoever asks for the item: without one that is used up, the player would be
    /// stuck.
    bool tryToBuyItemById(int id, int purchases = 1);
    /// As many of them as the player has.
    void takeItems(int id, int units);
    bool useItem(int position);
    /// What the last box held, once.
    [[nodiscard]] std::vector<int> takeReceived() { return m_trade.takeReceived(); }

    /// These three do nothing without an item.
    void showBuyWindow(const economy::ItemInfoPtr& item, bool forceUse);
    void showSellWindow(const economy::ItemInfoPtr& item);
    void showCraftWindow(const economy::ItemInfoPtr& item, bool open);

protected:
    void readParams() override;
    void enterState(int code) override;

private:
    void runListState(State entered);
    void runSelectionState(State entered);
    void runParamState(State entered);
    [[nodiscard]] int paramItem() const;
    [[nodiscard]] economy::ItemList list() const;
    void setList(economy::ItemList list);
    void applyFilter(std::function<bool(const economy::ItemInfo&)> isChosen);
    [[nodiscard]] std::vector<int> chosenItems();
    void applyFilterParam();
    /// False when there is no such filter.
    bool applyCustomFilter(int number);
    /// Shows it from this column and row on.
    void fillTable(int column = 0, int row = 0);
    void listStore();
    [[nodiscard]] bool isListed(int id, economy::ItemList list);
    void selectIngredient(const economy::ItemInfo& crafted);
    void showCraftWindowOf(int id, bool open);
    /// What the buy and the sell window say of an item.
    struct Offer {
        int itemId;
        bool canBuy;
        bool canSell;
        bool canUse;
        int missing;
        int owned;
        bool operator==(const Offer&) const = default;
    };
    [[nodiscard]] Offer offerOf(const economy::ItemInfo& item);
    /// The player may earn or buy what he lacks while a window is open. Its buttons go on with what was shown last.
    void followOffers();
    void showOffer(const economy::ItemInfo& item);
    void showSale(const economy::ItemInfo& item);
    void select(std::optional<int> id);
    /// That of the window whose button asks, or else the one selected last.
    [[nodiscard]] economy::ItemInfoPtr selectedItem();
    void noteShown(std::string_view window, const economy::ItemInfo& item);
    /// What is shown in a part of another window, or without one of its own, is what the buttons around it are about.
    void forgetAround(std::string_view window);
    /// Null when the object is none of the windows, or has shown nothing yet.
    [[nodiscard]] economy::ItemInfoPtr shownItem(const GObject& window);
    /// What the player comes back to when he closes the window above.
    [[nodiscard]] economy::ItemInfoPtr openItem(std::string_view window, const economy::ItemInfoPtr& otherwise);
    /// One object may serve as several of the windows.
    void endOfferIn(std::string_view window);
    void fillBuyWindow(const economy::ItemInfo& item, bool forceUse);
    void fillSellWindow(const economy::ItemInfo& item);
    /// Sells nothing of which the player has enough.
    void buy(const economy::ItemInfoPtr& item, economy::ItemTrade::Origin origin);
    bool use(const economy::ItemInfoPtr& item, economy::ItemTrade::Origin origin);

    economy::ItemStock m_stock{*this};
    economy::ItemTrade m_trade{*this, m_stock};
    std::function<bool(const economy::ItemInfo&)> m_isChosen = [](const economy::ItemInfo&) { return true; };
    /// The positions in the inventory of the items that are listed.
    std::vector<int> m_filtered;
    /// What was shown or listed last. Ids, since the list may change under an open window.
    std::optional<int> m_selectedId;
    /// Since the last frame.
    bool m_isJustSelected = false;
    /// Since the last frame: a script that asks for what can't be made doesn't mean the item that was shown before.
    bool m_isCraftRefused = false;
    /// The item of each window, by the window's id.
    std::map<int, int> m_shownItems;
    std::optional<int> m_craftItemId;
    std::optional<Offer> m_offer;
    std::optional<Offer> m_sale;
    Handle<GObject> m_offerButton;
    int m_offeredId = kNoId;
    /// A command has been given since "param" was set.
    bool m_isParamUsed = false;
    bool m_forceUse = false;
    bool m_fillPending = false;
};

} // namespace tessarine::viewer
