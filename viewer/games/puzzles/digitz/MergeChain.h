#pragma once

#include "viewer/base/Math.h"
#include "viewer/games/puzzles/digitz/NumberGrid.h"

namespace tessarine::viewer::digitz {

/// The pulling of a group of equal digits into one of them, a digit at a time, and what that scores.
class MergeChain {
public:
    /// Whether another digit is to be pulled into the target. A pull that follows a move adds to the score.
    bool pulls(const NumberGrid& grid, GridPos target, int neededPartners, bool afterMove) {
        const int partners = grid.countGroup(target, grid.count());
        const bool wasActive = std::exchange(m_active, partners >= (m_active ? 1 : neededPartners));
        if (!m_active)
            return false;
        if (!wasActive)
            m_multiplier += partners;
        if (afterMove)
            m_sum += grid[target].value * (m_sum == 0 ? 2.0 : 1.0);
        m_pending = true;
        return true;
    }
    /// For a group that the player did not make.
    void begin() { m_active = m_pending = true; }
    [[nodiscard]] bool isPending() const { return m_pending; }

    /// Doubles the digit that has taken in its group, wears its paint, and gives the points.
    double finish(Cell& target) {
        target.value = truncateToInt(2.0 * target.value);
        const bool painted = target.paint > 0;
        target.paint -= painted;
        const double points = m_sum * std::max(m_multiplier * (painted ? 2 : 1), 1);
        *this = {};
        return points;
    }

private:
    double m_sum = 0;
    int m_multiplier = 0;
    bool m_active = false;
    /// A group has been pulled at and its digit has not doubled yet.
    bool m_pending = false;
};

} // namespace tessarine::viewer::digitz
