#pragma once

#include "viewer/games/hiddenobject/list/ListCells.h"

#include <deque>

namespace tessarine::viewer::hidden {

/// The objects of a list's game: the candidates, those in play, and those that wait for their turn.
class Roster {
public:
    Roster(GObject& list, const ListSettings& settings, ListCells& cells)
        : m_list(list), m_settings(settings), m_cells(cells) {}

    /// Every object that names the list, on all screens that have been visited.
    [[nodiscard]] std::vector<GHiddenObject*> ownObjects() const;
    /// Chooses and activates the objects of a new game, and gives the number of finds that completes it. When the list
    /// can take none of those it has, the game must not win itself.
    int deal(std::optional<int> session);
    void activateObject(GHiddenObject& object);
    /// Activates the first of the queue; null when it is empty.
    GHiddenObject* bringInNext();
    /// Those that wait in the queue.
    [[nodiscard]] int waiting() const { return static_cast<int>(m_queue.size()); }
    /// Returns one of the found objects to the scene; null when that cannot be done.
    GHiddenObject* putBack();
    /// Flips the stage of the objects from left to right.
    void mirror() const;

    [[nodiscard]] std::vector<GHiddenObject*> candidates() const;
    /// Those that are active.
    [[nodiscard]] std::vector<GHiddenObject*> objectsToFind() const;
    /// Whether there is a candidate, chosen or not, that has not been found.
    [[nodiscard]] bool hasUnfound() const;

private:
    /// An object in play and the parent that it has left, or will leave, on its flight.
    struct GHiddenInfo {
        Handle<GHiddenObject> object;
        Handle<GObject> parent;
        bool cameFromQueue = false;
    };

    [[nodiscard]] std::vector<GHiddenObject*> gather();

    GObject& m_list;
    const ListSettings& m_settings;
    ListCells& m_cells;
    std::vector<Handle<GHiddenObject>> m_candidates;
    std::vector<GHiddenInfo> m_inPlay;
    std::deque<Handle<GHiddenObject>> m_queue;
};

} // namespace tessarine::viewer::hidden
