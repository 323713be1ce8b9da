/*
 * Keeps how many of each item the player holds in each collection, and answers for an item by its
 * id. A table leads from the id to its places, each a collection's index and a position in it,
 * listed in the order of the rows. Changed counts leave the table valid, but the rows keep their
 * order until `sort` is called again.
 */
#include "viewer/economy/economics/rules/Collections.h"

#include "viewer/economy/common/Elements.h"

#include <numeric>

namespace tessarine::viewer::economy {

Collection::Collection(const GData& element)
    : name(element.getInt("name", kNoId)), reward{element.getInt("cres1"), element.getInt("cres2")},
      rewardExp(element.getInt("cexp")), rewardItem(element.getInt("creward", kNoId)),
      giftLevel(element.getInt("gift")), achievement(readAchievement(element)) {
    for (const int id : element.getIntArray("items"))
        items.push_back({id, 0});
    for (const int id : element.getIntArray("chargers")) {
        // A repeated charger raises the count needed, while a repeated item above stays an entry
        // of its own. The ids 7, 7, 9 give two of 7 and one of 9. Once four different ids are
        // known a fifth is dropped, but repeats of the four still count.
        if (Entry* known = elementAt(chargers, positionOf(chargers, id, &Entry::id)))
            ++known->count;
        else if (chargers.size() < kMostChargers)
            chargers.push_back({id, 1});
    }
}

int Collection::distinctFound() const {
    return static_cast<int>(std::ranges::count_if(items, [](const Entry& item) { return item.count > 0; }));
}

int Collection::getCompleteSets() const {
    // The scarcest item sets the limit: counts of 2, 1 and 3 make one set. The minimum of an empty
    // range is undefined, hence the check.
    return items.empty() ? 0 : std::ranges::min(items, {}, &Entry::count).count;
}

int Collection::countOfItem(int id) const {
    return valueAt(items, positionOf(items, id, &Entry::id), {id, -1}).count;
}

Collections::Collections(const GData& params)
    : m_all(readGroup(params, "collection", [](const GData& element) { return Collection(element); })),
      m_rows(m_all.size()) {
    sort(false);
}

void Collections::sort(bool fullestFirst) {
    // Ties keep the order that the rows had before this call, which need not be the designer's.
    if (fullestFirst)
        std::ranges::stable_sort(m_rows, std::greater(), [this](int index) { return at(index)->distinctFound(); });
    else
        std::iota(m_rows.begin(), m_rows.end(), 0);
    // "First" depends on the rows, so the places must be built anew after each reordering. An item
    // named twice in a collection gets two places, one right after the other.
    m_places.clear();
    for (const int index : m_rows) {
        for (int position = 0; const Collection::Entry& item : at(index)->items)
            m_places[item.id].push_back({index, position++});
    }
}

const Collection* Collections::findByName(int name) const {
    return elementAt(m_all, positionOf(m_all, name, &Collection::name));
}

std::span<const Collections::Place> Collections::placesOf(int id) const {
    const auto found = m_places.find(id);
    return found != m_places.end() ? std::span(found->second) : std::span<const Place>();
}

const int& Collections::countAt(Place place) const {
    return elementAt(elementAt(m_all, place.collection)->items, place.position)->count;
}

void Collections::change(Place place, int amount) {
    elementAt(at(place.collection)->items, place.position)->count = plus(countAt(place), amount);
}

Collections::Place Collections::first(int id, int least) const {
    for (const Place place : placesOf(id)) {
        if (countAt(place) >= least)
            return place;
    }
    return {};
}

int Collections::findCollectionOfItem(int id) const {
    return first(id, 0).collection;
}

int Collections::getCollectedCount(int id) const {
    const Place place = first(id, 0);
    return place.collection >= 0 ? countAt(place) : 0;
}

bool Collections::addCollectionItem(int id) {
    // A collection that names the item twice gets one in both places, unlike in `add`.
    for (const Place place : placesOf(id))
        change(place, 1);
    return !placesOf(id).empty();
}

bool Collections::removeCollectionItem(int id) {
    const Place place = first(id, 1);
    if (place.collection >= 0)
        change(place, -1);
    return place.collection >= 0;
}

void Collections::add(CollectionItem item) {
    // A collection that names an item twice needs two, so a find goes where there are fewest.
    std::optional<Place> emptiest;
    for (const Place place : placesOf(item.id)) {
        // With counts of 1 and 0 the second place is taken. Between equal ones the earlier wins.
        if (place.collection == item.collection && (!emptiest || countAt(place) < countAt(*emptiest)))
            emptiest = place;
    }
    if (emptiest)
        change(*emptiest, 1);
}

std::vector<CollectionItem> Collections::everyPlaceOf(int id) const {
    std::vector<CollectionItem> found;
    for (const Place place : placesOf(id)) {
        // Comparing with the last one found is enough, since `sort` lists the places of one
        // collection together.
        if (found.empty() || found.back().collection != place.collection)
            found.push_back({id, place.collection});
    }
    return found;
}

int Collections::countCompletedCollections() const {
    return static_cast<int>(std::ranges::count_if(m_all, [](const Collection& each) { return each.completions > 0; }));
}

int Collections::totalCompletions() const {
    int total = 0;
    for (const Collection& each : m_all)
        total = plus(total, each.completions);
    return total;
}

std::optional<CollectionItem> Collections::pickItem(Random& random, const std::function<bool(int)>& isAllowed) const {
    std::vector<std::vector<CollectionItem>> choices;
    for (int index = 0; const Collection& collection : m_all) {
        std::vector<CollectionItem> allowed;
        for (const Collection::Entry& item : collection.items) {
            if (isAllowed(item.id))
                allowed.push_back({item.id, index});
        }
        // Collections with nothing allowed are left out, so the second draw below has at least one
        // item. The index still counts them, as it must fit `m_all`.
        if (!allowed.empty())
            choices.push_back(std::move(allowed));
        ++index;
    }
    if (choices.empty())
        return std::nullopt;
    return pick(random, pick(random, choices, {}), {});
}

} // namespace tessarine::viewer::economy
