#pragma once

#include "viewer/economy/items/ItemInfo.h"

#include <functional>
#include <unordered_map>

namespace tessarine::viewer::economy {

enum class ItemList { Inventory, Store, Craft };

/// An item and what the player has of it.
struct Item {
    /// What has hidden it for good, whatever its design says.
    enum class Gone { Unknown = -1, No = 0, HiddenByScript = 1, UsedUp = 2 };

    ItemInfoPtr info;
    int count = 0;
    Gone gone = Gone::No;

    [[nodiscard]] ItemInfo::Hidden hidden() const {
        return gone == Gone::No ? info->hidden : ItemInfo::Hidden::Everywhere;
    }
    /// The count, or for an item that is hidden -1 or -2. One that is owned and hidden by design keeps its count.
    [[nodiscard]] int savedValue() const;
    /// Older games have not saved what has hidden it.
    void restore(int saved, Gone savedGone = Gone::Unknown);
    /// Whether it could be had only once, and has been.
    [[nodiscard]] bool isUsedUp() const { return gone == Gone::UsedUp && count <= 0; }
    /// It can be had only once, or one at a time. Nobody is to pay for another.
    [[nodiscard]] bool isEnough() const {
        return isUsedUp() || (info->uniqueness != ItemInfo::Uniqueness::Ordinary && count > 0);
    }
    [[nodiscard]] bool isListed(ItemList list) const;
    /// Whether the player may get one more, from the store or elsewhere.
    [[nodiscard]] bool canHaveMore() const { return hidden() != ItemInfo::Hidden::Everywhere && !isEnough(); }
    /// What the player has again is no longer used up. `units` may be negative.
    void add(int units);
    /// The last unit of an item that is had only once hides it.
    void consume(int units);
    void hide();

private:
    [[nodiscard]] bool isHadOnce() const { return info->uniqueness == ItemInfo::Uniqueness::OnlyOnce; }
};

/// All items of a game, in the designer's order.
class Inventory {
public:
    Inventory() = default;
    explicit Inventory(const std::vector<ItemInfoPtr>& definitions);

    [[nodiscard]] std::span<Item> all() { return m_items; }
    [[nodiscard]] std::span<const Item> all() const { return m_items; }
    /// The first item of an id; null without one.
    [[nodiscard]] Item* find(int id);
    [[nodiscard]] const Item* find(int id) const;
    /// What the player has of it: of a pack, what that holds.
    [[nodiscard]] const Item* findHeld(int id) const;
    [[nodiscard]] int countOf(int id) const;
    /// Whether the player can see and owns something that gives energy.
    [[nodiscard]] bool hasFood() const;
    /// How much of an item's ingredients the player owns.
    [[nodiscard]] int craftPercent(const ItemInfo& item) const;
    [[nodiscard]] bool canCraft(const ItemInfo& item) const {
        return craftPercent(item) >= kPercent && find(item.id)->canHaveMore();
    }
    /// The positions of the chosen items that a list shows. `withMissing` appends those of the inventory that ran out.
    [[nodiscard]] std::vector<int> listed(ItemList list, bool withMissing,
                                          const std::function<bool(const ItemInfo&)>& isChosen) const;

private:
    std::vector<Item> m_items;
    std::unordered_map<int, std::size_t> m_positions;
    std::vector<std::size_t> m_food;
};

} // namespace tessarine::viewer::economy
