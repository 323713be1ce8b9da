#pragma once

#include "viewer/core/options/GOptions.h"
#include "viewer/economy/economics/Session.h"
#include "viewer/economy/economics/rules/EconomyStorage.h"

namespace tessarine::viewer::economy {

/// The game in progress as the options keep it, so that the player can go on with it after a restart. There is one for
/// all players, since it is what the screen shows, and it knows who has begun it.
class SavedPlay {
public:
    /// `options` may be null.
    SavedPlay(GOptions* options, int economyId);

    /// Nothing when no game is in progress.
    [[nodiscard]] std::optional<Play> load() const;
    void save(const std::optional<Play>& play) const;
    /// Another player's game stays as it was saved, until his places are known.
    void move(const MovedPlaces& moved) const;
    void forget() const;

private:
    GOptions* m_options;
    std::string m_key;
};

} // namespace tessarine::viewer::economy
