/*
 * Shows where a portion belongs by drawing the fronts of its group at their right places with a
 * pulsing alpha, while the real portions are dimmed. A portion that lies face down is first turned
 * up, and is turned back before the hint ends; one that lies face up starts at the pulse and stops
 * when the time is over. The timer drives the steps, with a pause after each turn, and stop()
 * gives the portions their alpha back.
 */
#include "viewer/games/puzzles/patchwork/hints/GHint2.h"

#include "viewer/games/puzzles/patchwork/GPatchwork.h"
#include "viewer/widgets/basic/Look.h"

namespace tessarine::viewer::patchwork {
namespace {

constexpr int kDefaultTime = 5000;
constexpr int kDefaultPeriod = 500;
constexpr float kTimeToTurnBack = 2000;
constexpr float kDimmed = 0.5F;

} // namespace

GHint2::GHint2(GPatchwork& game)
    : GHint(game, "h2Pause"), m_timeLeft(static_cast<float>(game.getParamInt("h2Time", kDefaultTime))),
      m_period(static_cast<float>(std::max(game.getParamInt("h2Pulse", kDefaultPeriod), 1))), m_phase(m_period) {
    if (!m_portion)
        return;
    m_portionAlpha = m_portion->alpha();
    m_hasTurned = m_portion->side == Side::Back;
    if (m_hasTurned)
        beginTurn(Step::TurnUp);
}

// In the table the portion must keep its state, so the hint turns it through inTableScale instead
// of turnOver(). The alpha is restored first, as a turn back follows the dimmed pulse.
void GHint2::beginTurn(Step step) {
    m_step = step;
    if (m_portion->isInTable())
        setGroupAlpha(m_portionAlpha);
    else if (m_portion->is(Portion::State::Free))
        m_portion->turnOver();
}

bool GHint2::advanceTurn(float dt) {
    if (!m_portion->isInTable())
        return !m_portion->is(Portion::State::TurningOver);
    const TurnOver::Event event = m_turnInTable.advance(m_portion->inTableScale, 1, m_game.settings(), dt);
    if (event == TurnOver::Event::SideChanged)
        m_portion->side = opposite(m_portion->side);
    return event == TurnOver::Event::Ended;
}

void GHint2::timer(float dt) {
    if (!isActive())
        return;
    // The time also runs during turns and pauses, but its end is acted on only in Pulse or Rest,
    // so no turn is cut off halfway.
    m_timeLeft -= dt;
    if (m_timeLeft < 0 && (m_step == Step::Pulse || m_step == Step::Rest)) {
        // The pulse may never have been at its brightest when it was time to turn back.
        m_hasTurned&& m_step == Step::Pulse ? beginTurn(Step::TurnBack) : stop();
    } else if (m_step == Step::Pulse) {
        pulse(dt);
    } else if ((m_step == Step::TurnUp || m_step == Step::TurnBack) && advanceTurn(dt)) {
        m_step = m_step == Step::TurnUp ? Step::PauseBeforePulse : Step::PauseBeforeRest;
        beginPause();
    } else if ((m_step == Step::PauseBeforePulse || m_step == Step::PauseBeforeRest) && waitOut(dt)) {
        m_step = m_step == Step::PauseBeforePulse ? Step::Pulse : Step::Rest;
    }
}

void GHint2::pulse(float dt) {
    if (m_hasTurned && m_timeLeft < kTimeToTurnBack && m_alpha == 1)
        return beginTurn(Step::TurnBack);
    // The phase falls from m_period to -m_period and starts again. With a period of 500 the alpha
    // is 0 at 500, 0.5 at 250, 1 at 0 and 0 again at -500, so the restart makes no jump.
    m_phase -= dt;
    if (m_phase < -m_period)
        m_phase = m_period;
    m_alpha = 1 - std::abs(m_phase) / m_period;
    setGroupAlpha(kDimmed);
}

void GHint2::setGroupAlpha(float alpha) const {
    for (Portion* member : m_portion->group())
        member->setAlpha(alpha);
}

void GHint2::stop() {
    // A second stop must not touch the portion, whose alpha and scale may have changed since the
    // first.
    if (isActive()) {
        setGroupAlpha(m_portionAlpha);
        m_portion->inTableScale = {1, 1};
    }
    m_step = Step::Done;
}

void GHint2::draw(IGRender& render) const {
    if (!m_portion || m_step != Step::Pulse)
        return;
    const DrawScope scope(render);
    render.setAlpha(render.alpha() * m_alpha);
    for (const Portion* member : m_portion->group())
        drawAt(render, member->look[Side::Front], member->home().position);
}

} // namespace tessarine::viewer::patchwork
