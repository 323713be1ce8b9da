/*
 * Follows a press, its drag and its release, and turns them into moves of the level. pressAt()
 * holds a box, or picks the exit while one waits in a teleport. dragAt() shifts the held box and
 * the neighbour it would exchange with, and once the pointer has gone further than a cell
 * makeMove() hands the cells over to the board's rolling. The phase of the level guards each step:
 * drags and releases count in Pressed alone, so a release after a finished move changes nothing.
 */
#include "viewer/games/puzzles/dragbox/rules/Dragging.h"

namespace tessarine::viewer::dragbox {
namespace {

using State = GDragBoxCell::State;

GVec2f pixelOf(GVec2f point) {
    return {std::round(point.x), std::round(point.y)};
}

} // namespace

GridPos Dragging::cellAt(GVec2f point) const {
    const GVec2f pixel = pixelOf(point);
    const GVec2f size = m_board.cellSize();
    // Written as a negation so that a size or point that is not a number fails as well. In cells
    // of 50 pixels the point (124.6, 49.4) rounds to (125, 49), which is column 2, row 0.
    if (!(size.x > 0 && size.y > 0 && pixel.x >= 0 && pixel.y >= 0))
        return kNowhere;
    const GridPos at{truncateToInt(pixel.x / size.x), truncateToInt(pixel.y / size.y)};
    return m_board.contains(at) ? at : kNowhere;
}

void Dragging::pressAt(GVec2f point) {
    const GridPos at = cellAt(point);
    if (at == kNowhere || m_level.phase() != Phase::Play)
        return;
    // This comes before the test of the kind, because an empty slot can be picked as an exit.
    if (m_board.transit.awaitsPick)
        return pickExit(at);
    const Kind kind = m_board[at].token.kind;
    if (!m_level.hint.admitsPress(at) || kind == Kind::Empty || kind == Kind::Rock || kind == Kind::Teleport)
        return;
    m_level.enter(Phase::Pressed);
    m_pressPixel = m_lastPixel = pixelOf(point);
    m_pressed = at;
    m_partner = kNowhere;
    m_board[at].setState(State::Pressed);
}

void Dragging::pickExit(GridPos at) {
    GDragBoxHint& hint = m_level.hint;
    // Entering the teleport has already moved the hint on by a step, so the exit is the first cell
    // of the step before.
    const bool followsHint = hint.isPreviousFrom(at);
    if (m_board[at].token.kind == Kind::Teleport || (hint.teleportCell != kNowhere && !followsHint))
        return;
    if (!followsHint)
        hint.leaveTrack();
    hint.teleportCell = kNowhere;
    m_board.leaveTeleport(at);
    m_level.enter(Phase::Teleporting);
    m_level.cues.push_back(Cue::LeftTeleport);
}

void Dragging::dragAt(GVec2f point) {
    const GVec2f pixel = pixelOf(point);
    // The exchange stands first so that the last pixel is kept up to date in other phases too.
    if (std::exchange(m_lastPixel, pixel) == pixel || m_level.phase() != Phase::Pressed)
        return;
    if (cellAt(pixel) == kNowhere)
        release();
    else
        dragCell(pixel - m_pressPixel);
}

void Dragging::release() {
    if (m_level.phase() != Phase::Pressed)
        return;
    m_level.enter(Phase::RollBack);
    m_board[m_pressed].setState(State::RollingBack);
    if (m_partner != kNowhere)
        m_board[m_partner].setState(State::PartnerRollingBack);
}

bool Dragging::admits(GridPos target) const {
    // A target outside the board passes as empty here; dragCell() then puts the box back in its
    // slot without ending the drag.
    const Kind met = m_board.contains(target) ? m_board[target].token.kind : Kind::Empty;
    return m_level.hint.admitsMove(m_pressed, target) && met != Kind::Rock &&
           (met != Kind::Teleport || m_board[m_pressed].token.kind == Kind::Box);
}

void Dragging::dragCell(GVec2f drag) {
    // The longer side of the drag decides, and a tie counts as sideways. A drag of (30, -20) aims
    // at the cell to the right.
    const bool vertical = std::abs(drag.y) > std::abs(drag.x);
    const float distance = vertical ? drag.y : drag.x;
    const float size = vertical ? m_board.cellSize().y : m_board.cellSize().x;
    const int sign = (distance > 0) - (distance < 0);
    const GridPos target = m_pressed + (vertical ? GridPos{0, sign} : GridPos{sign, 0});
    if (!admits(target))
        return release();
    if (sign == 0 || !m_board.contains(target))
        return displace({}, kNowhere);
    const float reach = std::clamp(distance, -size, size);
    // A token that stays put makes way for the box. A free slot or a teleport leaves the box
    // without a partner.
    const bool swaps = m_board.isBlocked(target) && m_board[target].token.kind != Kind::Teleport;
    displace(vertical ? GVec2f{0, reach} : GVec2f{reach, 0}, swaps ? target : kNowhere);
    if (std::abs(distance) > size)
        makeMove(target);
}

void Dragging::displace(GVec2f offset, GridPos partner) {
    // The former partner goes back first, since it may be the same cell that gets its new offset
    // below.
    if (const GridPos former = std::exchange(m_partner, partner); former != kNowhere)
        m_board[former].offset = {};
    m_board[m_pressed].offset = offset;
    if (partner != kNowhere)
        m_board[partner].offset = offset * -1;
}

void Dragging::makeMove(GridPos target) {
    GDragBoxCell& box = m_board[m_pressed];
    if (m_board[target].token.kind == Kind::Teleport) {
        m_level.enter(Phase::Play);
        m_level.registerMove(m_pressed, target);
        m_board.enterTeleport(m_pressed, target);
        m_level.cues.insert(m_level.cues.end(), {Cue::MovesChanged, Cue::EnteredTeleport});
        return;
    }
    // Sliding up or down into a free slot, or exchanging equal tokens, costs no step and cannot be
    // undone by itself. A sideways slide into a gap does count.
    const bool slidesFree = m_partner == kNowhere && target.col == m_pressed.col;
    if (slidesFree || box.token == m_board[target].token)
        m_level.cues.push_back(Cue::Moved);
    else
        m_level.registerMove(m_pressed, target);
    m_level.enter(Phase::RollFront);
    // Set after registerMove(), whose snapshot must hold the old value.
    box.slidFree = box.slidFree || slidesFree;
    box.setState(State::Rolling);
    if (m_partner != kNowhere)
        m_board[m_partner].setState(State::PartnerRolling);
}

} // namespace tessarine::viewer::dragbox
