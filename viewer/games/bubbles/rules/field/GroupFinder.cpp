/*
 * Gathers the bubbles linked by colour to a starting cell and decides whether they are enough to
 * pop. The search only reads the field; its list and stamps are reused by each call. What the
 * starting cell holds is not checked, and `pops` relies on the order in which `find` lists the
 * cells.
 */
#include "viewer/games/bubbles/rules/field/GroupFinder.h"

namespace tessarine::viewer::bubbles {

bool GroupFinder::isOpenToward(int direction, Cell cell, Cell neighbour) {
    enum Side { Left, UpperLeft, UpperRight, Right, LowerRight, LowerLeft, SideCount };
    const bool level = neighbour.row == cell.row;
    const bool right = neighbour.column > cell.column || (neighbour.column == cell.column && neighbour.isShifted());
    const Side slanted = neighbour.row < cell.row ? (right ? UpperRight : UpperLeft) : (right ? LowerRight : LowerLeft);
    const Side side = level ? (right ? Right : Left) : slanted;
    // The sides are numbered around the circle, so the difference has to wrap: direction 0 with
    // side 5 gives 5, direction 5 with side 0 gives 1, and both are open.
    const int turn = ((side - direction) % SideCount + SideCount) % SideCount;
    return turn <= 1 || turn == SideCount - 1;
}

std::span<const Cell> GroupFinder::find(Cell start, int color) {
    const Geometry& geometry = m_field.geometry();
    m_stamps.resize(m_field.cells().size());
    m_stamps[geometry.indexOf(start)] = ++m_search;
    m_group.assign(1, start);
    // The group is also the queue: cells appended here are searched from later, which puts the
    // nearest first.
    for (std::size_t next = 0; next < m_group.size(); ++next) {
        const Cell from = m_group[next];
        // A directional bubble joins but passes nothing on.
        if (next > 0 && m_field.at(from).kind == BSFunc::Directional)
            continue;
        for (const Cell cell : geometry.spreadFrom(from)) {
            unsigned& stamp = m_stamps[geometry.indexOf(cell)];
            if (stamp == m_search)
                continue;
            const GBSBubble& bubble = m_field.at(cell);
            const bool joins = bubble.kind == BSFunc::Directional
                                   ? next == 0 && m_field.isSecond() && isOpenToward(bubble.direction, cell, start)
                                   : bubble.color == color && m_field.isMatchable(bubble);
            if (joins) {
                stamp = m_search;
                m_group.push_back(cell);
            }
        }
    }
    return m_group;
}

bool GroupFinder::pops(std::span<const Cell> group) const {
    // With two cells, index 1 is the one that joined, so two of a colour stay.
    return group.size() > 2 || (group.size() == 2 && m_field.at(group[1]).kind == BSFunc::Directional);
}

} // namespace tessarine::viewer::bubbles
