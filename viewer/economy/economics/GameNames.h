#pragma once

#include "viewer/economy/economics/Session.h"
#include "viewer/economy/economics/rules/EconomyModel.h"

namespace tessarine::viewer::economy {

/// What saved games call a location or a monster. An update of the game may move it to another place.
[[nodiscard]] inline int nameOf(const EconomyModel& model, GameRef game) {
    const Monster* monster = game.isMonster ? elementAt(model.monsters, game.index) : nullptr;
    const Location* location = game.isMonster ? nullptr : model.locations.at(game.index);
    return monster ? monster->rowName() : (location ? location->rowName() : kNoId);
}

/// Where it is now. Its index is -1 when it is gone.
[[nodiscard]] inline GameRef findAgain(const EconomyModel& model, GameRef game, int name) {
    if (nameOf(model, game) != name)
        game.index = game.isMonster ? positionOf(model.monsters, name, std::mem_fn(&Monster::rowName))
                                    : positionOf(model.locations.all(), name, std::mem_fn(&Location::rowName));
    return game;
}

} // namespace tessarine::viewer::economy
