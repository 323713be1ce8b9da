#pragma once

#include "viewer/games/bubbles/rules/field/GroupFinder.h"

namespace tessarine::viewer::bubbles {

/// Decides which bubbles leave the field. They only get a delay and a state here, and go when that has run out.
///
/// Each operation gives the number of bubbles that it has taken. A snowflake or ghost that it wakes is left with a
/// delay above 0.
class Removals {
public:
    explicit Removals(GBSField& field) : m_field(field), m_finder(field) {}

    /// The group of the bubble that has landed.
    int removeMatch(Cell landed);
    /// The colour with which a bubble in this cell takes the most; 0 when none takes any.
    [[nodiscard]] int bestColor(Cell landed);
    /// A mine.
    int explode(Cell landed, int radius);
    /// A colour bomb: every bubble of the commonest colour beside it. The colour that waits counts as one.
    int removeColorAround(Cell landed, int nextColor);
    /// The two lines that rise from a cell.
    int removeDiagonals(Cell landed);
    /// Gives up to four groups around a bubble its colour.
    int paintGroup(Cell landed);
    int removeBottomRows(int count);
    /// The bubbles that nothing touches any more, with delays from `firstDelay` on.
    int popIsolated(int firstDelay);
    /// What no longer hangs from the top or from a fixed bubble falls, and splashes or fades.
    int dropUnattached(bool splash);
    /// Whether there is anything for that to drop.
    [[nodiscard]] bool hasUnattached() const;

private:
    /// Numbers the cells from 1.
    void mark(std::span<const Cell> cells);
    /// Marks the unmarked neighbours that pass the test, from each cell's own mark on.
    template <typename Test>
    std::vector<Cell> wake(std::span<const Cell> cells, Test&& test);
    std::vector<Cell> wakeSleepers(std::span<const Cell> group);
    void popOrBump(GBSBubble& bubble, int delay) const;
    /// Pops the cells in the order of their marks; the bomb itself vanishes.
    int blast(Cell bomb, std::span<const Cell> cells);
    [[nodiscard]] int commonestAround(Cell cell, int nextColor) const;
    [[nodiscard]] bool supports(const GBSBubble& bubble) const;
    /// For each cell, whether it hangs from the top or from a fixed bubble.
    [[nodiscard]] std::vector<bool> findAttached() const;

    GBSField& m_field;
    GroupFinder m_finder;
};

} // namespace tessarine::viewer::bubbles
