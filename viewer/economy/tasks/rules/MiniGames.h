#pragma once

#include "viewer/core/ClassInfo.h"
#include "viewer/economy/common/Numbers.h"

namespace tessarine::viewer::economy {

/// A small game that gets a row of the task table after every so many completed tasks.
struct MiniGame {
    [[nodiscard]] bool isSet() const { return subject >= 0; }
    /// `pause` is the number of completed tasks between two games.
    [[nodiscard]] bool isDue(int pause, int completed) const {
        return !isSet() && pause > 0 && completed != 0 &&
               (std::int64_t{completed} + turn) % (pause + std::int64_t{1}) == 0;
    }
    void begin(int newSubject) {
        subject = newSubject;
        turn = plus(turn, 1);
        fresh = true;
        rewardPending = false;
    }
    /// It is due again after a whole pause. A game of chance has paid by now.
    void end(bool right, int pause, int completed) {
        if (const std::int64_t period = pause + std::int64_t{1}; pause > 0)
            turn = plus(turn, ((1 - std::int64_t{completed} - turn) % period + period) % period);
        subject = kNoId;
        rewardPending = right;
    }

    /// The item to guess, the task whose year is asked, the eraser's prize, or 0 for a roulette; -1 for no game.
    int subject = kNoId;
    /// Shifts the count of completed tasks at which it is due.
    int turn = 0;
    /// The player has not looked at it yet.
    bool fresh = false;
    bool rewardPending = false;
    /// The subjects that have been asked since the game was started.
    std::vector<int> asked;
};

/// The four of them.
struct MiniGames {
    MiniGame guessWho;
    int rightOwner = -1;

    MiniGame guessYear;
    bool yearSeen = false;
    /// The question that is on show, which can still be answered when its row has gone.
    int shownYearTask = kNoId;
    /// The tasks on the four buttons, the right one first.
    std::vector<int> yearAnswers;

    MiniGame roulette;
    MiniGame eraser;
};

} // namespace tessarine::viewer::economy
