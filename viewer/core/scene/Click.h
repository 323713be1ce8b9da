#pragma once

#include "viewer/core/scene/Balance.h"

namespace tessarine::viewer {

/// What one click or press of the player has done so far.
struct Click {
    /// The id of what he has pressed.
    int pressed = kNoId;
    /// It has changed something that was told before. If not, it does what it does in any place.
    bool changesTold = false;
    /// The id of a window that it has opened, such as "Are you sure?", or of the next one to which that has led.
    int window = kNoId;
    /// Until the player closes that, it is closed at the next visit.
    bool isWindowOpen = false;
    bool changesMore = false;
    /// It has begun a game or helps in it, and that game is over by the next visit.
    bool isForGame = false;
    /// He was playing the game already.
    bool helps = false;
    /// It has cost him something, or given it to him.
    bool hasPaid = false;
    bool hasGained = false;
    /// It has emptied a bar that had told of its end.
    bool beginsRound = false;
    /// What time brings later belongs to that round.
    bool isOver = false;
    Balance balance;

    /// Whether the next visit begins as if he had not clicked, so he can do it again.
    [[nodiscard]] bool isPassing() const {
        return !changesTold || (isWindowOpen && !changesMore) || (isForGame && !(helps ? hasGained : hasPaid));
    }
};

} // namespace tessarine::viewer
