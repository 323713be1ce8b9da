#pragma once

#include "viewer/economy/common/Elements.h"
#include "viewer/economy/common/PlayerValues.h"
#include "viewer/economy/items/Inventory.h"

namespace tessarine::viewer::economy {

/// The inventory of an items window, kept in step with the player's values: every change is written at once.
class ItemStock {
public:
    explicit ItemStock(GObject& window) : m_window(window), m_values(window.engine()) {}

    /// Takes the "item" elements of an economy's parameters.
    void define(const GData& economyParams);
    void loadItems();
    /// Whether the player has ever met the items.
    [[nodiscard]] bool isSaved() { return m_values.element().findChild(tag()) != nullptr; }
    /// Of the current player, as with all that follow.
    [[nodiscard]] const Inventory& inventory();

    /// These three are false when there is no such item, and `take` also when the player has none. Of a pack he gets
    /// what it holds.
    bool add(int id, int amount);
    bool take(int id, int units = 1);
    bool hide(int id);
    /// How often an object of the scene was put into an inventory as an item, and not sold again. The last one may
    /// still be there; those before were used up.
    [[nodiscard]] int timesPlaced(int objectId, int inventoryId);
    void notePlaced(int objectId, int inventoryId, int times);
    /// Whether there is any such object. Few games have one, and asking each item takes long.
    [[nodiscard]] bool hasPlaced();
    /// The object of the scene that came with an item when it was bought or made. For one that was found, its own.
    [[nodiscard]] int broughtObject(const ItemInfo& item) {
        return stored().getInt(numbered("b", item.id), item.sceneObjectId);
    }
    /// The one that an item names, or else the one that it brought before an update.
    [[nodiscard]] int objectOf(const ItemInfo& item) {
        return item.sceneObjectId >= 0 ? item.sceneObjectId : broughtObject(item);
    }
    /// What the player has that brings an object of the scene. Items may share one; those that name it come first.
    [[nodiscard]] std::vector<Item> ownedWith(int objectId);
    [[nodiscard]] int countWith(int objectId);
    void noteBrought(const ItemInfo& item) { put(stored(), numbered("b", item.id), objectOf(item)); }
    /// Gives the new number of purchases.
    int countPurchase();

private:
    [[nodiscard]] std::string tag() const { return numbered("eitems", m_window.id()); }
    [[nodiscard]] GData& stored() { return m_values.element().addChild(tag(), true); }
    void followPlayer();
    void loadOldForm(const std::string& values);
    void unpack();
    void saveItems();
    void write(GData& stored, const Item& item);
    void changed(const Item& item);
    void updateHaveEnergy();

    GObject& m_window;
    PlayerValues m_values;
    Inventory m_inventory;
    int m_purchaseCount = 0;
};

} // namespace tessarine::viewer::economy
