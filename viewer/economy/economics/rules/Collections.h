#pragma once

#include "viewer/base/Random.h"
#include "viewer/core/services/IEconomy.h"
#include "viewer/economy/items/ItemInfo.h"

#include <functional>
#include <unordered_map>

namespace tessarine::viewer::economy {

/// A "collection" element, and what the player holds of it.
struct Collection {
    using Entry = IEconomy::Holdings::Entry;
    static constexpr std::size_t kMostChargers = 4;

    explicit Collection(const GData& element);

    [[nodiscard]] bool isComplete() const { return distinctFound() == countOf(items); }
    [[nodiscard]] int distinctFound() const;
    /// How often it could be traded in.
    [[nodiscard]] int getCompleteSets() const;
    /// -1 for an item that is not one of its own.
    [[nodiscard]] int countOfItem(int id) const;

    /// A text row, which is also its key.
    int name;
    std::vector<Entry> items;
    /// What a trade-in uses up.
    std::vector<Entry> chargers;
    Price reward;
    int rewardExp;
    int rewardItem;
    int giftLevel;
    Achievement achievement;
    int completions = 0;
};

/// An item of one collection. Unlike a row, the index of a collection never changes.
struct CollectionItem {
    int id = kNoId;
    int collection = -1;
};

/// All collections. Their rows are the order in which they are listed, and "first" means first in that order.
class Collections {
public:
    Collections() = default;
    explicit Collections(const GData& params);

    /// In the designer's order.
    [[nodiscard]] std::span<Collection> all() { return m_all; }
    [[nodiscard]] std::span<const Collection> all() const { return m_all; }
    /// Null outside the list.
    [[nodiscard]] Collection* at(int index) { return elementAt(m_all, index); }
    /// -1 outside the list.
    [[nodiscard]] int indexOfRow(int row) const { return valueAt(m_rows, row, -1); }
    [[nodiscard]] const Collection* findByName(int name) const;
    /// The index of the first that has the item; -1 without one.
    [[nodiscard]] int findCollectionOfItem(int id) const;
    void sort(bool fullestFirst);

    /// In the first collection that has the item.
    [[nodiscard]] int getCollectedCount(int id) const;
    [[nodiscard]] bool hasCollectedItem(int id) const { return first(id, 1).collection >= 0; }
    /// To every collection that has the item. Both tell whether anything changed.
    bool addCollectionItem(int id);
    /// From the first that holds one.
    bool removeCollectionItem(int id);
    void add(CollectionItem item);
    /// The item in each collection that has it.
    [[nodiscard]] std::vector<CollectionItem> everyPlaceOf(int id) const;

    [[nodiscard]] int countCompletedCollections() const;
    [[nodiscard]] int totalCompletions() const;
    /// A random collection, and in it a random item, of those that are allowed; nothing without one.
    [[nodiscard]] std::optional<CollectionItem> pickItem(Random& random,
                                                         const std::function<bool(int)>& isAllowed) const;

private:
    struct Place {
        int collection = -1;
        int position = -1;
    };

    [[nodiscard]] std::span<const Place> placesOf(int id) const;
    /// The first place with at least that many of the item.
    [[nodiscard]] Place first(int id, int least) const;
    [[nodiscard]] const int& countAt(Place place) const;
    void change(Place place, int amount);

    std::vector<Collection> m_all;
    std::vector<int> m_rows;
    /// For each item in the order of the rows.
    std::unordered_map<int, std::vector<Place>> m_places;
};

} // namespace tessarine::viewer::economy
