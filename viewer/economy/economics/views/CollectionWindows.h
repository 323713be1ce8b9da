#pragma once

#include "viewer/economy/economics/Economy.h"

namespace tessarine::viewer::economy {

/// The list of collections and the windows of one collection.
class CollectionWindows {
public:
    explicit CollectionWindows(Economy& economy) : m_economy(economy), m_ui(economy.ui) {}

    /// Scrolls to the last collection that has the item or the name; -1 asks for neither.
    void fillCollectionsWindow(int itemId, int name) const;
    /// Notes what was clicked in the list, whose window opens with the next tick.
    void noteClick(GObject* sender) const;
    /// The found item stands in the middle, and those that are missing are crossed out.
    void fillFoundItemTable(const Collection& collection, const Widget& table, int foundId, bool withCounts) const;
    void showChargerWindow(int index, bool open) const;
    void showRewardWindow(const Collection& collection) const;

private:
    void showChargers(const Collection& collection) const;
    void showCharger(const GData& line, Collection::Entry charger) const;

    Economy& m_economy;
    const Widgets& m_ui;
};

} // namespace tessarine::viewer::economy
