#pragma once

#include "viewer/games/match3/rules/EffectQueue.h"

namespace tessarine::viewer::match3 {

/// One game as the rules see it. The classes that search, remove, drop and deal all work on this.
struct Board {
    explicit Board(const Variant& itsVariant) : variant(itsVariant) {}

    /// Also during a game, which goes on toward its goal unless that is another one.
    void setRules(Rules chosen);
    /// Begins a game on an empty grid.
    void layOut(Grid empty);

    [[nodiscard]] Token& token(int cell) { return grid[cell].token; }
    [[nodiscard]] const Token& token(int cell) const { return grid[cell].token; }
    /// Whether a chain may hold this cell, once its token has come to rest.
    [[nodiscard]] bool isSelectable(int cell) const {
        const Cell& place = grid[cell];
        return place.kind == CellKind::Plain &&
               (place.token.exists() ? rules.isPlayable(place.token.number) : rules.chain.takesEmpty);
    }
    /// Whether tokens have yet to vanish, to land or to be dealt.
    [[nodiscard]] bool isUnsettled() const;
    /// Counts a token toward the token goal.
    void countRemoved(int number);
    /// Puts back what was left of a token goal. Another goal, set since, stays as it is.
    void restoreWanted(const std::vector<int>& goal, const std::vector<int>& wanted);
    /// Makes the top row static, if bringing it down is the goal.
    void placeStatics();

    const Variant& variant;
    Rules rules;
    Grid grid;
    EffectQueue effects;
    /// What is left of the token goal, by number.
    std::vector<int> tokensWanted;
    /// The top row was dealt static, and has to come down. Without one that would be won at once.
    bool hasStaticRow = false;
};

} // namespace tessarine::viewer::match3
