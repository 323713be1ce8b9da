#pragma once

#include "viewer/games/bubbles/rules/field/GBSField.h"

namespace tessarine::viewer::bubbles {

/// What a level of the second generation asks for, short of clearing the field.
struct Goals {
    /// None unless above 0.
    int score = -1;
    bool everyJoker = false;
    /// The jokers to remove, by colour.
    ColorCounts jokers{};

    [[nodiscard]] bool hasColorGoal() const { return jokers != ColorCounts{}; }
    /// False when there is no goal.
    [[nodiscard]] bool areMet(int reachedScore, const GBSField& field) const {
        return (score > 0 || hasColorGoal() || everyJoker) && reachedScore >= score &&
               std::ranges::equal(field.jokersRemoved, jokers, std::greater_equal()) &&
               !(everyJoker && field.holds(BSFunc::Joker));
    }
};

} // namespace tessarine::viewer::bubbles
