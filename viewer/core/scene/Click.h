#pragma once

#include "viewer/core/scene/Balance.h"

namespace tessarine::viewer {

/// What one click or press of the player has done so far.
struct Click {
    /// The id of what he has pressed.
    int pressed = kNoId;
    /// It has changed something that was told before. If not, it does what it does in any place.
    bool changesTold = false;
    /// The one that has opened the window in which he has pressed, or 0.
    int opener = 0;
    /// Such as "Are you sure?". The next visit finds that closed.
    bool opensWindow = false;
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
        return !changesTold || (opensWindow && !changesMore) || (isForGame && !(helps ? hasGained : hasPaid));
    }
};

} // namespace tessarine::viewer
