/*
 * Keeps what the player has of each item and answers what can be listed, crafted or eaten. An Item
 * joins its shared definition to a count and a mark for why it is gone; both change together in
 * restore, add, consume and hide, and the mark outweighs the design's own hiding. The Inventory
 * holds the items in the order of their definitions. Its index by id and its list of food store
 * positions in that vector, which stay right because nothing is inserted or removed after
 * construction.
 */
#include "viewer/economy/items/Inventory.h"

#include <map>

namespace tessarine::viewer::economy {
namespace {

using Hidden = ItemInfo::Hidden;

} // namespace

bool Item::isListed(ItemList list) const {
    if (hidden() == Hidden::Everywhere)
        return false;
    if (list == ItemList::Inventory)
        return count > 0;
    if (list == ItemList::Craft)
        return !info->ingredients.empty();
    // In the store the design's hiding counts as well, and so does what the player may not have
    // twice.
    return hidden() != Hidden::InStore && canHaveMore();
}

int Item::savedValue() const {
    const bool isHidden = hidden() == Hidden::Everywhere || hidden() == Hidden::InStore;
    // With no units, hidden everywhere gives -1 and hidden in the store -2. An owned item that
    // only its design hides gives its count, say 3, but one with a mark gives -1.
    return isHidden && (count <= 0 || gone != Gone::No) ? -static_cast<int>(hidden()) : count;
}

void Item::restore(int saved, Gone savedGone) {
    count = std::max(saved, 0);
    // A known cause is taken as it is. Without one, -1 for an item that its design does not hide
    // everywhere must come from a mark, while -2 or a count means there was none.
    if (saved < 0 && savedGone != Gone::Unknown)
        gone = savedGone;
    else if (saved != -static_cast<int>(Hidden::Everywhere) || info->hidden == Hidden::Everywhere)
        gone = Gone::No;
    else // Nobody is to wait for ever for what he may have used up.
        gone = isHadOnce() ? Gone::UsedUp : Gone::HiddenByScript;
}

void Item::add(int units) {
    count = std::max(plus(count, units), 0);
    if (units > 0 && gone == Gone::UsedUp)
        gone = Gone::No;
}

void Item::consume(int units) {
    count = std::max(count - units, 0);
    if (count == 0 && isHadOnce())
        gone = Gone::UsedUp;
}

void Item::hide() {
    // An owned item that is had only once counts as used up, which add can lift later. The mark of
    // a script is one that add leaves alone.
    if (gone != Gone::UsedUp)
        gone = count > 0 && isHadOnce() ? Gone::UsedUp : Gone::HiddenByScript;
}

Inventory::Inventory(const std::vector<ItemInfoPtr>& definitions) {
    m_positions.reserve(definitions.size());
    for (const ItemInfoPtr& info : definitions) {
        // A repeated id keeps its first position, so find never reaches the later ones. The size
        // is the new item's position only until the item is pushed.
        m_positions.try_emplace(info->id, m_items.size());
        if (info->effect.energy > 0)
            m_food.push_back(m_items.size());
        m_items.push_back({info, info->startCount});
    }
}

const Item* Inventory::find(int id) const {
    const auto found = m_positions.find(id);
    return found != m_positions.end() ? &m_items[found->second] : nullptr;
}

Item* Inventory::find(int id) {
    return const_cast<Item*>(std::as_const(*this).find(id));
}

const Item* Inventory::findHeld(int id) const {
    const Item* item = find(id);
    return item ? find(item->info->usedId()) : nullptr;
}

int Inventory::countOf(int id) const {
    const Item* item = find(id);
    return item ? item->count : 0;
}

bool Inventory::hasFood() const {
    return std::ranges::any_of(m_food, [this](std::size_t position) {
        return m_items[position].count > 0 && m_items[position].hidden() != Hidden::Everywhere;
    });
}

int Inventory::craftPercent(const ItemInfo& item) const {
    // An ingredient that is named twice must not be counted twice.
    std::map<int, std::int64_t> neededOfEach;
    for (const ItemInfo::Ingredient& ingredient : item.ingredients)
        neededOfEach[ingredient.id] += ingredient.amount;
    std::int64_t needed = 0;
    std::int64_t owned = 0;
    for (const auto& [id, amount] : neededOfEach) {
        needed += amount;
        // Units beyond the need do not make up for another ingredient. With 5 of 2 and 1 of 2 the
        // player owns 3 of 4.
        owned += std::min<std::int64_t>(countOf(id), amount);
    }
    // Rounds down, so the full percentage needs every unit. Without ingredients it is 0, which
    // keeps canCraft false.
    return needed > 0 ? static_cast<int>(kPercent * owned / needed) : 0;
}

std::vector<int> Inventory::listed(ItemList list, bool withMissing,
                                   const std::function<bool(const ItemInfo&)>& isChosen) const {
    std::vector<int> positions;
    const auto append = [&](auto passes) {
        for (std::size_t position = 0; position < m_items.size(); ++position) {
            if (passes(m_items[position]) && isChosen(*m_items[position].info))
                positions.push_back(static_cast<int>(position));
        }
    };
    // The first pass takes only owned items for the inventory and the second only those without
    // units, so no position comes twice.
    append([list](const Item& item) { return item.isListed(list); });
    if (list == ItemList::Inventory && withMissing)
        append([](const Item& item) { return item.hidden() <= Hidden::No && item.count <= 0; });
    return positions;
}

} // namespace tessarine::viewer::economy
