/*
 * Trades a complete collection for its reward and buys the chargers that the trade uses up. Both
 * ways rest on `missingUnits`, which compares what a charger needs with what the player owns. A
 * sale that lacks chargers leads to the charger window instead, and `buyCharger` then works on the
 * collection that the session remembers for that window.
 */
#include "viewer/economy/economics/play/CollectionTrade.h"

#include "viewer/economy/economics/EconomyReports.h"
#include "viewer/economy/economics/views/CollectionWindows.h"
#include "viewer/economy/items/GEItems.h"

namespace tessarine::viewer::economy {

// With 3 needed and 1 owned, 2 are missing; with 5 owned the result is 0, not -2.
int CollectionTrade::missingUnits(Collection::Entry charger) const {
    return m_economy.findItem(charger.id) ? std::max(charger.count - m_economy.itemCount(charger.id), 0) : 0;
}

bool CollectionTrade::hasChargers(const Collection& collection) const {
    return std::ranges::all_of(collection.chargers, [this](Collection::Entry each) { return missingUnits(each) == 0; });
}

Price CollectionTrade::priceOfMissing(const Collection& collection) const {
    Price total;
    for (const Collection::Entry charger : collection.chargers) {
        if (const ItemInfoPtr item = m_economy.findItem(charger.id))
            total = total + item->price * missingUnits(charger);
    }
    return total;
}

void CollectionTrade::sellCollection(int index) const {
    const Busy::Scope scope(m_economy.busy);
    Collection* collection = m_economy.model.collections.at(index);
    if (!collection || !collection->isComplete())
        return;
    // This comes before anything is taken, so a refused sale leaves items and chargers as they
    // were.
    if (!hasChargers(*collection))
        return CollectionWindows(m_economy).showChargerWindow(index, true);

    // One of each item goes and duplicates stay: counts of 2, 1 and 1 become 1, 0 and 0.
    for (Collection::Entry& item : collection->items)
        --item.count;
    collection->completions = plus(collection->completions, 1);
    if (GEItems* items = m_economy.items()) {
        for (const Collection::Entry charger : collection->chargers)
            items->takeItems(charger.id, charger.count);
        if (collection->rewardItem >= 0)
            items->addItem(collection->rewardItem, 1);
    }
    // The same id goes to the inventory above and to the collections here, and this call is made
    // even without an items window.
    if (collection->rewardItem >= 0)
        m_economy.model.collections.addCollectionItem(collection->rewardItem);
    m_economy.earn({collection->reward, collection->rewardExp}, m_economy.rewardsHaveBonus());
    if (ITasks* tasks = m_economy.tasks())
        tasks->onCollectionSold(collection->name);

    m_economy.session.lastSoldCollection = collection->name;
    CollectionWindows(m_economy).showRewardWindow(*collection);
    reportAchievement(m_economy.engine, collection->achievement);
    m_economy.object.setStateObjects("sellcollst");
    // Saving waits until the items, the chargers and the reward have all changed, so that the
    // saved game holds both sides of the trade.
    m_economy.save("GEconomics::sellCollection");
    EconomyReports(m_economy).collectionSold(collection->name);
    EconomyReports(m_economy).writePublicStats();
}

// The whole price is checked before the first purchase, so a player who can't afford everything
// doesn't end up with a part. Chargers that are not for sale are passed over and don't count as a
// failure. The first purchase that fails stops the rest, and those made before it stay. The caller
// must have made sure that there is an items window.
bool CollectionTrade::buyAllMissing(const Collection& collection) const {
    return m_economy.model.resources.balance().covers(priceOfMissing(collection)) &&
           std::ranges::all_of(collection.chargers, [this](Collection::Entry charger) {
               return missingUnits(charger) == 0 || !m_economy.isForSale(charger.id) ||
                      m_economy.items()->tryToBuyItemById(charger.id, missingUnits(charger));
           });
}

void CollectionTrade::buyCharger(int position) const {
    const int index = m_economy.session.chargedCollection;
    const Collection* collection = m_economy.model.collections.at(index);
    if (!collection || !m_economy.items())
        return;
    const Collection::Entry* charger = elementAt(collection->chargers, position);
    // A position outside the list finds no charger and stands for all: with three chargers, 0 to 2
    // buy one unit each and 3 buys everything missing.
    const bool bought = charger ? m_economy.isForSale(charger->id) && m_economy.items()->tryToBuyItemById(charger->id)
                                : buyAllMissing(*collection);
    m_economy.UpdateGlobal();
    // The window is shown again after a failed purchase too, since some chargers may have been
    // bought before the failure.
    CollectionWindows(m_economy).showChargerWindow(index, false);
    if (!bought)
        m_economy.object.setStateObjects("chfailst");
}

} // namespace tessarine::viewer::economy
