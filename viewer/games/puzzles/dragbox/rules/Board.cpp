/*
 * Animates the tokens of the grid and carries them from slot to slot. updateCells() advances each
 * cell according to its state, and a cell that reaches its neighbour's slot notes the step in its
 * shift. The grid changes when applyShifts() runs after that, and startFalls() then looks for
 * tokens with nothing under them. A box in a teleport is kept in transit: fall() or
 * enterTeleport() fills it, leaveTeleport() marks both ends, and updateCell() puts the two tokens
 * down after the delay.
 */
#include "viewer/games/puzzles/dragbox/rules/Board.h"

#include <algorithm>

namespace tessarine::viewer::dragbox {
namespace {

using State = GDragBoxCell::State;

constexpr float kFastestDrop = 0.7F;
constexpr float kFadedPercent = 10;
constexpr int kDropHeights = 100;
constexpr GridPos kTwoDown{0, 2};

int sign(float value) {
    return (value > 0) - (value < 0);
}

/// A cell rolls along one axis.
bool canRoll(const GDragBoxCell& cell) {
    return (cell.offset.x != 0) != (cell.offset.y != 0);
}

} // namespace

Board::Board(const CellGrid<Token>& tokens, const GDragBoxParams& params, GVec2f cellSize)
    : CellGrid(tokens.cols(), tokens.rows()) {
    adopt(params, cellSize);
    std::ranges::transform(tokens, begin(), [](Token token) {
        return token.isEmpty() ? Cell{} : Cell{.token = token, .state = State::Waiting, .appearPercent = 0};
    });
}

void Board::adopt(const GDragBoxParams& params, GVec2f cellSize) {
    m_cellSize = cellSize;
    m_speed = params.speed;
    // With the default speed 4 and acceleration 0.25 this is 1, so a fall gains one cell a frame
    // for each second it lasts.
    m_gravity = params.acceleration * params.speed;
    m_arrivalDelay = params.deleteDelay;
    m_dropsIn = params.appearance == Appearance::Drop;
}

bool Board::isSettled(GridPos at) const {
    const Cell& cell = (*this)[at];
    const auto isInASlot = [](float offset, float size) { return offset == 0 || std::abs(offset) >= size; };
    // An empty slot counts as resting, whatever state is left in it.
    switch (cell.token.isEmpty() ? State::Resting : cell.state) {
    case State::Resting:
    case State::InTeleport:
        return true;
    case State::Rolling:
    case State::PartnerRolling:
        return isInASlot(cell.offset.x, m_cellSize.x) && isInASlot(cell.offset.y, m_cellSize.y);
    case State::RollingBack:
    case State::PartnerRollingBack:
        return cell.offset == GVec2f{};
    case State::Falling:
        // A token with a teleport two slots down is still on its way, even when its offset is a
        // whole slot.
        if (contains(at + kTwoDown) && (*this)[at + kTwoDown].token.kind == Kind::Teleport)
            return false;
        [[fallthrough]];
    case State::Sinking:
        return isInASlot(cell.offset.y, m_cellSize.y);
    default:
        return false;
    }
}

bool Board::isSettled() const {
    for (int index = 0; index < count(); ++index) {
        if (!isSettled(positionOf(index)))
            return false;
    }
    return true;
}

void Board::beginAppearing(Random& random) {
    for (int index = 0; index < count(); ++index) {
        const GridPos at = positionOf(index);
        Cell& cell = (*this)[at];
        if (cell.state != State::Waiting)
            continue;
        cell.setState(m_dropsIn ? State::Dropping : State::Growing);
        if (!m_dropsIn)
            continue;
        // Lower rows start nearer and so land first. With 8 rows and a draw of 50, a token in row
        // 7 gets 1 + 0.5 heights and starts 1.5 * 8 = 12 cells up.
        const float heights =
            static_cast<float>(rows() - at.row) + static_cast<float>(random.below(kDropHeights)) / kDropHeights;
        cell.offset.y = -heights * m_cellSize.y * static_cast<float>(rows());
        cell.appearPercent = Cell::kWhole;
    }
}

void Board::appearAtOnce() {
    for (Cell& cell : *this)
        cell.rest();
}

void Board::updateCells(float dt) {
    for (int index = 0; index < count(); ++index)
        updateCell(positionOf(index), dt);
}

void Board::updateCell(GridPos at, float dt) {
    Cell& cell = (*this)[at];
    cell.stateTime += dt;
    const float seconds = dt / kMillisecondsPerSecond;
    // At speed 4 a frame of 16 ms gives 4 * 100 * 0.016 = 6.4 percent, so growing takes a quarter
    // of a second.
    const float percent = m_speed * Cell::kWhole * seconds;
    switch (cell.token.isEmpty() ? State::Resting : cell.state) {
    case State::Growing:
        if ((cell.appearPercent += percent) >= Cell::kWhole)
            cell.rest();
        return;
    case State::Dropping:
        return drop(cell, seconds);
    case State::Rolling:
    case State::PartnerRolling:
        return roll(cell, seconds);
    case State::RollingBack:
    case State::PartnerRollingBack:
        return rollBack(cell, seconds);
    case State::Falling:
    case State::Sinking:
        return fall(at, seconds);
    case State::Fading:
        cell.offset = {};
        // Fading starts once the cell's own delay is over. The slot is emptied below 10 percent,
        // which is when tokens above it can start to fall.
        if (cell.stateTime > cell.fadeDelay && (cell.appearPercent -= percent) < kFadedPercent)
            cell = {};
        return;
    case State::Arrival:
    case State::SpentTeleport:
        // Taking the token out of transit leaves an empty one there, so it is put down once. The
        // new cell rests, as that is the default state.
        if (cell.stateTime > m_arrivalDelay)
            cell = {std::exchange(cell.state == State::Arrival ? transit.traveller : transit.remainder, {})};
        return;
    default:
        return;
    }
}

void Board::drop(Cell& cell, float seconds) const {
    cell.fallRate = std::min(cell.fallRate + m_gravity * seconds, kFastestDrop);
    cell.offset.y += m_cellSize.y * cell.fallRate;
    if (cell.offset.y >= 0)
        cell.rest();
}

void Board::roll(Cell& cell, float seconds) const {
    // An offset on no axis or on both gives no direction to roll in.
    if (!canRoll(cell))
        return cell.setState(State::Resting);
    const GridPos way{sign(cell.offset.x), sign(cell.offset.y)};
    float& offset = way.col != 0 ? cell.offset.x : cell.offset.y;
    const float size = way.col != 0 ? m_cellSize.x : m_cellSize.y;
    offset += static_cast<float>(way.col + way.row) * m_speed * size * seconds;
    if (std::abs(offset) >= size) {
        cell.rest();
        // rest() has cleared the offset but does not touch the shift, which applyShifts() still
        // needs.
        cell.shift = way;
    }
}

void Board::rollBack(Cell& cell, float seconds) const {
    if (!canRoll(cell))
        return cell.setState(State::Resting);
    const bool across = cell.offset.x != 0;
    float& offset = across ? cell.offset.x : cell.offset.y;
    // The distance shrinks towards zero and copysign() keeps its side; a step past zero ends in
    // rest() instead of swinging over.
    const float left = std::abs(offset) - m_speed * (across ? m_cellSize.x : m_cellSize.y) * seconds;
    if (left > 0)
        offset = std::copysign(left, offset);
    else
        cell.rest();
}

bool Board::isOpenTeleport(GridPos at) const {
    // A teleport that is itself falling gives way, so it is not open. Outside the board counts as
    // blocked too, hence the second test.
    return isBlocked(at) && contains(at) && (*this)[at].token.kind == Kind::Teleport;
}

void Board::fall(GridPos at, float seconds) {
    Cell& cell = (*this)[at];
    cell.fallRate += m_gravity * seconds;
    cell.offset = {0, cell.offset.y + m_cellSize.y * cell.fallRate};
    if (std::abs(cell.offset.y) < m_cellSize.y)
        return;
    const bool strikes = cell.state == State::Falling;
    // What goes beyond the slot is kept, so that a fall over several slots runs evenly.
    cell.offset.y -= m_cellSize.y;
    cell.shift = kStepDown;
    cell.struck = cell.struck || strikes;

    // The tokens that fall below it go first, and each is one slot further down than the grid has it yet.
    GridPos lowest = at;
    while (contains(lowest + kStepDown) && (*this)[lowest + kStepDown].isFalling())
        lowest = lowest + kStepDown;
    const Cell& leader = (*this)[lowest];
    // The lowest token decides for the whole falling stack. It must be a box, not sinking, and no
    // other box may be waiting for its exit.
    const bool mayTeleport = leader.token.kind == Kind::Box && leader.state != State::Sinking && !transit.awaitsPick;
    // After this step the leader will be right above the teleport, so the stack falls on for one
    // more slot.
    if (mayTeleport && isOpenTeleport(lowest + kTwoDown))
        return;
    const bool enters = mayTeleport && isOpenTeleport(lowest + kStepDown);
    // The leader is about to move one slot down, so its ground is two below. From row 5 it comes
    // to rest in row 6 if row 7 is blocked. When it enters a teleport, the teleport is the ground
    // for those above.
    const GridPos ground = lowest + (enters ? kStepDown : kTwoDown);
    if (!isBlocked(ground))
        return;
    // The exchange empties the slot and its shift with it, so nothing is left to move down.
    if (enters && lowest == at)
        transit = {.awaitsPick = true, .gate = ground, .traveller = std::exchange(cell, {}).token};
    if (strikes && contains(ground))
        (*this)[ground].struck = true;
    cell.rest();
}

void Board::applyShifts() {
    // The bottom row goes first. With tokens in rows 4 and 5 falling, row 5 exchanges with the
    // empty row 6, and row 4 then finds row 5 free.
    for (int row = rows() - 1; row >= 0; --row) {
        for (int col = 0; col < cols(); ++col) {
            const GridPos at{col, row};
            const GridPos other = at + std::exchange((*this)[at].shift, {});
            if (other == at || !contains(other))
                continue;
            // Two cells that roll past each other both hold a shift. The second is cleared, or it
            // would exchange them back.
            if (other + (*this)[other].shift == at)
                (*this)[other].shift = {};
            std::swap((*this)[at], (*this)[other]);
            // A teleport can fall while a box is in it.
            if (transit.gate == at)
                transit.gate = other;
        }
    }
}

bool Board::startFalls() {
    bool any = false;
    for (int index = count() - 1; index >= 0; --index) {
        const GridPos at = positionOf(index);
        Cell& cell = (*this)[at];
        // A token set falling earlier in this loop gives way, so one above it that is looked at
        // later starts in the same pass. The kind of token makes no difference.
        if (cell.token.isEmpty() || isBlocked(at + kStepDown))
            continue;
        // The mark is used up here, so a later fall of the same token strikes again.
        cell.setState(std::exchange(cell.slidFree, false) ? State::Sinking : State::Falling);
        cell.fallRate = 0;
        any = true;
    }
    return any;
}

void Board::enterTeleport(GridPos from, GridPos gate) {
    Cell& box = (*this)[from];
    // The box also stays in its slot until the exit is picked; leaveTeleport() removes it there.
    transit = {true, from, gate, box.token};
    box.offset = {};
    box.setState(State::InTeleport);
}

void Board::leaveTeleport(GridPos picked) {
    constexpr Token kGate{Kind::Teleport, Token::kTeleportColour};
    const Transit ended = transit;
    // This comes before the picked cell is read. If the player picks the slot the box came from,
    // the remainder is then empty and the box is not doubled.
    if (contains(ended.from) && (*this)[ended.from].state == State::InTeleport)
        (*this)[ended.from] = {};
    transit = {.traveller = ended.traveller, .remainder = (*this)[picked].token};
    if (contains(ended.gate))
        (*this)[ended.gate] = {kGate, State::SpentTeleport};
    (*this)[picked] = {kGate, State::Arrival};
}

} // namespace tessarine::viewer::dragbox
