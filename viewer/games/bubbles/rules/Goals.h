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
    /// Takes over those that were saved with this field. A save without any belongs to a level whose colours may have
    /// been others, so that no more can be asked for than the field holds.
    void restore(const std::optional<ColorCounts>& saved, const GBSField& field);
    /// One colour has become another, and its goal goes along.
    void merge(int from, int to, const ColorCounts& removed) {
        const int missing = std::max(jokers[from] - removed[from], 0);
        jokers[from] -= missing;
        jokers[to] += missing;
    }
    /// False when there is no goal.
    [[nodiscard]] bool areMet(int reachedScore, const GBSField& field) const {
        return (score > 0 || hasColorGoal() || everyJoker) && reachedScore >= score &&
               std::ranges::equal(field.jokersRemoved, jokers, std::greater_equal()) &&
               !(everyJoker && field.holds(BSFunc::Joker));
    }
};

} // namespace tessarine::viewer::bubbles
