/*
 * Runs the turns of the game as a state machine over the board, the launchpads and the view. A
 * press or an action starts something, and advance, called on each tick, carries it on whenever
 * the view is no longer busy: a shot slides, may push a gem, and is resolved. The result waits in
 * m_endingTurn until the fading is over; then endTurn drops gems, decides between won, lost and
 * going on, and wakes the launchpads. What happened is queued as events, which the owner fetches
 * with takeEvent.
 */
#include "viewer/games/gemslider/rules/GGemSliderModel.h"

#include <algorithm>

namespace tessarine::viewer::gemslider {

// The launchpads are given the board's palette, so m_board has to stay declared before
// m_launchpads. The view must be ready by now, since the board adds its items to it while it is
// being built.
GGemSliderModel::GGemSliderModel(const GGemSliderLevel& level, const GemRules& rules, Random& random, GemView& view)
    : m_view(view), m_board(level.grid, rules.colorCount, rules.scores, random, view),
      m_launchpads(level.borderTimes, level.syncGroups, m_board.palette),
      m_shortestChain(std::max(rules.shortestChain, 0)), m_stepsToDrop(level.stepsToDrop.value_or(rules.futileTurns)),
      m_dropAmount(level.dropAmount), m_grayDropAmount(level.grayDropAmount) {}

std::optional<GGemSliderModel::Event> GGemSliderModel::takeEvent() {
    if (m_events.empty())
        return std::nullopt;
    // Copied and removed before it is handed out, so that the caller may call in again while it
    // reacts.
    const Event event = m_events.front();
    m_events.pop_front();
    return event;
}

void GGemSliderModel::press(GridPos at) {
    if (m_board.grid().contains(at)) {
        // This asks whether a turn is ending, not how: m_endingTurn holding false, for a futile
        // turn, also blocks the press.
        if (m_endingTurn || (!m_board[at].hasCell && !m_board[at].hasGem()))
            return;
        if (m_phase == Phase::Armed)
            placeBonus(at);
        else if (m_phase == Phase::Placed)
            applyBonus();
        return settle();
    }
    for (const Side side : kSides) {
        for (const Shot shot : shotsFrom(side, m_board.grid())) {
            // The entry must have a cell. A refused shot returns false and so leaves the
            // launchpads awake for another try.
            if (shot.slot() == at && m_board[shot.entry].hasCell && !m_launchpadsRest)
                m_launchpadsRest = launch(m_launchpads.offer(side), shot);
        }
    }
}

std::optional<Kind> GGemSliderModel::pieceAt(GridPos at) const {
    if (m_board.grid().contains(at))
        return m_board[at].hasCell || m_board[at].hasGem() ? std::optional(m_board[at].gem) : std::nullopt;
    for (const Side side : kSides) {
        for (const Shot shot : shotsFrom(side, m_board.grid())) {
            if (shot.slot() == at && m_board[shot.entry].hasCell)
                return m_launchpads.offer(side);
        }
    }
    return std::nullopt;
}

bool GGemSliderModel::launch(Kind kind, Shot shot) {
    if (m_phase != Phase::Idle || m_endingTurn)
        return false;
    m_piece = kind;
    m_step = shot.step;
    if (kind == Kind::Tile || kind == Kind::LineRemover) {
        // These two never enter the grid. They fly to the far edge, and resolve works back from
        // there: shot along a row of 5 from column 0, the piece ends at column 4.
        for (m_position = shot.entry; m_board.grid().contains(m_position + m_step);)
            m_position = m_position + m_step;
        m_view.launchFlying(kind, shot.entry, m_position);
        m_phase = Phase::Flying;
        return true;
    }
    logLayers(m_board.grid(), true);
    // Has to come before enter, which moves a gem on the entry position one step on without
    // checking for room.
    if (!canEnter(m_board.grid(), shot))
        return false;
    m_position = m_board.enter(kind, shot);
    m_view.playSound(Moment::Launch, kind);
    m_phase = Phase::Sliding;
    return true;
}

void GGemSliderModel::advance(float dt) {
    m_board.scoring.advance(dt);
    // No turn will ever end on a board that takes no shot.
    if (!std::exchange(m_hasBegun, true) && m_phase == Phase::Idle && !m_endingTurn && isBlocked(m_board.grid()))
        m_events.push_back(Event::Lost);
    // Resolving may start fades. The settle below then finds the view busy, and the turn ends in a
    // later tick.
    if (!m_view.isBusy())
        afterMove();
    settle();
}

void GGemSliderModel::settle() {
    if (m_endingTurn && !m_view.isBusy())
        endTurn(*std::exchange(m_endingTurn, std::nullopt));
}

void GGemSliderModel::afterMove() {
    // bump is tried from Sliding only, so a shot pushes at most once. When it gives false, the
    // same call goes on to resolve the shot.
    if (m_phase == Phase::Sliding && bump()) {
        m_phase = Phase::Pushing;
    } else if (m_phase == Phase::Sliding || m_phase == Phase::Pushing || m_phase == Phase::Flying) {
        m_endingTurn = resolve();
        m_phase = Phase::Idle;
    }
}

bool GGemSliderModel::bump() {
    m_view.playSound(Moment::Bump, m_piece);
    const GridPos next = m_position + m_step;
    if (!m_board.grid().contains(next) || m_board[next].lock > 0 || !m_board[next].hasGem())
        return false;
    // A gray gem is not pushed but takes the colour of the shot, which may complete a chain in
    // resolve.
    if (m_board[next].gem == Kind::Gray) {
        m_board.paintGray(next, m_piece);
        return false;
    }
    // The pushed gem goes first, because a slide stops at whatever is in the way. With the shot at
    // column 2, a gem at 3 and free cells at 4 and 5, the gem slides to 5 and the shot follows to
    // 4.
    m_board.slide(next, m_step);
    m_position = m_board.slide(m_position, m_step);
    return true;
}

bool GGemSliderModel::resolve() {
    // The reverse of the shot's direction, for the pieces that work from the far edge towards
    // their launchpad.
    const GridPos back = GridPos() - m_step;
    if (m_board[m_position].gem == Kind::Bomb)
        m_board.blast(m_position);
    else if (m_piece == Kind::Tile)
        m_board.tileLine(m_position, back);
    else
        return m_piece == Kind::LineRemover ? m_board.removeLine(m_position, back) : resolveGem();
    return true;
}

bool GGemSliderModel::resolveGem() {
    const GridPos pushed = m_position + m_step;
    const GridPos beyond = pushed + m_step;
    // The shot's own chain comes first. If it has removed the gem ahead, there is nothing left to
    // paint with, and the gem ahead is tried for a chain only when this one failed.
    bool matched = matchAt(m_position);
    if (m_board.grid().contains(pushed)) {
        if (m_board.grid().contains(beyond) && m_board[beyond].gem == Kind::Gray && m_board[pushed].hasGem())
            m_board.paintGray(beyond, m_board[pushed].gem);
        matched = matched || matchAt(pushed);
    }
    if (matched)
        m_view.playSound(Moment::Match, m_piece);
    return matched;
}

bool GGemSliderModel::matchAt(GridPos at) {
    const std::optional<int> extraGems = m_board.matchAt(at, m_shortestChain);
    // An empty optional compares less than 0, so no match leaves m_extraGems alone. A chain of
    // exactly the shortest length gives 0, which still counts as a match.
    if (extraGems > 0)
        m_extraGems = *extraGems;
    return extraGems.has_value();
}

void GGemSliderModel::act(Action action) {
    if (m_phase == Phase::Won)
        return;
    switch (action) {
    case Action::Spray:
        return arm(Kind::Spray);
    case Action::CrossBomb:
        return arm(Kind::CrossBomb);
    case Action::BreakGem:
        return arm(Kind::GrayBreaker);
    case Action::UnlockGem:
        return arm(Kind::Unlocker);
    case Action::MixField:
        interrupt();
        m_board.mixField();
        m_endingTurn = true;
        break;
    case Action::RemoveColor:
        interrupt();
        // Without a gem of the drawn colour this makes no turn of its own, though a shot that
        // interrupt played out still ends one.
        if (m_board.removeColor())
            m_endingTurn = true;
        break;
    }
    settle();
}

/// A shot under way is played out at once and a placed bonus set off, so that it and the action make one turn. Left
/// alone it would be a piece that nothing matches. An armed bonus is dropped.
void GGemSliderModel::interrupt() {
    // Runs at most twice, from Sliding to Pushing to Idle, since finishMoves spares the wait for
    // the view.
    while (m_phase == Phase::Sliding || m_phase == Phase::Pushing || m_phase == Phase::Flying) {
        m_view.finishMoves();
        afterMove();
    }
    if (m_phase == Phase::Placed)
        applyBonus();
    m_phase = Phase::Idle;
}

bool GGemSliderModel::suits(Kind bonus, const GGemSliderNode& node) const {
    if (bonus == Kind::Unlocker)
        return node.hasGem() && node.lock > 0;
    return bonus == Kind::GrayBreaker ? node.gem == Kind::Gray : node.isFree();
}

void GGemSliderModel::arm(Kind bonus) {
    const GemGrid& grid = m_board.grid();
    // A bomb, too: armed on a full board it could never be placed, and would bar every other bonus.
    if (std::ranges::none_of(grid, [&](const GGemSliderNode& node) { return suits(bonus, node); })) {
        m_events.push_back(Event::BonusFutile);
        m_view.showFeedback(GemView::Feedback::FutileUsage, {grid.cols() / 2, grid.rows() / 2});
    } else if (m_phase == Phase::Idle) {
        m_piece = bonus;
        m_phase = Phase::Armed;
    }
}

void GGemSliderModel::placeBonus(GridPos at) {
    // The bonus stays armed after a wrong choice, so the player can press elsewhere.
    if (!suits(m_piece, m_board[at]))
        return m_view.showFeedback(GemView::Feedback::WrongPlace, at);
    // Put on the grid, the bonus would overwrite the gem that it is meant for, so there it is just
    // a marker.
    if (m_board[at].hasGem())
        m_view.addMarker(m_piece, at);
    else
        m_board.put(m_piece, at);
    m_position = at;
    m_phase = Phase::Placed;
    m_events.push_back(Event::BonusPlaced);
}

void GGemSliderModel::applyBonus() {
    if (m_piece == Kind::CrossBomb)
        m_board.crossBlast(m_position);
    else if (m_piece == Kind::Spray)
        m_board.blast(m_position);
    else
        m_board.hit(m_position);
    m_view.removeMarker();
    m_view.playSound(Moment::Match, m_piece);
    m_phase = Phase::Idle;
    m_endingTurn = true;
}

void GGemSliderModel::endTurn(bool productive) {
    const GemGrid& grid = m_board.grid();
    const auto isPlayable = [](const GGemSliderNode& node) { return node.hasGem() && node.gem != Kind::Gray; };
    // Comes before the drop, which draws its colours from the same palette. Skipped when no gem
    // but gray is left, as no colour would then be in use.
    if (std::ranges::any_of(grid, isPlayable) && m_board.palette.removeSpareColors(grid))
        m_events.push_back(Event::ColorRemoved);
    // A productive turn neither raises nor resets the count. With m_stepsToDrop at 3, the third
    // futile turn drops gems even if productive ones lay between; at 0 every futile turn does.
    if (!productive && ++m_futileTurns >= m_stepsToDrop) {
        m_futileTurns = 0;
        m_board.dropGems(m_dropAmount, m_grayDropAmount);
        m_events.push_back(Event::GemsDropped);
    }
    // Judged after the drop, through a reference to the live grid, so gems that just fell can
    // prevent a win or cause a loss.
    if (std::ranges::none_of(grid, &GGemSliderNode::hasGem)) {
        m_phase = Phase::Won;
        m_events.push_back(Event::Won);
    } else if (isBlocked(grid)) {
        // The phase stays Idle, so actions still work; a turn that they end with the board open
        // again wakes the launchpads.
        m_events.push_back(Event::Lost);
    } else {
        m_launchpads.endTurn(productive);
        m_launchpadsRest = false;
        m_events.push_back(Event::TurnDone);
        offerEarnedBonus();
    }
}

void GGemSliderModel::offerEarnedBonus() {
    static constexpr std::pair<Kind, Event> kBonuses[] = {{Kind::Bomb, Event::BombEarned},
                                                          {Kind::Tile, Event::TileEarned},
                                                          {Kind::LineRemover, Event::LineRemoverEarned}};
    if (m_extraGems == 0)
        return;
    // Picks by surplus: 1 gives the bomb, 2 the tile, 3 or more the line remover. A chain of 5
    // where 3 suffice has a surplus of 2 and earns the tile. The check for 0 above keeps the index
    // from wrapping around.
    const auto [bonus, event] = kBonuses[std::min<std::size_t>(std::exchange(m_extraGems, 0), std::size(kBonuses)) - 1];
    m_launchpads.loadBonus(bonus);
    m_events.push_back(event);
}

} // namespace tessarine::viewer::gemslider
