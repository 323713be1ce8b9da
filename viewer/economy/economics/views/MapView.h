#pragma once

#include "viewer/economy/economics/Economy.h"

namespace tessarine::viewer::economy {

/// The buttons of the locations and the monsters, and the searches that point the player to one of them.
class MapView {
public:
    explicit MapView(Economy& economy) : m_economy(economy), m_model(economy.model) {}

    void update() const;
    /// For another player: closes the windows of the places, and puts the buttons into their first states. A place that
    /// is closed has no state of its own, so it would look as it did for the player before.
    void reset() const;
    /// Points to a location, a monster or a collection that gives the item.
    void searchItem(int itemId) const;
    /// Points to where the selected goal of the current task can be reached.
    void searchTask() const;
    /// For a charger of the collection in the charger window.
    void searchCharger(int position) const;

private:
    /// Tells whether the location is open.
    bool updateLocationButton(const Location& location) const;
    /// An open location goes before one that is not.
    [[nodiscard]] int locationFor(int itemId) const;
    void highlight(int index) const;
    /// False when there is no such monster.
    bool openMonster(int index) const;

    Economy& m_economy;
    EconomyModel& m_model;
};

void setSearchModeLook(const Widget& icon, const LocationProgress& progress);

} // namespace tessarine::viewer::economy
