#pragma once

#include "viewer/base/Math.h"
#include "viewer/base/Random.h"

#include <optional>
#include <vector>

namespace tessarine::viewer::hidden {

/// What the choice of a game's objects needs to know of one.
struct Candidate {
    /// The caller's number for it.
    std::size_t index = 0;
    /// Equal for objects with the same text.
    int text = 0;
    int kind = 0;
    int session = -1;
    int findCount = 0;
    int randomKey = 0;
    GVec2f position;
    bool forced = false;
    bool preferred = false;
};

/// The limits are in force from 1 on.
struct SelectionRules {
    int wanted = 0;
    int mostOfOneGroup = -1;
    int mostActive = -1;
    int mostVisible = -1;
    /// The chance that a group offers its preferred objects first, while more are wanted and after that.
    float preferenceWhileFilling = 0;
    float preferenceWhenFull = 0;
    /// The current one, in a game that is played in sessions.
    std::optional<int> session;
    bool groupsByText = false;
    /// Objects with one text share a cell.
    bool sharesTexts = false;
    bool hidesOthers = false;
    /// Consecutive groups are to lie far apart.
    bool spreads = false;
};

/// Which of the candidates the player has to find, and what becomes of the others.
struct Selection {
    enum class Fate { Active, Queued, Shown, Hidden, Untouched };
    struct Verdict {
        std::size_t index;
        Fate fate;
    };

    /// One for each candidate, in the order of choice.
    std::vector<Verdict> verdicts;
    /// The number of finds that completes the game.
    int needed = 0;
};

/// Shuffles the candidates and puts them into the order in which they are considered.
void orderCandidates(std::vector<Candidate>& candidates, const SelectionRules& rules, Random& random);
[[nodiscard]] Selection choose(const std::vector<Candidate>& ordered, const SelectionRules& rules, Random& random);
/// Draws from 1 to 100 against a chance from 0 to 1.
[[nodiscard]] bool rollChance(float chance, Random& random);

} // namespace tessarine::viewer::hidden
