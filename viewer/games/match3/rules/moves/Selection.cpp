/*
 * Builds the player's chain from touches and draws the pressed token after the pointer. Two chains
 * grow side by side: m_chain lasts over several presses, while m_drag holds what the present press
 * has made and takes over when m_chain cannot go on. The selected marks on the board are set anew
 * from m_chain after a touch. press sets the head that dragHead pulls, and letGo puts head and
 * target back.
 */
#include "viewer/games/match3/rules/moves/Selection.h"

#include <algorithm>

namespace tessarine::viewer::match3 {

bool Selection::isIntact() const {
    return std::ranges::all_of(m_chain, [this](int cell) { return canTouch(cell); });
}

Selection::Touch Selection::touch(int cell) {
    if (!canTouch(cell))
        return Touch::Ignored;
    const bool isFirst = m_chain.empty();
    const auto extend = [&](Chain& chain) {
        return chain.empty() ? Extension::Refused : extendChain(m_board, chain, cell);
    };
    // Both chains are tried with the cell. If A was picked before and this press has touched B,
    // they are A-B and B; a C that only the second accepts makes the chain B-C.
    const Extension answer = extend(m_chain);
    const bool extendsDrag = extend(m_drag) == Extension::Accepted;
    if (!extendsDrag)
        m_drag = {cell};
    if (answer != Extension::Accepted) {
        // Copied first, because take empties m_drag along with the chain.
        const Chain drag = m_drag;
        for (const int member : take())
            shift(member, {});
        m_chain = m_drag = drag;
        m_firstSerial = m_board.token(cell).serial;
        m_firstNumber = m_board.token(cell).number;
    }
    for (const int member : m_chain)
        m_board.token(member).selected = true;
    if (answer == Extension::Accepted || extendsDrag)
        return Touch::Extended;
    return isFirst ? Touch::Started : answer == Extension::OverSum ? Touch::RestartedOverSum : Touch::Restarted;
}

void Selection::renew() {
    const Chain former = take();
    // The serial and number tell whether the same token still lies there, as another may have come
    // to the cell.
    if (former.size() != 1 || !canTouch(former.front()))
        return;
    const Token& token = m_board.token(former.front());
    if (token.serial == m_firstSerial && token.number == m_firstNumber)
        touch(former.front());
}

Chain Selection::take() {
    clearMarks();
    m_drag.clear();
    return std::exchange(m_chain, {});
}

void Selection::clearMarks() {
    for (Cell& cell : m_board.grid)
        cell.token.selected = false;
}

void Selection::press(int cell) {
    m_pressed = true;
    // The chain itself stays, so a new press can extend what former ones selected.
    m_drag.clear();
    m_hovered = m_head = cell;
    m_target = kNoCell;
}

void Selection::shift(int cell, GVec2f offset) {
    // A falling token is left alone, so its fall is not disturbed.
    if (cell != kNoCell && !m_board.token(cell).falling)
        m_board.token(cell).position = m_board.grid[cell].home + offset;
}

void Selection::letGo() {
    if (!std::exchange(m_pressed, false))
        return;
    shift(m_head, {});
    shift(m_target, {});
}

void Selection::dragHead(GVec2f point) {
    constexpr float kLeastPull = 0.1F;
    const Grid& grid = m_board.grid;
    if (m_chain.empty())
        return;
    // The nearest neighbour may have changed, and the former one would otherwise stay drawn aside.
    shift(m_target, {});
    m_target = grid.nearestNeighbour(m_head, point);
    if (m_target == kNoCell || grid[m_head].kind != CellKind::Plain || grid[m_target].kind != CellKind::Plain)
        return;
    // The pull is half the pointer's distance in pitches, at most 1. With a pitch of 40 and the
    // pointer 60 to the right it is 0.75, which moves the head 30 toward a neighbour 40 away.
    const auto pullOf = [&](float way) { return std::min(1.0F, std::abs(way) / 2 / grid.pitch()); };
    const GVec2f home = grid[m_head].home;
    const GVec2f pull{pullOf(point.x - home.x), pullOf(point.y - home.y)};
    if (pull.x < kLeastPull && pull.y < kLeastPull)
        return;
    const GVec2f way = grid[m_target].home - home;
    const GVec2f offset{pull.x * way.x, pull.y * way.y};
    shift(m_head, offset);
    if (m_board.rules.swap)
        shift(m_target, offset * -1);
}

} // namespace tessarine::viewer::match3
