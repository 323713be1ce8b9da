#pragma once

#include "viewer/economy/items/IItemEconomy.h"
#include "viewer/economy/items/ItemStock.h"

namespace tessarine::viewer::economy {

/// Buys, sells, uses and crafts the items of one window. Each operation tells whether it took place, and changes
/// nothing otherwise.
class ItemTrade {
public:
    /// An item that the player picks in a list also has the economy show its values anew.
    enum class Origin { List, Id };

    ItemTrade(IItems& window, ItemStock& stock) : m_window(window), m_stock(stock) {}

    /// Makes that many purchases, or none when the player cannot pay for them all.
    bool buy(const ItemInfoPtr& item, Origin origin, int purchases = 1);
    /// What was used up as an object of the scene is gone.
    [[nodiscard]] bool canSell(const ItemInfo& item) const;
    bool sell(const ItemInfoPtr& item);
    /// Not for nothing: it does something now, or somebody waits for it.
    [[nodiscard]] bool canUse(const ItemInfo& item, Origin origin) const;
    bool use(const ItemInfoPtr& item, Origin origin);
    bool craft(const ItemInfoPtr& item);
    /// One that was paid for elsewhere, with its object of the scene.
    bool handOut(int id);
    /// One that was found or won, whose object a script brings. Those of a negative amount can always be had again.
    bool add(int id, int amount) { return change(&ItemStock::add, id, amount); }
    bool takeAway(int id, int amount) { return change(&ItemStock::take, id, amount); }
    /// Takes it for what it does.
    bool spend(int id, int amount);
    /// Whether its object is just being put into the inventory. A script may tell of it as of one that was found.
    [[nodiscard]] bool isHandingOut(const ItemInfo& item) const {
        return m_placing != kNoId && m_stock.objectOf(item) == m_placing;
    }
    /// What was used up as an object of the scene is no longer had, and the next one goes into the inventory. Looks for
    /// one such item.
    void replaceUsedObject();
    /// At a visit, which begins anew what stays in the scene: the next one takes its place. An update of the game may
    /// also have given an item another object, or its first.
    void replaceLeftObjects();

    /// What the last box held, once.
    [[nodiscard]] std::vector<int> takeReceived() { return std::exchange(m_received, {}); }

private:
    /// Of a pack, that of what it holds.
    [[nodiscard]] ItemInfoPtr infoOf(int id) const {
        const Item* item = m_stock.inventory().findHeld(id);
        return item ? item->info : nullptr;
    }
    /// The object of the scene leaves the inventory with the last one.
    bool change(bool (ItemStock::*how)(int, int), int id, int amount);
    /// A pack is asked for as what it holds.
    [[nodiscard]] bool isAwaited(int usedId) const;
    [[nodiscard]] IItemEconomy* economy() const { return m_window.getParamObject<IItemEconomy>("economics"); }
    void openBox(const ItemInfo& box);
    [[nodiscard]] int inventoryId() const { return m_window.getParamInt("inv", kNoId); }
    [[nodiscard]] bool isHeld(int objectId) const;
    /// What lies in the inventory object is the player's item, whoever has put it there.
    void noteFoundObjects();
    /// How many of the player's have left the inventory object. They can't be sold.
    [[nodiscard]] int usedObjects(const ItemInfo& item) const;
    /// Those of them that don't stay in the scene.
    [[nodiscard]] int goneObjects(const ItemInfo& item) const;
    void tellInventory(std::string_view state, int objectId) const;
    void placeBoughtObject(const ItemInfo& item, int usedBefore);
    void removeSoldObject(int objectId, int usedBefore) const;

    IItems& m_window;
    ItemStock& m_stock;
    std::vector<int> m_received;
    int m_placing = kNoId;
    /// The items used since somebody last looked for used objects.
    std::vector<int> m_justUsed;
};

} // namespace tessarine::viewer::economy
