/*
 * Loads the player's items from his values and writes each change back to them. The definitions
 * have to be set before the load, which fills in counts and marks. Calls that touch the inventory
 * first check whether the values belong to another player and then load again, so that one
 * player's counts are not written to another. A change to an item asks for a save, rewrites the
 * attributes of that item and refreshes the parameter that tells whether there is food.
 */
#include "viewer/economy/items/ItemStock.h"

#include "viewer/core/options/SaveSoon.h"
#include "viewer/economy/common/Widget.h"

namespace tessarine::viewer::economy {

void ItemStock::define(const GData& economyParams) {
    m_inventory = Inventory(readGroup(economyParams, "item", [this](const GData& item) {
        return std::make_shared<const ItemInfo>(item, pictureOf(m_window.engine(), item.getInt("nm", kNoId)));
    }));
}

void ItemStock::followPlayer() {
    if (m_values.areAnothers())
        loadItems();
}

const Inventory& ItemStock::inventory() {
    followPlayer();
    return m_inventory;
}

void ItemStock::loadItems() {
    // Comes before the rest because unpack calls add, which asks followPlayer again while this
    // load is still running.
    m_values.noteLoad(stored().tag());
    const GData& values = stored();
    m_purchaseCount = values.getInt("bc");
    // The old form is a list in an attribute with the same name as the child element. It is
    // emptied after conversion, so later loads take the other branch.
    if (const std::string old = m_values.element().getStr(values.tag()); old.size() > 1) {
        loadOldForm(old);
    } else {
        for (Item& item : m_inventory.all()) {
            const int id = item.info->id;
            // Without a saved value the start count holds. A missing mark gives -1, which is
            // Gone::Unknown and leaves restore to work out the cause.
            item.restore(values.getInt(numbered("i", id), item.info->startCount),
                         static_cast<Item::Gone>(values.getInt(numbered("g", id), -1)));
        }
    }
    // Saved counts and start counts can both name packs, and a pack is never owned as such.
    unpack();
    // Scripts also ask for what a new game begins with.
    saveItems();
}

void ItemStock::loadOldForm(const std::string& values) {
    const std::span<Item> items = m_inventory.all();
    // The old values go by position and not by id, so they fit only while the order of the items
    // is the same.
    for (int position = 0; const int value : parseIntList(values)) {
        if (Item* item = elementAt(items, position++))
            item->restore(value);
    }
    // The new form is written before the old one is emptied, as the next load relies on one of
    // them.
    saveItems();
    m_values.element().setAttr(stored().tag(), "");
    if (GOptions* options = m_window.engine().options())
        (void)options->save(&m_window, CloudSave::No, "items save conversion to new format");
}

void ItemStock::unpack() {
    for (Item& pack : m_inventory.all()) {
        if (!pack.info->isPack() || pack.count <= 0)
            continue;
        // The count is cleared before add gives the contents, so the packs are opened only once.
        // Two packs of 5 become 10 units.
        const int packs = std::exchange(pack.count, 0);
        changed(pack);
        add(pack.info->id, packs);
    }
}

void ItemStock::saveItems() {
    GData& values = stored();
    // Of items that share an id only the first is ever changed, so its value is the one to keep.
    for (const Item& item : m_inventory.all()) {
        if (m_inventory.find(item.info->id) == &item)
            write(values, item);
    }
    put(values, "bc", m_purchaseCount);
    updateHaveEnergy();
}

void ItemStock::write(GData& stored, const Item& item) {
    if (!item.info->mirrorKey.empty())
        m_values.element().setValueInt(item.info->mirrorKey, item.savedValue());
    put(stored, numbered("i", item.info->id), item.savedValue());
    // The mark is kept only beside a negative value, since restore ignores it for a count.
    putOrRemove(stored, numbered("g", item.info->id),
                item.savedValue() < 0 ? std::to_string(static_cast<int>(item.gone)) : "");
    // Without units the object that the item brought is forgotten. Whoever still needs it must ask
    // objectOf before taking the last unit.
    if (item.count <= 0)
        stored.removeAttr(numbered("b", item.info->id));
}

void ItemStock::changed(const Item& item) {
    saveSoon(m_window.engine());
    write(stored(), item);
    updateHaveEnergy();
}

void ItemStock::updateHaveEnergy() {
    put(m_window.params(), "have_energy", m_inventory.hasFood() ? 1 : 0);
}

bool ItemStock::add(int id, int amount) {
    followPlayer();
    const Item* added = m_inventory.find(id);
    Item* item = added ? m_inventory.find(added->info->usedId()) : nullptr;
    if (!item)
        return false;
    // The amount counts packs while the item counts units, so 3 packs of 4 add 12.
    item->add(times(amount, added->info->unitsPerPurchase()));
    changed(*item);
    return true;
}

bool ItemStock::take(int id, int units) {
    followPlayer();
    Item* item = m_inventory.find(id);
    // Taking more than there is succeeds and leaves 0. Taking 0 units changes nothing and gives
    // false.
    if (!item || item->count <= 0 || units <= 0)
        return false;
    item->consume(units);
    changed(*item);
    return true;
}

bool ItemStock::hide(int id) {
    followPlayer();
    Item* item = m_inventory.find(id);
    if (!item)
        return false;
    item->hide();
    changed(*item);
    return true;
}

int ItemStock::timesPlaced(int objectId, int inventoryId) {
    return stored().getInt(formatText("o%d_%d", objectId, inventoryId));
}

void ItemStock::notePlaced(int objectId, int inventoryId, int times) {
    followPlayer();
    put(stored(), formatText("o%d_%d", objectId, inventoryId), times);
}

bool ItemStock::hasPlaced() {
    // Relies on the first letter alone, so no other attribute of this element may begin with "o".
    return std::ranges::any_of(stored().attrs(),
                               [](const GData::Attribute& note) { return note.name.starts_with('o'); });
}

// Gives copies, which stay valid when the items are changed or loaded again. Items that bring no
// object are gathered under kNoId.
std::vector<Item> ItemStock::ownedWith(int objectId) {
    std::vector<Item> owned;
    for (const Item& item : inventory().all()) {
        // Of items that share an id only the first is ever changed.
        if (item.count > 0 && objectOf(*item.info) == objectId && m_inventory.find(item.info->id) == &item)
            owned.push_back(item);
    }
    // Puts those that name the object before those that only brought it, each in the designer's
    // order.
    std::stable_partition(owned.begin(), owned.end(),
                          [objectId](const Item& item) { return item.info->sceneObjectId == objectId; });
    return owned;
}

int ItemStock::countWith(int objectId) {
    int count = 0;
    for (const Item& item : ownedWith(objectId))
        count = plus(count, item.count);
    return count;
}

int ItemStock::countPurchase() {
    // A load replaces the number of purchases, so it has to happen before the counting.
    followPlayer();
    m_purchaseCount = plus(m_purchaseCount, 1);
    put(stored(), "bc", m_purchaseCount);
    return m_purchaseCount;
}

} // namespace tessarine::viewer::economy
