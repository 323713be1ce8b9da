#pragma once

#include "viewer/economy/economics/Economy.h"

namespace tessarine::viewer::economy {

/// The tables of what can be found or was found, and the windows that a click on one of their cells opens.
class ItemCells {
public:
    using Cells = std::vector<ShownItem>;

    explicit ItemCells(Economy& economy) : m_economy(economy) {}

    /// Without the inventory items that the items window does not know.
    [[nodiscard]] Cells ofFinds(const std::vector<int>& collectionItems, const std::vector<int>& inventoryItems,
                                const std::vector<Drop>& drops) const;
    /// Of the last game. With `merged`, an item that was found twice has one cell.
    [[nodiscard]] Cells ofOutcome(bool merged) const;
    void fill(const Widget& table, const Cells& cells) const;

    /// Opens the window of the item at a position, if there is one.
    void open(const Cells& cells, int position) const;
    void openCollectionItem(CollectionItem item) const;
    void openInventoryItem(int id) const;
    /// The same for the list of collections, which has a window of its own for its items.
    void openClicked(const Session::CollectionClick& click) const;
    /// For one of the running effects.
    void openEffect(int position) const;

private:
    /// The two windows of collection items differ in the ending of their parameters.
    void showCollectionItem(CollectionItem item, const std::string& ending) const;

    Economy& m_economy;
};

} // namespace tessarine::viewer::economy
