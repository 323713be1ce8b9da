/*
 * Collects effects until they are taken, and drops repeated ones for a cell.
 */
#include "viewer/games/match3/rules/EffectQueue.h"

namespace tessarine::viewer::match3 {

void EffectQueue::add(const Grid& grid, int cell, Effect::Kind kind, int number, float angle) {
    // Taking the effects empties the list, and that is what starts both sets afresh for the grid.
    if (m_effects.empty()) {
        m_busy.reset(grid);
        m_changed.reset(grid);
    }
    const bool isFirst = m_busy.insert(cell);
    // Changes have a set of their own, so one can join an effect already on its cell.
    if (kind == Effect::Kind::CellChange ? m_changed.insert(cell) : isFirst) {
        const int own = grid[cell].token.number;
        m_effects.push_back({kind, cell, number >= 0 ? number : own, own, angle});
    }
}

void EffectQueue::addLinePiece(const Grid& grid, int cell, int slot, bool goesOn, int number) {
    constexpr float kUpright = 90;
    add(grid, cell, goesOn ? Effect::Kind::LineMiddle : Effect::Kind::LineEnd, number,
        grid.isUprightSlot(slot) ? kUpright : 0);
}

} // namespace tessarine::viewer::match3
