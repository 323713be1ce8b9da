/*
 * Buys, sells, uses, crafts and hands out items, and keeps the scene objects that some of them
 * bring in step with the player's inventory. The stock holds the counts, and the economy takes the
 * money and applies the effects. For each object the stock notes how often it was placed; together
 * with whether the inventory holds it now, this tells how many units were used up. Items may share
 * an object, so such sums run over all of them. Object ids and used numbers are read before the
 * stock changes, because taking the last unit can erase what they come from.
 */
#include "viewer/economy/items/ItemTrade.h"

#include "viewer/base/Text.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/economy/common/Elements.h"
#include "viewer/economy/common/Widget.h"

namespace tessarine::viewer::economy {
namespace {

constexpr TypeCode kInventoryObject{36};
constexpr TypeCode kTool{45};
/// What is done once for each unit stops here, whatever amount a parameter asks for.
constexpr int kMostRepeats = 1000;

} // namespace

bool ItemTrade::buy(const ItemInfoPtr& item, Origin origin, int purchases) {
    IItemEconomy* bank = economy();
    const Price price = item->price * purchases;
    // A missing economy ends here too, in the same state as too little money.
    if (!bank || !bank->balance().covers(price)) {
        m_window.setStateObjects(IItems::kCannotPayGroup);
        return false;
    }
    // Never nothing for the price, whatever the running effects add up to, and whatever a pack names.
    const int rounds = times(purchases, std::max(bank->getPurchaseMultiplier(), 1));
    const ItemInfoPtr sold = infoOf(item->id);
    // Read before the new units arrive. The limit keeps a note that is higher than what the player
    // owns from counting the new units as used.
    const int used = sold ? std::min(usedObjects(*sold), m_stock.countWith(m_stock.objectOf(*sold))) : 0;
    // The units come before the payment, so an id that the stock does not know costs nothing.
    if (!sold || !m_stock.add(item->id, rounds))
        return false;
    bank->pay(price);
    bank->save(origin == Origin::List ? "GEItems::tryToBuyItem" : "GEItems::tryToBuyItemById");
    // Two purchases with a multiplier of 3 place 6 times but pay for 2. Each round passes the same
    // number, so the note ends at used + 1 however many rounds there are.
    for (int round = 0; round < std::min(rounds, kMostRepeats); ++round)
        placeBoughtObject(*sold, used);
    if (origin == Origin::List)
        bank->state(IEconomy::kStateUpdate);
    // Reports purchases and not units, each with its own running number.
    for (int purchase = 0; purchase < std::min(purchases, kMostRepeats); ++purchase)
        bank->onItemBought(*item, m_stock.countPurchase());
    return true;
}

bool ItemTrade::canSell(const ItemInfo& item) const {
    // Units that the object has used up cannot be sold. If it was placed 3 times and is held, 2
    // are used, so the player needs at least 3 units.
    return economy() && item.sellable && m_stock.inventory().countOf(item.id) > 0 &&
           m_stock.countWith(m_stock.objectOf(item)) > usedObjects(item);
}

bool ItemTrade::sell(const ItemInfoPtr& item) {
    if (!canSell(*item))
        return false;
    IItemEconomy* bank = economy();
    // Both are read before take, which forgets the brought object along with the last unit.
    const int used = usedObjects(*item);
    const int objectId = m_stock.objectOf(*item);
    m_stock.take(item->id);
    bank->addRes1(item->salePrice.res1, false);
    bank->addRes2(item->salePrice.res2, false);
    bank->save("GEItems::tryToSellItem");
    bank->state(IEconomy::kStateUpdate);
    // No unused unit is left to stand for the object. Placed once and held, nothing is used:
    // selling one of 2 units leaves 1 and keeps it, selling the last removes it.
    if (m_stock.countWith(objectId) <= used)
        removeSoldObject(objectId, used);
    return true;
}

bool ItemTrade::handOut(int id) {
    const ItemInfoPtr item = infoOf(id);
    // Limited as in buy, but here nothing is paid and no purchase is counted.
    const int used = item ? std::min(usedObjects(*item), m_stock.countWith(m_stock.objectOf(*item))) : 0;
    if (!item || !m_stock.add(id, 1))
        return false;
    placeBoughtObject(*item, used);
    return true;
}

// Runs a method of the stock, such as add or take, and removes the object if that leaves no unused
// unit for it.
bool ItemTrade::change(bool (ItemStock::*how)(int, int), int id, int amount) {
    const ItemInfoPtr item = infoOf(id);
    if (!item)
        return false;
    const int used = usedObjects(*item);
    const int objectId = m_stock.objectOf(*item);
    const int before = m_stock.countWith(objectId);
    if (!(m_stock.*how)(id, amount))
        return false;
    const int left = m_stock.countWith(objectId);
    // The count must really have fallen, so adding units does not remove an object that is held.
    if (left < before && left <= used && isHeld(objectId))
        removeSoldObject(objectId, used);
    return true;
}

bool ItemTrade::spend(int id, int amount) {
    if (!takeAway(id, amount))
        return false;
    // Remembered so that replaceUsedObject does not take a second unit when the object disappears
    // through the same use.
    m_justUsed.push_back(id);
    if (IItemEconomy* bank = economy())
        bank->onItemUsed(id);
    return true;
}

bool ItemTrade::isAwaited(int usedId) const {
    const Item* requested = m_window.useRequester ? m_stock.inventory().find(m_window.requestedItem) : nullptr;
    // The request may name a pack, so it is compared by what the pack holds.
    return requested && requested->info->usedId() == usedId;
}

bool ItemTrade::canUse(const ItemInfo& item, Origin origin) const {
    // For a pack this is the item inside, as the pack itself has no count.
    const Item* used = m_stock.inventory().find(item.usedId());
    if (!economy() || !used || used->count <= 0)
        return false;
    const bool isOffered = item.usable || origin == Origin::Id;
    // A request allows any item that the player has, even one not offered for use. Otherwise a
    // call by id passes over the usable flag, but the economy must still find a use.
    return isAwaited(used->info->id) || (isOffered && economy()->hasUseFor(*used->info));
}

bool ItemTrade::use(const ItemInfoPtr& item, Origin origin) {
    if (!canUse(*item, origin))
        return false;
    IItemEconomy* bank = economy();
    (void)spend(item->usedId(), 1);
    // canUse has found this item, so the lookup is not checked again. The shared pointer keeps the
    // definition alive through the calls that follow.
    const ItemInfoPtr used = m_stock.inventory().find(item->usedId())->info;
    if (isAwaited(used->id))
        m_window.useRequester->say(&m_window, IItems::kItemUsed, m_window.requestedItem);
    if (!item->isPack())
        reportAchievement(m_window.engine(), item->achievement);
    // A box gives its contents instead of starting its effect.
    if (used->isBox()) {
        openBox(*used);
    } else {
        bank->activateItem(used);
        bank->state(IEconomy::kStateUpdate);
    }
    const char* operation = origin == Origin::List ? "useItem" : "useItemById";
    bank->save(formatText("GEItems::%s %d", operation, item->isPack() ? 2 : 1).c_str());
    return true;
}

void ItemTrade::openBox(const ItemInfo& box) {
    // An amount of 0 gives each of the contents once. With 3 there are 3 draws, and the same id
    // may come up more than once.
    m_received = box.amount == 0 ? box.contents : std::vector<int>();
    for (int draw = 0; draw < std::min(box.amount, kMostRepeats) && !box.contents.empty(); ++draw)
        m_received.push_back(pick(m_window.engine().random, box.contents, kNoId));
    // Goes over a copy, so that a call that leads to another box and refills the member cannot
    // break the loop.
    for (const int id : std::vector(m_received)) {
        // An id that is no item goes to the collection.
        if (!m_stock.add(id, 1))
            economy()->addCollectionItem(id);
    }
}

bool ItemTrade::craft(const ItemInfoPtr& item) {
    // The item has to be one of the inventory's, as canCraft looks it up without checking for
    // null.
    if (!economy() || !m_stock.inventory().canCraft(*item))
        return false;
    // Entries that name the same ingredient are taken one after another. craftPercent has already
    // added them up, so there is enough for all.
    for (const ItemInfo::Ingredient& ingredient : item->ingredients)
        (void)takeAway(ingredient.id, ingredient.amount);
    return handOut(item->id);
}

void ItemTrade::noteFoundObjects() {
    for (const Item& item : m_stock.inventory().all()) {
        const int objectId = item.info->sceneObjectId;
        // An object that was picked up rather than bought has no note yet. Counting it as placed
        // once lets its disappearance show as a use later.
        if (item.count > 0 && objectId >= 0 && m_stock.timesPlaced(objectId, inventoryId()) == 0 && isHeld(objectId))
            m_stock.notePlaced(objectId, inventoryId(), 1);
    }
}

// Finds an object that is used up, takes the units it stood for and puts in the next one. It
// settles one object for each call.
void ItemTrade::replaceUsedObject() {
    noteFoundObjects();
    const std::span<const Item> items = m_stock.hasPlaced() ? m_stock.inventory().all() : std::span<const Item>();
    const auto found = std::ranges::find_if(items, [this](const Item& item) { return goneObjects(*item.info) > 0; });
    if (found == items.end()) {
        // The remembered uses are kept until no used object waits to be settled, since they may
        // belong to one that is still to come.
        m_justUsed.clear();
        return;
    }
    const int objectId = m_stock.objectOf(*found->info);
    const std::vector<Item> owned = m_stock.ownedWith(objectId);
    const ItemInfoPtr item = owned.empty() ? found->info : owned.front().info;
    const int gone = goneObjects(*item);
    // Placed 3 times and still held, 2 are gone and the note becomes 1. Placed once and marked as
    // gone, 1 is gone and the note becomes 0.
    const int left = m_stock.timesPlaced(objectId, inventoryId()) - gone;
    // What it was used on may have used the item, too, or another that shares the object.
    const bool isTaken = std::erase_if(m_justUsed, [&](int id) {
                             const Item* used = m_stock.inventory().find(id);
                             return used && m_stock.objectOf(*used->info) == objectId;
                         }) > 0;
    // One unit less if the use has already taken it, and then onItemUsed was called there as well.
    m_stock.take(item->id, gone - (isTaken ? 1 : 0));
    m_stock.notePlaced(objectId, inventoryId(), left);
    if (IItemEconomy* bank = isTaken ? nullptr : economy())
        bank->onItemUsed(item->id);
    // Asked again after the taking, because the last unit of an item may have gone while another
    // item shares the object.
    if (const std::vector<Item> others = m_stock.ownedWith(objectId); left == 0 && !others.empty())
        placeBoughtObject(*others.front().info, 0);
}

void ItemTrade::replaceLeftObjects() {
    // What a thing does when it is picked up may have the items read anew.
    const std::span<const Item> all = m_stock.inventory().all();
    const std::vector items(all.begin(), all.end());
    for (const Item& item : items) {
        if (item.count <= 0)
            continue;
        const int used = usedObjects(*item.info);
        const int objectId = m_stock.objectOf(*item.info);
        const int former = m_stock.broughtObject(*item.info);
        const bool isAnother = former != objectId;
        // The item now names another object than the one it brought. The former is removed only if
        // no owned item still brings it.
        if (isAnother && m_stock.countWith(former) == 0 && isHeld(former))
            removeSoldObject(former, 0);
        // Only an object that was placed before, or has changed, is put back; one never placed is
        // left where it is. Placed once, not held and with 2 units, 1 is used and the other gets
        // the object again.
        if ((used > 0 || isAnother) && m_stock.countWith(objectId) > used && !isHeld(objectId))
            placeBoughtObject(*item.info, used);
    }
}

bool ItemTrade::isHeld(int objectId) const {
    // Asks the player's saved list and not the object in the scene.
    const GOptions* options = m_window.engine().options();
    return options && contains(parseIntList(options->getPlayerStr(numbered("inv", inventoryId(), "id"))), objectId);
}

int ItemTrade::usedObjects(const ItemInfo& item) const {
    const int objectId = m_stock.objectOf(item);
    const int placed = m_window.getObject(objectId) ? m_stock.timesPlaced(objectId, inventoryId()) : 0;
    // The last one placed is still unused while it is held, so 3 placed give 2 used, or 3 when it
    // is not held. Notes count only while the window has the object.
    return placed > 0 && isHeld(objectId) ? placed - 1 : placed;
}

int ItemTrade::goneObjects(const ItemInfo& item) const {
    const int used = usedObjects(item);
    if (used == 0)
        return 0;
    const int objectId = m_stock.objectOf(item);
    const GOptions* options = m_window.engine().options();
    const bool isGone = options && options->getPlayerInt(numbered("obj", objectId, "gone")) != 0;
    // If the object is neither held nor marked as gone, its last placing is not settled yet.
    // Placed 2 times, that gives 1 instead of 2.
    return !isHeld(objectId) && !isGone ? used - 1 : used;
}

/// The object on which scripts let it work stays.
void ItemTrade::tellInventory(std::string_view state, int objectId) const {
    const Widget inventory = Widgets(m_window)["inv"].ofType(kInventoryObject);
    if (!inventory)
        return;
    // The inventory reads its object from this parameter, so it is set for the one message and
    // then put back.
    const int chosen = inventory.object()->getParamInt("obj", kNoId);
    inventory.set("obj", objectId).tell(state);
    inventory.set("obj", chosen);
}

void ItemTrade::placeBoughtObject(const ItemInfo& item, int usedBefore) {
    const int objectId = m_stock.objectOf(item);
    m_stock.noteBrought(item);
    // Without an inventory the widget gets no object, and nothing is sent.
    const Widget object(m_window, inventoryId() >= 0 ? objectId : kNoId);
    // Set only while the object and the inventory handle the message, and cleared right after it.
    m_placing = objectId;
    if (object.ofType(kTool))
        object.set("inv", inventoryId()).tell("forced_add");
    else if (object)
        tellInventory("add", objectId);
    m_placing = kNoId;
    // Asked after the message, so an object that did not get into the inventory is not noted as
    // placed.
    if (isHeld(objectId))
        m_stock.notePlaced(objectId, inventoryId(), usedBefore + 1);
}

void ItemTrade::removeSoldObject(int objectId, int usedBefore) const {
    const Widget inventory = Widgets(m_window)["inv"].ofType(kInventoryObject);
    const Widget object(m_window, inventory ? objectId : kNoId);
    // Placed 3 times and held, 2 were used. With a note of 2 and the object no longer held,
    // usedObjects still gives 2.
    if (object)
        m_stock.notePlaced(objectId, inventoryId(), usedBefore);
    if (object.ofType(kTool))
        object.set("inv", inventory.object()->id()).tell("remove");
    else if (object)
        tellInventory("remove", objectId);
    object.setVisible(false);
}

} // namespace tessarine::viewer::economy
