/*
 * Takes the player from a game back to the map and opens the game's result there. The way begins
 * when the next screen is set in the navigation, and the result waits in the session until the map
 * is seen. If there is no map, or it is shown already, the result opens at once. The return screen
 * kept in the session tells whether a game is still on its way out.
 */
#include "viewer/economy/economics/play/WayBack.h"

#include "viewer/economy/common/Screens.h"
#include "viewer/economy/economics/views/LocationWindow.h"
#include "viewer/economy/economics/views/MonsterWindow.h"

namespace tessarine::viewer::economy {
namespace {

void showResult(Economy& economy, GameRef game) {
    game.isMonster ? MonsterWindow(economy).showResult(game.index) : LocationWindow(economy).showResult(game.index);
}

GScreen* leaveForMap(Economy& economy) {
    Navigation& navigation = economy.engine.navigation;
    GScreen* map = findMap(economy);
    if (!map)
        warnDesigner(formatText("no screen shows the map of economics %d", economy.object.id()));
    // Null also stands for a map that is shown already, so callers must not read it as a missing
    // map.
    if (!map || map->id() == navigation.currentScreenId)
        return nullptr;
    navigation.nextScreenId = map->id();
    return map;
}

} // namespace

/// An economy that stands beside the map knows it by itself. One on a global screen, which nobody sees, looks for the
/// buttons of its games.
GScreen* designedMap(const Economy& economy) {
    if (GScreen* own = screenOf(economy.object))
        return own;
    std::vector<int> buttons;
    std::ranges::transform(economy.model.locations.all(), std::back_inserter(buttons), &Location::buttonId);
    std::ranges::transform(economy.model.monsters, std::back_inserter(buttons), &Monster::buttonId);
    // Locations come before monsters, and the first button that stands on a screen decides. A
    // negative id is skipped.
    for (const int id : buttons) {
        GObject* button = id >= 0 ? economy.object.getObject(id) : nullptr;
        if (GScreen* screen = button ? screenOf(*button) : nullptr)
            return screen;
    }
    return nullptr;
}

GScreen* findMap(const Economy& economy) {
    GScreen* map = designedMap(economy);
    return map ? map : economy.engine.getObject<GScreen>(economy.session.origin);
}

bool returnToMap(Economy& economy) {
    return leaveForMap(economy) != nullptr;
}

void showResultLater(Economy& economy, GameRef game) {
    GScreen* map = leaveForMap(economy);
    if (!map)
        return showResult(economy, game);
    economy.session.returnScreen = map->id();
    economy.session.delayedResult = game;
    whenSeen(*map, economy.later([&economy] {
        // The result leaves the session before it is shown, so it opens at most once, and not at
        // all if it has been cleared meanwhile.
        if (const auto ended = std::exchange(economy.session.delayedResult, std::nullopt))
            showResult(economy, *ended);
    }));
}

bool isLeavingGame(const Economy& economy) {
    const int screen = economy.session.returnScreen;
    return screen >= 0 && economy.engine.navigation.nextScreenId == screen;
}

} // namespace tessarine::viewer::economy
