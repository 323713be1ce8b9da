#pragma once

#include "viewer/economy/economics/Session.h"
#include "viewer/economy/economics/rules/EconomyStorage.h"

namespace tessarine::viewer::economy {

/// The spoils that wait for their animations belong to the saved game, or one that ends there would lose them.
/// `values` is the economy's element.
void moveSpoils(GData& values, const MovedPlaces& moved);
void saveSpoils(GData& values, const Session& session, const EconomyModel& model);
/// Takes over what another run of the game has left, or another player.
void loadSpoils(const GData& values, Session& session, const EconomyModel& model);

} // namespace tessarine::viewer::economy
